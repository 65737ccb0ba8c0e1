/*
 * Drives the server through the app's own HTTP functions, over a network in memory and a clock
 * that is moved by hand. `beforeEach` builds a fresh clock, network and server and logs the app
 * out. A test then usually calls `newPlayer`, which goes through the phone login and keeps the
 * token, and asks endpoints with `ask`. The SDK holds one login at a time, so the player who
 * logged in last makes the calls. Tests reach into `server` to set up a state or to see what a
 * call changed.
 */
import { scrypt } from '@noble/hashes/scrypt.js'
import { beforeEach, expect, test } from 'vitest'
import { useClock } from '../src/platform/base/clock'
import { HandClock } from '../src/platform/base/hand-clock'
import { random, seeded, useRandom } from '../src/platform/base/random'
import { ASSETS_EVENT, AssetsManager } from '../src/platform/engine/assets-manager'
import { files } from '../src/platform/engine/files'
import { useTransfer } from '../src/platform/engine/transfer'
import { MemoryNetwork } from '../src/platform/host/memory-network'
import { md5Hex } from '../src/platform/io/digest'
import { type HttpRequest, useHttp } from '../src/platform/io/http'
import * as api from '../src/sdk/http'
import { timeOf } from '../src/sdk/http/calendar'
import { ITEM } from './content/items'
import { secretText } from './http/passes'
import { MemoryBackend } from './memory'
import type { User } from './users'

const PHONE = '13800000001'
const DAY = 24 * 60 * 60 * 1000

let clock: HandClock
let network: MemoryNetwork
let server: MemoryBackend
/** The requests that the app has sent, the latest last. */
let sent: HttpRequest[]

// The clock, the random source, the transfer and the HTTP function are global settings, so each
// test replaces them. The server is built from the same clock and network that the app uses.
beforeEach(() => {
  clock = new HandClock(timeOf('2026-01-05 12:00'))
  network = new MemoryNetwork()
  sent = []
  useClock(clock)
  useRandom(seeded(3))
  useTransfer(network.transfer)
  // A request is recorded before it goes out, so one that the network drops can still be found in
  // `sent`.
  useHttp((request, done) => {
    sent.push(request)
    network.http(request, done)
  })
  server = new MemoryBackend({ clock, network })
  api.setHost('127.0.0.1:8080')
  api.setStage('prev')
  api.setAppSecret(server.secret)
  signInAs({})
})

interface Reply {
  code: number
  // biome-ignore lint/suspicious/noExplicitAny: each endpoint has its own
  data?: any
}
type Endpoint<P> = (params: P, onReply: (reply: Reply) => void) => unknown

/**
 * Makes a promise of an endpoint's callback. `clock.until` drives the clock until the reply is
 * there, because nothing else moves time in these tests.
 */
async function ask<P>(endpoint: Endpoint<P>, params: P): Promise<Reply> {
  let reply: Reply | undefined
  endpoint(params, (result) => {
    reply = result
  })
  await clock.until(() => reply !== undefined)
  return reply!
}

const codeOf = async <P>(endpoint: Endpoint<P>, params: P) => (await ask(endpoint, params)).code

/** Keeps a login's reply for later calls, as the app's account layer does. */
function signInAs({ user_id = '', oauth_token = '', oauth_token_expire = '' }): void {
  api.setUserId(String(user_id))
  api.setToken(oauth_token)
  api.setTokenExpireTime(oauth_token_expire ? timeOf(oauth_token_expire) : 0)
}

const passCode = (phone: string, sms_code: string) => ask(api.mobileLogin, { body: { phone_num: phone, sms_code } })

/**
 * The first two steps of a phone login: a code is sent, and passing it brings the phone's accounts
 * and a token for choosing among them.
 */
async function choiceOf(phone = PHONE): Promise<{ users: { user_id: number }[]; token: string }> {
  await ask(api.sendMobileSMS, { phone_num: phone })
  return (await passCode(phone, server.lastCode(phone))).data
}

/**
 * The last step of a phone login. `more` goes beside the body, as `cancellation_behavior` does.
 */
