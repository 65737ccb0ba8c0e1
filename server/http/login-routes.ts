import type { Account } from '../accounts'
import { type Call, type Handler, type Routes, textOf, wholeOf } from './call'
import { CODE, Refusal } from './refusal'

/** The `cancellation_behavior` in a login by which a player stops the deletion of his account. */
const REVIVE = 0
const CHANNELS = ['xiaomi', 'huawei', 'vivo', 'honor', 'wechat', 'harmony', 'ios']

const wrongCode = new Refusal(CODE.refused, '验证码错误或已过期')
const tooOften = new Refusal(CODE.tooOften, '尝试次数过多，请稍后再试')
const expired = new Refusal(CODE.refused, '登录已失效，请重新登录')

export function phoneOf(value: unknown): string {
  const phone = textOf(value)
  if (!/^1\d{10}$/.test(phone)) throw new Refusal(CODE.badRequest, '请输入正确的手机号')
  return phone
}

export function sendCode({ world, body }: Call, purpose: string) {
  if (!world.accounts.sendCode(purpose, phoneOf(body.phone_num))) throw tooOften
  return {}
}

/** Throws unless `code` is the one that was sent to the phone for this purpose. */
export function passCode({ world }: Call, purpose: string, phone: string, code: unknown): void {
  const passed = world.accounts.useCode(purpose, phone, textOf(code))
  if (passed === 'blocked') throw tooOften
  if (!passed) throw wrongCode
}

/** Throws for an account in deletion, unless its player says that he wants it back. */
function refuseDeleted({ inDeletion }: Account, behavior: unknown): void {
  if (inDeletion && textOf(behavior) !== String(REVIVE)) throw new Refusal(CODE.inDeletion, '账号正在注销中')
}

function logIn({ world, body }: Call, account: Account) {
  refuseDeleted(account, body.cancellation_behavior)
  const { id, profile, lastLogin } = account.user
  return {
    user_id: id,
    nick_name: profile.nickname,
    username: profile.account,
    open_id: String(id),
    is_register: lastLogin === 0,
    ...world.accounts.login(account),
  }
}

/**
 * What a player is sent when he has proved his phone number: the accounts that belong to the number, and a token with
 * which he logs in to one of them.
 */
const choiceOf = ({ world: { accounts } }: Call, phone: string) => ({
  users: accounts
    .ofPhone(phone)
    .map(({ user: { id, profile } }) => ({ user_id: id, nick_name: profile.nickname, username: profile.account })),
  token: accounts.proofs.issue(`phone:${phone}`).text,
})

const byName: Handler<Call> = async (call) => {
  const { username, password } = call.body
  const account = await call.world.accounts.byPassword(textOf(username), textOf(password))
  if (account === 'blocked') throw tooOften
  if (!account) throw new Refusal(CODE.refused, '账号或密码错误')
  return logIn(call, account)
}

/** A login through another channel, such as "wechat". The token in the call proves the player's id at that channel. */
const byChannel =
  (channel: string): Handler<Call> =>
  (call) => {
    const { accounts } = call.world
    const token = textOf(call.body.token)
    const openId = accounts.proofs.read(token)
    if (!openId?.startsWith(`${channel}:`)) throw expired
    const reply = logIn(call, accounts.ofChannel(openId))
    accounts.proofs.take(token)
    return reply
  }

/** Routes for callers who haven't logged in. */
export const loginRoutes: Routes<Call> = {
  'PUT /account/device/info': ({ world }) => ({ device_id: world.accounts.newDeviceId() }),
  'GET /autoupdate/update': ({ world }) => world.newerApp,
  'POST /account/app/login/mobile/sms': (call) => sendCode(call, 'login'),
  'POST /account/app/login/mobile': (call) => {
    const phone = phoneOf(call.body.phone_num)
    passCode(call, 'login', phone, call.body.sms_code)
    return choiceOf(call, phone)
  },
  'POST /account/app/login/mobile/user_choose': (call) => {
    const { body, headers, world } = call
    const { accounts } = world
    const phone = phoneOf(body.phone_num)
    const token = textOf(body.device_token)
    if (accounts.proofs.read(token) !== `phone:${phone}`) throw expired
    const account = accounts.get(wholeOf(headers['x-qz-userid']))
    if (account?.phone !== phone) throw new Refusal(CODE.refused, '账号与手机号不符')
    const reply = logIn(call, account)
    accounts.proofs.take(token)
    return reply
  },
  'PUT /account/app/login/mobile/jiguang': (call) => {
    // The token stands for a phone number that the player's mobile carrier has confirmed.
    const proof = call.world.accounts.proofs.take(textOf(call.body.token))
    if (!proof?.startsWith('carrier:')) throw expired
    const phone = phoneOf(proof.slice('carrier:'.length))
    return { ...choiceOf(call, phone), phone_num: phone }
  },
  'POST /account/app/login/username': byName,
  'POST /account/pc/login/username': byName,
  ...Object.fromEntries(CHANNELS.map((name) => [`PUT /account/app/login/${name}`, byChannel(name)])),
  'GET /account/mini/login/refresh_token': ({ world: { accounts }, query }) => {
    const account = accounts.byRefreshToken(query.refresh_token ?? '')
    if (!account) throw expired
    refuseDeleted(account, query.cancellation_behavior)
    account.inDeletion = false
    return accounts.newToken(account.user.id)
  },
}
