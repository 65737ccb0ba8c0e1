import { dateText } from '../../src/sdk/http/calendar'
import { type PlayerCall, type Routes, textOf } from './call'
import { passCode, phoneOf, sendCode } from './login-routes'
import { CODE, Refusal } from './refusal'

/**
 * The last character of an identity number is a check digit. To find the check digit, each of the other digits is
 * multiplied by its weight, and the products are added up. The sum modulo 11 is the place of the check digit in
 * `CHECK_DIGITS`.
 */
const WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]
const CHECK_DIGITS = '10X98765432'
const ADULT = 18

/** The date of birth in an identity number, such as 19900131; null when the number is invalid. */
function birthOf(id: string): number | null {
  if (!/^\d{17}[\dX]$/.test(id)) return null
  const sum = WEIGHTS.reduce((total, weight, i) => total + weight * Number(id[i]), 0)
  return CHECK_DIGITS[sum % 11] === id[17] ? Number(id.slice(6, 14)) : null
}

const dateNumber = (time: number): number => Number(dateText(time).slice(0, 10).replaceAll('-', ''))

/** Routes about the player's account: real name, phone and deletion. */
export const accountRoutes: Routes<PlayerCall> = {
  'GET /afd/antiaddiction/user': ({ account }) => ({
    is_had_auth: account.isVerified,
    is_can_play: account.isAdult,
    is_first_login_app: false,
  }),
  'POST /account/safety/real_name_auth': ({ account, body, now }) => {
    const birth = birthOf(textOf(body.id_num).toUpperCase())
    if (!birth || textOf(body.real_name).trim().length < 2) throw new Refusal(CODE.badRequest, '姓名或身份证号错误')
    account.isVerified = true
    account.isAdult = dateNumber(now) - birth >= ADULT * 10000
    return {}
  },
  'GET /user/phone_num': ({ account }) => account.phone || null,
  'POST /user/sms_code': (call) => sendCode(call, `bind ${call.account.user.id}`),
  'PUT /user/phone_num': (call) => {
    const { account, body } = call
    const phone = phoneOf(body.phone_num)
    passCode(call, `bind ${account.user.id}`, phone, body.sms_code)
    account.phone = phone
    account.user.change({ bindMobile: true })
    return {}
  },
  'PUT /user/cancellation': ({ world, account }) => {
    account.inDeletion = true
    world.accounts.expireTokens(account.user.id)
    return {}
  },
}