const choose = (userId: number, token: string, phone = PHONE, more = {}) =>
  ask(api.mobileUserChoiceLogin, { userid: String(userId), body: { phone_num: phone, device_token: token }, ...more })

/** A new player who has logged in by phone. */
async function newPlayer(phone = PHONE): Promise<User> {
  // A phone that is new to the server gets an account in this step, so `users[0]` exists.
  const { users, token } = await choiceOf(phone)
  const { data } = await choose(users[0]!.user_id, token, phone)
  signInAs(data)
  return server.user(data.user_id)
}

/**
 * Issues a token for what a carrier or channel would vouch for, such as `xiaomi:4711`. The app
 * sends this token to log in.
 */
const proof = (text: string) => server.backend.accounts.proofs.issue(text).text

// Each way of logging in returns the reply of its last step. The phone and carrier logins first
// bring a list of accounts and need `choose`. The name and channel logins give the token at once.
test.each<[string, () => Promise<Reply>]>([
  [
    'phone',
    async () => {
      const { users, token } = await choiceOf()
      return choose(users[0]!.user_id, token)
    },
  ],
  [
    'name',
    () => {
      server.backend.addRegular('player', md5Hex('secret'))
      return ask(api.accountLogin, { body: { username: 'player', password: md5Hex('secret') } })
    },
  ],
  [
    'carrier',
    async () => {
      const { data } = await ask(api.appLogin, {
        platform: 'mobile/jiguang',
        body: { token: proof(`carrier:${PHONE}`) },
      })
      return choose(data.users[0].user_id, data.token, data.phone_num)
    },
  ],
  ['channel', () => ask(api.appLogin, { platform: 'xiaomi', body: { token: proof('xiaomi:4711') } })],
])('a login by %s gives a token for the lobby, and one to renew it', async (_, login) => {
  const { code, data } = await login()
  expect(code).toBe(200)
  const { accounts } = server.backend
  expect(accounts.check(data.user_id, data.oauth_token)?.id).toBe(data.user_id)

  signInAs(data)
  expect((await ask(api.checkRealName, {})).data).toMatchObject({ is_had_auth: true, is_can_play: true })
  // An expired token brings 80510 for a normal call, but the refresh token still works and gives a
  // new one.
  server.expireTokens(data.user_id)
  expect(accounts.check(data.user_id, data.oauth_token)).toBeNull()
  expect(await codeOf(api.mailList, {})).toBe(80510)
  const renewed = await ask(api.refreshOAuthToken, { refresh_token: data.refresh_token })
  expect(accounts.check(data.user_id, renewed.data.oauth_token)?.id).toBe(data.user_id)
})

test('a code serves once, for its own phone, and can not be found by trying', async () => {
  await ask(api.sendMobileSMS, { phone_num: PHONE })
  const code = server.lastCode(PHONE)
  // A try for another phone fails without using up the code, which then serves its own phone once.
  expect((await passCode('13800000002', code)).code).toBe(403)
  expect((await passCode(PHONE, code)).code).toBe(200)
  expect((await passCode(PHONE, code)).code).toBe(403)
  // With the used code above, these make five failures. The next try gets 429 although its code is
  // right, until ten minutes have passed.
  for (let i = 0; i < 4; i++) await passCode(PHONE, 'x')
  // A new code brings no new tries.
  await ask(api.sendMobileSMS, { phone_num: PHONE })
  expect((await passCode(PHONE, server.lastCode(PHONE))).code).toBe(429)
  clock.advance(10 * 60 * 1000)
  await ask(api.sendMobileSMS, { phone_num: PHONE })
  expect((await passCode(PHONE, server.lastCode(PHONE))).code).toBe(200)

  server.backend.addRegular('player', md5Hex('secret'))
  const byName = (password: string) => codeOf(api.accountLogin, { body: { username: 'player', password } })
  // Five wrong passwords get 403 each. After them even the right one gets 429.
  for (let i = 0; i < 5; i++) expect(await byName(md5Hex(`guess ${i}`))).toBe(403)
  expect(await byName(md5Hex('secret'))).toBe(429)
})

