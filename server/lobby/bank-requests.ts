/*
 * Answers the lobby's requests about a player's bank, a second store of `wealth` and `beans`
 * beside his purse. `initPassword` sets the password once, `loginBank` checks it and issues a
 * token, and `withdraw` asks for both. `withdraw` and `deposit` handle only `wealth`, while
 * `balance` and the handlers made by `move` take the asset's type from the request. An amount
 * leaves one store and enters the other within the same call, after the checks have passed.
 */
import { i32, u16, u64 } from '../../src/net/core/byte-archive'
import { CustomSerializer } from '../../src/net/core/custom-serializer'
import { lmb_opcodes as lmb } from '../../src/net/defs/lmb-opcodes'
import { UserDefine } from '../../src/net/defs/user-def'
import { secretText } from '../http/passes'
import { hashPassword, isPassword } from '../http/password'
import type { Handler, Handlers } from './requests'
import type { Visitor } from './visitor'

/**
 * Maps the type number in a request to the field that holds this asset in the bank. An unknown
 * number gives undefined, which the handlers answer with `FAILED`.
 */
const assets: { readonly [type: number]: 'wealth' | 'beans' } = { 1: 'wealth', 2: 'beans' }
const FAILED = 1

/**
 * Whether the user can't put coins into the bank, because he is ready for a hand or playing one. The room checks his
 * coins only when he gets ready, so he must keep them until the hand is over.
 */
function isLocked({ user, lobby }: Visitor): boolean {
  // A user without a place isn't locked, nor is one who sits at a table but is neither ready nor
  // playing.
  const place = lobby.rooms.placeOf(user.id)
  return place !== null && (place.isReady || place.isPlaying)
}

const loginBank: Handler = (visitor, body, answer) => {
  const { user, lobby } = visitor
  const { LOGIN_BANK_ERR_BANKPASS_UNINIT: unset, LOGIN_BANK_ERR_PASSWORD_WRONG: wrong } = UserDefine
  const digest = body.text()
  const reply = (...values: unknown[]) => answer(lmb.LMB_SUB_R_USER_LOGIN_BANK, ...values)
  if (user.bankPassword === null) return reply(i32(unset))
  if (!isPassword(digest, user.bankPassword)) return reply(i32(wrong))
  // Each bank login replaces the earlier token. It is kept on the visitor, who is made anew at
  // each lobby login, so it doesn't outlast the connection.
  visitor.bankToken = secretText(lobby.around.random)
  reply(i32(UserDefine.LOGIN_BANK_ERR_SUCCESS), i32(user.bank.wealth), visitor.bankToken)
}

const withdraw: Handler = (visitor, body, answer) => {
  const { user, bankToken } = visitor
  const [digest, amount] = [CustomSerializer.MfcLoadString(body), body.u32()]
  // Reads past one byte, because the token follows it. The fields must be read in the order in
  // which they were sent.
  body.u8()
  const token = body.text()
  const reply = (result: number) => answer(lmb.LMB_SUB_R_USER_WITHDRAW_WEALTH, i32(result))
  if (user.bankPassword === null) return reply(UserDefine.WITHDRAW_WEALTH_ERR_BANKPASS_UNINIT)
  if (!isPassword(digest, user.bankPassword)) return reply(UserDefine.WITHDRAW_WEALTH_ERR_PASSWORD_WRONG)
  // A missing token is refused before the comparison, so `loginBank` has to succeed first on this
  // connection.
  if (!bankToken || token !== bankToken) return reply(UserDefine.WITHDRAW_WEALTH_ERR_ACCESS_TOKEN_WRONG)
  if (amount > user.bank.wealth) return reply(UserDefine.WITHDRAW_WEALTH_ERR_WEALTH_NOTENOUGH)
  // Withdrawing 200 from a bank with 500 leaves 300 there and adds 200 to the purse. An amount
  // equal to the whole balance passes the check above.
  user.bank.wealth -= amount
  user.add('wealth', amount)
  reply(UserDefine.WITHDRAW_WEALTH_ERR_SUCCESS)
}