test('a flood of names is turned away only while it lasts, and guesses sent at once count like others', async () => {
  server.close()
  let isFlood = true
  server = new MemoryBackend({
    clock,
    network,
    // During the flood no real scrypt runs, so thousands of names take little time. `isFlood` is
    // read at each call, which lets the test switch to the real function later.
    derive: (text, salt, cost) => (isFlood ? new Uint8Array() : scrypt(text, salt, cost)),
  })
  const { accounts } = server.backend
  const playerId = server.backend.addRegular('player', md5Hex('secret'))
  const guess = (names: string[]) => Promise.all(names.map((name) => accounts.byPassword(name, 'guess')))
  const madeUp = (count: number) => Array.from({ length: count }, () => secretText(random))
  // Of 200 names sent at once some are checked and get null, and the others are turned away with
  // 'blocked'.
  expect(new Set(await guess(madeUp(200)))).toEqual(new Set([null, 'blocked']))
  // These 11,000 made-up names must leave no lasting block: `player` logs in right after them.
  for (let i = 0; i < 110; i++) await guess(madeUp(100))
  isFlood = false
  expect(await accounts.byPassword('player', md5Hex('secret'))).toMatchObject({ user: { id: playerId } })
  // All seven start together, yet only five are checked, just as if they had come one by one.
  expect(await guess(Array(7).fill('player'))).toEqual([...Array(5).fill(null), 'blocked', 'blocked'])
})

test('only who has passed the code of a phone gets into its accounts, and once', async () => {
  const mine = await choiceOf()
  const other = await choiceOf('13800000002')
  const [me, him] = [mine.users[0]!.user_id, other.users[0]!.user_id]
  // My token doesn't open his account, neither with my phone nor with his. These refusals don't
  // use up the token, which then works once for my own account.
  expect((await choose(him, mine.token)).code).toBe(403)
  expect((await choose(him, mine.token, '13800000002')).code).toBe(403)
  expect((await choose(me, 'made up')).code).toBe(403)
  expect((await choose(me, mine.token)).code).toBe(200)
  expect((await choose(me, mine.token)).code).toBe(403)
  // A token of one channel is worth nothing at another.
  expect((await ask(api.appLogin, { platform: 'vivo', body: { token: proof('xiaomi:4711') } })).code).toBe(403)
})

test('an account in deletion comes back when its player wants it, with the same request', async () => {
  const { id } = await newPlayer()
  expect(await codeOf(api.cancellation, {})).toBe(200)
  // Choosing the account with 1 is answered by 1307111 and leaves the token valid, so the same
  // choice with 0 can follow.
  const { token } = await choiceOf()
  expect((await choose(id, token, PHONE, { cancellation_behavior: 1 })).code).toBe(1307111)
  expect((await choose(id, token, PHONE, { cancellation_behavior: 0 })).code).toBe(200)
})

test('the real name is asked for where the operator wants it', async () => {
  server.close()
  server = new MemoryBackend({ clock, network, asksRealName: true })
  await newPlayer()
  // The two numbers below differ only in the last digit, and the first is refused.
  const submit = (id_num: string) => codeOf(api.realName, { id_num, real_name: '张三' })
  expect((await ask(api.checkRealName, {})).data.is_had_auth).toBe(false)
  expect(await submit('110101199003077750')).toBe(400)
  expect(await submit('110101199003077758')).toBe(200)
  expect((await ask(api.checkRealName, {})).data).toMatchObject({ is_had_auth: true, is_can_play: true })
})

test('a call must be signed, fresh and the caller’s own', async () => {
  const me = await newPlayer()
  // The second login replaces the first in the SDK, so the calls below carry the other player's
  // token.
  const other = await newPlayer('13800000002')
  await ask(api.mailList, {})
  const send = async (request: HttpRequest) =>
    JSON.parse((await server.backend.request(request)).body as string) as { code: number; msg: string }
  // A complete, signed request. Taking away its headers or adding to its URL gives the same error,
  // so the signature covers the URL.
  const old = sent.at(-1)!
  expect((await send({ ...old, headers: [] })).msg).toBe('签名错误')
  expect((await send({ ...old, url: `${old.url}?is_mall_mail=true` })).msg).toBe('签名错误')

  api.setUserId(String(me.id))
  expect(await codeOf(api.mailList, {})).toBe(80510)
  api.setUserId(String(other.id))
  api.setAppSecret('another')
  expect(await codeOf(api.mailList, {})).toBe(403)
  api.setAppSecret(server.secret)
  // The next request is dropped on its way but stays in `sent`. It isn't awaited, because no reply
  // comes. Six minutes later the test hands it over itself, and by then it is too old.
  network.decideFate = ({ kind }) => (kind === 'request' ? 'drop' : undefined)
  ask(api.mailList, {})
  clock.advance(6 * 60 * 1000)
  expect((await send(sent.at(-1)!)).msg).toMatch('过期')
  expect(server.complaints).toEqual([])
})

const buy = (mall_item_id: number, more = {}) => ask(api.mallItem, { mall_item_id, ...more })

test('a purchase takes its price and gives its things once, or does neither', async () => {
  const user = await newPlayer()
  // Collects what the watchers hear, in order. A refused purchase must leave this list empty.
  const changes: string[] = []
  user.watch({ profile: (keys) => changes.push(...keys), item: (id) => changes.push(`item ${id}`) })
  const pass = 155364
  expect((await buy(pass, { price_type: 'gold' })).code).toBe(1606071)
  expect(changes).toEqual([])

  user.add('gold', 100)
  expect((await buy(pass, { price_type: 'ticket' })).code).toBe(400)
  // Drops the note that `add` caused, so that only the purchase's own changes are compared.
  changes.length = 0
  const { data } = await buy(pass, { price_type: 'gold' })
  expect(data.givepkg_items[0]).toMatchObject({ give_item_type: 2, give_item_param1: ITEM.firstRecharge })
  expect(user.profile.gold).toBe(40)
  // These changes are what the lobby tells the app.
  expect(changes).toEqual(['gold', `item ${ITEM.firstRecharge}`, 'item 2639'])

  // The browser repeats a request by itself when it has lost its line: that is no second purchase, and no refusal.
  const [request, ...earlier] = sent.slice().reverse()
  expect(JSON.parse((await server.backend.request(request!)).body as string)).toMatchObject({ code: 200, data })
  const refused = earlier.find(({ body }) => body?.includes('ticket'))!
  expect(JSON.parse((await server.backend.request(refused)).body as string).code).toBe(400)

  user.add('gold', 100)
  // The second item is the same offer at another price.
  const both = [pass, 155365]
  // The pass was bought above, so neither id sells it again, and the 140 gold stay.
  for (const id of both) expect((await buy(id)).code).toBe(403)
  expect(user.profile.gold).toBe(140)
  expect((await ask(api.getPurchasableTimes, { id_list: `${both}` })).data).toEqual(
    both.map((id) => expect.objectContaining({ mall_item_id: id, purchasable_times: 0 })),
  )
  // The first purchase brings a bonus, which comes once, however many packs it is for.
  user.add('gold', 180)
  // Three packs cost 180 gold. They bring 3 × 1,200,000 coins and the bonus of 1,200,000 once, on
  // top of the 60,000 that a new player has.
  expect((await buy(185101, { exchange_count: 3 })).code).toBe(200)
  expect(user.profile.beans).toBe(60000 + 4 * 1200000)
  const log = await ask(api.mallSaleLog, { page_index: 1, page_size: 20, days: 7 })
  expect(log.data.records).toMatchObject([{ mall_item_id: 185101, exchange_count: 3 }, { mall_item_id: pass }])

  // These items are bought for use at the table, so they come as a voucher.
  const flower = await buy(60391, { exchange_count: 3, fast_use_flag: 1 })
  // With `fast_use_flag` the three flowers don't enter the player's items, and the voucher stands
  // for them. A wild card gets no voucher and is added as usual.
  expect(user.itemCount(1013)).toBe(0)
  expect(user.useVoucher(flower.data.voucher, 1013, 3)).toBe(true)
  expect((await buy(185531, { fast_use_flag: 1 })).data.voucher).toBeUndefined()
  expect(user.itemCount(ITEM.wildCard)).toBe(1)
})