const deposit: Handler = (visitor, body, answer) => {
  const { user } = visitor
  const amount = body.u32()
  const reply = (result: number) => answer(lmb.LMB_SUB_R_USER_DEPOSIT_WEALTH, i32(result))
  if (isLocked(visitor)) return reply(UserDefine.DEPOSIT_WEALTH_ERR_LOCKED)
  // `spend` both checks the purse and takes the amount, so the bank may grow only after it has
  // returned true.
  if (!user.spend('wealth', amount)) return reply(UserDefine.DEPOSIT_WEALTH_ERR_NOTENOUGH)
  user.bank.wealth += amount
  reply(UserDefine.DEPOSIT_WEALTH_ERR_SUCCESS)
}

const initPassword: Handler = ({ user, lobby }, body, answer) => {
  const digest = CustomSerializer.MfcLoadString(body)
  // An existing password is never replaced here, and an empty one is refused. Only the result of
  // `hashPassword` is stored.
  const isNew = user.bankPassword === null && digest !== ''
  if (isNew) user.bankPassword = hashPassword(digest, lobby.around.random)
  const { INIT_BANK_PWD_ERR_SUCCESS: done, INIT_BANK_PWD_ERR_FAILED: failed } = UserDefine
  answer(lmb.LMB_SUB_R_USER_INIT_BANK_PASS, i32(isNew ? done : failed))
}

const balance: Handler = ({ user }, body, answer) => {
  const type = body.u16()
  const asset = assets[type]
  if (asset) answer(lmb.LMB_SUB_R_USER_ASSET_BANK_GET_BALANCE, 0, u16(type), u64(user.bank[asset]))
  else answer(lmb.LMB_SUB_R_USER_ASSET_BANK_GET_BALANCE, FAILED, '没有这种财富')
}

/** The handler that moves an amount into the bank, or out of it. */
const move =
  (sub: number, isDeposit: boolean): Handler =>
  (visitor, body, answer) => {
    const { user } = visitor
    const asset = assets[body.u16()]
    const amount = body.u64()
    const refuse = (text: string) => answer(sub, FAILED, text)
    // A 64-bit amount can exceed what a number holds exactly, and sums with it would then be
    // rounded. A negative amount would turn a withdrawal into a deposit.
    if (!asset || !Number.isSafeInteger(amount) || amount < 0) return refuse('操作失败')
    if (isDeposit && isLocked(visitor)) return refuse('您正在游戏中，请稍后再试')
    // For a deposit this condition already takes the amount from the purse, so it must stay the
    // last check: a refusal after it would lose the amount. For a withdrawal it only compares.
    if (isDeposit ? !user.spend(asset, amount) : user.bank[asset] < amount) return refuse('余额不足')
    user.bank[asset] += isDeposit ? amount : -amount
    // A deposit has changed the purse in `spend` already, so only a withdrawal still has to add to
    // it.
    if (!isDeposit) user.add(asset, amount)
    answer(sub, 0)
  }

/**
 * The handlers by the sub opcode of the request. `move` also needs the opcode of its reply,
 * because one function serves both directions.
 */
export const bankHandlers: Handlers = {
  [lmb.LMB_SUB_USER_CHECK_BANK_PASS_INIT]: ({ user }, _body, answer) =>
    answer(lmb.LMB_SUB_R_USER_CHECK_BANK_PASS_INIT, user.bankPassword !== null),
  [lmb.LMB_SUB_USER_INIT_BANK_PASS]: initPassword,
  [lmb.LMB_SUB_USER_LOGIN_BANK]: loginBank,
  [lmb.LMB_SUB_USER_WITHDRAW_WEALTH]: withdraw,
  [lmb.LMB_SUB_USER_DEPOSIT_WEALTH]: deposit,
  [lmb.LMB_SUB_USER_ASSET_BANK_GET_BALANCE]: balance,
  [lmb.LMB_SUB_USER_ASSET_BANK_DEPOSIT]: move(lmb.LMB_SUB_R_USER_ASSET_BANK_DEPOSIT, true),
  [lmb.LMB_SUB_USER_ASSET_BANK_WITHDRAW]: move(lmb.LMB_SUB_R_USER_ASSET_BANK_WITHDRAW, false),
}