const claim = (quest_id: number) => ask(api.getQuestAward, { quest_id })
/**
 * `own` and `sleep` return functions, so that the table below can list them as steps to run on a
 * player.
 */
const own = (beans: number) => (user: User) => user.change({ beans })
const sleep = (days: number) => (user: User) => {
  // The clock jumps by whole days, so the player gets a new token and isn't turned away for an old
  // one.
  clock.advance(days * DAY)
  signInAs({ user_id: String(user.id), ...server.backend.accounts.newToken(user.id) })
}
const playAnHour = (user: User) => user.playedFor(3600)
const playTenHands = (user: User) => user.happened('hand', undefined, 10)

// The test begins on a day of the odd star quests.
test.each<[name: string, take: () => Promise<Reply>, miss: (user: User) => void, meet: (user: User) => void]>([
  ['free relief', () => buy(155483), own(1000), own(999)],
  ['relief for a video', () => buy(155484), own(1000), own(999)],
  ['relief without ads', () => buy(155485), own(1000), own(999)],
  ['the supplement', () => buy(155366), own(200000), own(199999)],
  ['the welfare of a returner', () => buy(155375), sleep(45), sleep(46)],
  ['a quest of a returner', () => claim(165666), playTenHands, (user) => [sleep(46)(user), playTenHands(user)]],
  ['an even star quest', () => claim(165660), playAnHour, (user) => [sleep(1)(user), playAnHour(user)]],
])('%s is only for those to whom the app offers it', async (_, take, miss, meet) => {
  const user = await newPlayer()
  await ask(api.mailList, {})
  // The same `take` must fail after `miss` and succeed after `meet`. `meet` runs on the state that
  // `miss` left, so days add up: 45 and then 46 put the clock 91 days on. The free reliefs have
  // their border at 1000 coins: 1000 are too many, and 999 are few enough.
  miss(user)
  expect((await take()).code).toBe(403)
  meet(user)
  expect((await take()).code).toBe(200)
})

test('who asks for several reliefs at once gets none', async () => {
  // The refused double purchase uses nothing up, so a single one still works.
  own(999)(await newPlayer())
  expect([(await buy(155483, { exchange_count: 2 })).code, (await buy(155483)).code]).toEqual([403, 200])
})

test('the marks of a star quest are worth coins tomorrow, not today', async () => {
  const user = await newPlayer()
  playAnHour(user)
  expect([(await claim(195649)).code, (await buy(185414)).code]).toEqual([200, 403])
  sleep(1)(user)
  expect((await buy(185414)).code).toBe(200)
})

test('a piggy bank gives what has been saved in it, once it holds enough, and twice a day at most', async () => {
  const user = await newPlayer()
  const { savings } = server.backend.accounts.get(user.id)!.goods
  user.add('gold', 120)
  // 1,100,000 saved coins are too few and 1,300,000 are enough. The refusal takes no gold, so one
  // purchase for 60 leaves 60 of the 120, and the box is emptied.
  for (const [saved, code] of [
    [1100000, 403],
    [1300000, 200],
  ] as const) {
    savings.set(65008, saved)
    expect((await buy(185549)).code).toBe(code)
  }
  expect(user.profile).toMatchObject({ gold: 60, beans: 60000 + 1300000 })
  expect((await ask(api.getSavingBoxByIds, { saving_box_ids: [65008] })).data[0].saving_value).toBe(0)
  // A request that has changed nothing is answered anew when it is repeated.
  savings.set(65008, 7)
  expect((await server.backend.request(sent.at(-1)!)).body).toContain('"saving_value":7')

  user.add('gold', 420)
  for (const id of [65009, 35010]) savings.set(id, 4800000)
  // 185549 was bought earlier on the same day, so 155487 is the second purchase and 185550 the
  // third, which has to wait for the next day.
  expect([(await buy(155487)).code, (await buy(185550)).code]).toEqual([200, 403])
  sleep(1)(user)
  expect((await buy(185550)).code).toBe(200)
})

test('a video that was begun in the hours of its reward may end after them', async () => {
  await newPlayer()
  const codes = []
  // The clock starts at noon, so the purchases fall at 13:58, 14:02 and 14:05. The middle one is
  // 185416, which still passes after two o'clock.
  for (const minutes of [118, 4, 3]) {
    clock.advance(minutes * 60000)
    codes.push((await buy(minutes === 4 ? 185416 : 155367)).code)
  }
  expect(codes).toEqual([200, 200, 403])
})

test('a VIP keeps his level for good, and what it brings for 30 days after each payment', async () => {
  const user = await newPlayer()
  const extras = async () => (await buy(185101)).data.aristocrat_extra_pkg_infos
  // The order below is worth 60 points and lifts the total to exactly 30,000, which gives level 8.
  user.changeVip({ point: 30000 - 60 })
  const { data } = await ask(api.webOrder, { body: { recharge_id: 216 } })
  server.backend.request({
    method: 'POST',
    url: `http://127.0.0.1:8080/recharge/till?order_no=${data.recharge_order_no}`,
  })
  user.add('gold', 1000)
  expect(await extras()).toHaveLength(1)
  sleep(30)(user)
  expect([await extras(), user.vip.level]).toEqual([[], 8])
})

test('an order is paid once, and buys what it was made for', async () => {
  const user = await newPlayer()
  const order = { recharge_id: 216, mall_auto_exchange: true, mall_item_id: 185412 }
  const { data } = await ask(api.webOrder, { body: order })
  expect(data).toMatchObject({ price: 6, product_name: '60Z币' })
  const till = { method: 'POST', url: `http://127.0.0.1:8080/recharge/till?order_no=${data.recharge_order_no}` }
  // The till answers with success both times, but the order counts once: 60 points, not 120. The
  // 60 gold it brings go straight into item 185412, so none is left.
  for (let i = 0; i < 2; i++) expect((await server.backend.request(till)).body).toContain('支付成功')
  expect(user.profile).toMatchObject({ gold: 0, beans: 60000 + 1200000 })
  expect(user.vip.point).toBe(60)
  expect((await ask(api.getOrderListInfo, { recharge_status: '' })).data).toHaveLength(1)
  expect((await ask(api.getOrderListInfo, { recharge_status: '0' })).data).toEqual([])
})

test('sign-ins, quests and relief reward each thing once, and anew the next day', async () => {
  const user = await newPlayer()
  const signin_class_id = 2108197426
  const sign = () => codeOf(api.signin, { signin_class_id })
  expect([await sign(), await sign()]).toEqual([200, 403])
  const { data } = await ask(api.signinInfo, { signin_class_id })
  expect(data.user_signin_data_dto).toMatchObject({ total_signin_times: 1, signin_flags: '1' })
  const [first, second] = data.award_info_volist
  const take = (award: { signin_reward_id: number }) =>
    codeOf(api.signinAward, { signin_class_id, signin_reward_id: award.signin_reward_id, repair_day: 1 })
  // The first day's reward brings 50,000 coins once, and the second day's can't be claimed yet. So
  // 60,000 coins become 110,000.
  expect([await take(first), await take(first), await take(second)]).toEqual([200, 403, 403])
  expect(user.profile.beans).toBe(110000)

  const quest = () => codeOf(api.getQuestAward, { quest_id: 218001 })
  // The quest needs three hands. Asking too early gives 2006008 and doesn't spoil the later claim
  // of 20,000 coins.
  for (let i = 0; i < 3; i++) {
    expect(await quest()).toBe(2006008)
    user.happened('hand')
  }
  expect([await quest(), await quest()]).toEqual([200, 403])
  expect(user.profile.beans).toBe(130000)

  const relief = () => codeOf(api.getRelief, { relief_scheme_id: 3001 })
  expect(await relief()).toBe(403)
  // Coins in the bank count against relief: 5 there and 0 in hand give 1419032. With both empty, a
  // player without a VIP level gets 200,000.
  user.bank.beans = 5
  user.change({ beans: 0 })
  expect(await relief()).toBe(1419032)
  user.bank.beans = 0
  expect(await relief()).toBe(200)
  expect(user.profile.beans).toBe(200000)

  clock.advance(DAY)
  expect([await sign(), await quest()]).toEqual([200, 2006008])
})

test('the lucky sign-in pays by the day of the week, and its weeks begin on Mondays', async () => {
  const user = await newPlayer()
  const lucky = { signin_class_id: 2108197418 }
  const weeks = []
  // The first day is a Monday, so these steps reach Monday, Sunday and the next Monday. Sunday
  // pays the seventh reward and makes two check-ins, and the new week starts at one again.
  for (const days of [0, 6, 1]) {
    sleep(days)(user)
    const before = user.profile.beans
    await ask(api.signin, lucky)
    const signed = (await ask(api.signinInfo, lucky)).data.user_signin_data_dto.total_signin_times
    weeks.push([user.profile.beans - before, signed])
  }
  expect(weeks).toEqual([
    [10000, 1],
    [50000, 2],
    [10000, 1],
  ])
})

test('mail, month cards and the cloud keep what is each player’s', async () => {
  const user = await newPlayer()
  const { data: mails } = await ask(api.mailList, { is_mall_mail: true })
  const mailId = mails[0].mail_id
  // The mail holds 20,000 coins, which can be taken once and turn 60,000 into 80,000.
  expect(await codeOf(api.mailAttachment, { mailId })).toBe(200)
  expect(await codeOf(api.mailAttachment, { mailId })).toBe(403)
  expect(user.profile.beans).toBe(80000)
  expect(user.unreadMail.system).toBe(0)

  user.add('gold', 30)
  await buy(185307)
  // This endpoint takes only a callback, so `ask` doesn't fit. The clock has to run a little
  // before the reply is there.
  const cards = () => new Promise<Reply>((done) => api.getUserMonthCards(done))
  const list = cards()
  await clock.run(50)
  expect((await list).data).toEqual([expect.objectContaining({ month_card_id: 154025, today_receive_flag: false })])
  const claim = () => codeOf(api.getMonthCardAward, { monthCardId: 154025 })
  expect([await claim(), await claim()]).toEqual([200, 403])

  await ask(api.updateAppUserStorage, { key: 'a', value: { data_value: '5' } })
  expect((await ask(api.loadAppUserStorage, { keys: 'a,b' })).data).toEqual([{ data_key: 'a', data_value: '5' }])
  await newPlayer('13800000002')
  // Storage belongs to one player: the new one finds nothing under the same key, and naming the
  // first as `target` is refused.
  expect((await ask(api.loadAppUserStorage, { keys: 'a' })).data).toEqual([])
  expect(await codeOf(api.loadAppUserStorage, { keys: 'a', target: user.id })).toBe(403)
})

// The numbers are the days after the purchase on which the player claims, and then how many claims
// pay. Starting a day late costs nothing, but a day left out later is lost: without day 2 there
// are six rewards instead of seven.
test.each([
  ['from its first day on', [0, 1, 2, 3, 4, 5, 6, 7, 8], 7],
  ['from its second day on, as when it comes at midnight', [1, 2, 3, 4, 5, 6, 7, 8], 7],
  ['but for a later day', [0, 1, 3, 4, 5, 6, 7, 8], 6],
])('a week card is claimed %s', async (_, days, rewards) => {
  const user = await newPlayer()
  user.add('gold', 30)
  await buy(185307)
  const codes = []
  for (const [index, day] of days.entries()) {
    // Sleeps the difference between two entries: from day 1 to day 3 it is 2.
    sleep(day - (days[index - 1] ?? 0))(user)
    codes.push(await codeOf(api.getMonthCardAward, { monthCardId: 154025 }))
  }
  expect(codes.filter((code) => code === 200)).toHaveLength(rewards)
})

test('what a caller can have kept or told has its limits', async () => {
  const { accounts } = server.backend
  const { id } = await newPlayer()
  const boxes = (saving_box_ids: number[]) => ask(api.getSavingBoxByIds, { saving_box_ids })
  // The same id 5,000 times is one box, while 5,000 different ids are refused.
  expect((await boxes(Array(5000).fill(65008))).data).toHaveLength(1)
  expect((await boxes([...Array(5000).keys()])).code).toBe(400)

  for (let i = 0; i < 120; i++) {
    await ask(api.updateAppUserStorage, { key: `k${i}`, value: { data_value: '5' } })
    await ask(api.webOrder, { body: { recharge_id: 216 } })
  }
  const { storage, orders } = accounts.get(id)!.goods
  // 120 of each were sent, but only 100 stored values and 50 orders are kept.
  expect([storage.size, orders.length]).toEqual([100, 50])
  const tokens = Array.from({ length: 30 }, () => accounts.newToken(id).oauth_token)
  expect(tokens.filter((token) => accounts.check(id, token))).toEqual(tokens.slice(10))

  // Guesses at a name that is too long for any account aren't counted.
  for (let i = 0; i < 6; i++) expect(await accounts.byPassword('x'.repeat(1000), 'guess')).toBeNull()
  const guess = (phone: number) => accounts.useCode('login', String(phone), '0')
  // Each guess is for another phone, so this limit counts over all phones together. Ten minutes
  // later a wrong code is simply wrong again.
  for (let i = 0; i < 10000; i++) guess(i)
  expect(guess(10000)).toBe('blocked')
  clock.advance(10 * 60 * 1000)
  expect(guess(10000)).toBe(false)
})

test('a recording is found by its key only, and fetched by a link of its own', async () => {
  const { id: userId } = await newPlayer()
  const bytes = Uint8Array.of(1, 2, 3)
  const hand = { key: 'k1', gameId: 218, roomId: 2180011, end: clock.now(), bytes }
  server.backend.recordings.add({ ...hand, players: [{ userId, score: -5, rank: 3 }] })
  const set = { gameId: 218, number: 1, begin: clock.now(), ownerId: 1 }
  // Adds two sets, number 0 with this player and number 1 with player 1 only. The log below must
  // list just the first.
  for (const [i, player] of [userId, 1].entries())
    server.backend.recordings.addBox({
      ...set,
      number: i,
      players: [{ userId: player, nickname: '', faceId: 0, score: 0 }],
    })
  expect((await ask(api.getRoomLog, { game_id: 218 })).data.logs).toMatchObject([{ box_code: 0 }])
  const [listed] = (await ask(api.getReplayInfoByDate, { game_id: 218 })).data
  expect(listed.game_info.players).toEqual([{ user_id: userId, result_score: -5, rank: 3 }])
  const linkTo = (file_id: string) =>
    new Promise<Reply>((done) => api.getReplayDownload({ file_id }, { version: 'v3.2' }, done))
  // Both requests start before the clock runs, so that one run brings both replies.
  const [found, none] = [linkTo(listed.game_round_key), linkTo('../secret')]
  await clock.run(50)
  expect((await none).code).toBe(404)
  const url = (await found).data.download_token.private_download_url
  // The link itself is enough here, as the request has no headers. It returns the very array that
  // was added.
  expect((await server.backend.request({ method: 'GET', url })).body).toBe(bytes)
})

test('the app’s updater gets all content whole', async () => {
  const root = 'http://127.0.0.1:8080/app-content-v2/21801'
  const manifest = '/files/appcontent/project.manifest'
  files.writeText(manifest, JSON.stringify({ version: '1', remoteManifestUrl: `${root}/project.manifest` }))
  const manager = new AssetsManager(manifest, '/files/appcontent')
  const events: number[] = []
  // Finding a new version doesn't start the download, so this handler does. The wait below ends at
  // any code from `UPDATE_FINISHED` up, and the last event must then be exactly that one.
  manager.onEvent = ({ code }) => {
    events.push(code)
    if (code === ASSETS_EVENT.NEW_VERSION_FOUND) manager.update()
  }
  manager.checkUpdate()
  await clock.until(() => events.some((code) => code >= ASSETS_EVENT.UPDATE_FINISHED))
  expect(events.at(-1)).toBe(ASSETS_EVENT.UPDATE_FINISHED)
  // A missing file is read as null, so asking for its `length` fails the test.
  const read = (path: string) => JSON.parse(files.readText(`/files/appcontent/${path}`) ?? 'null')
  for (const { id } of read('mall/config/mall_instances.json'))
    expect(read(`mall/mall_instance_${id}.json`).length).toBeGreaterThan(0)
})
