/*
 * Keeps each player's check-ins and hands out their rewards. The exported functions all start with
 * `recordOf`, which finds the record of the running period or stores a fresh one, so even a look
 * at the state can create a record. In a record, `days` holds one flag for each day since `start`,
 * and `taken` the ids of the rewards already given. `signIn` can add to both, while `takeAward`
 * adds only to `taken`.
 */
import { dateText, dayStart, daysBetween, weekday, weekStart } from '../../src/sdk/http/calendar'
import type { Account } from '../accounts'
import { holds } from '../content/conditions'
import { PERIOD, rewardId, type SigninSeed, signinOf, TRIGGER } from '../content/signins'
import type { ApiWorld } from './call'
import { give, tellGifts } from './gifts'
import type { SigninRecord } from './goods'
import { CODE, Refusal } from './refusal'

const CLAIMABLE = 1
const TAKEN = 2

const signedDays = ({ days }: SigninRecord): number => days.filter(Boolean).length

/**
 * Only weekly check-ins end; others keep their record. A fresh record has `last` 0 and so counts
 * as over, which means that a weekly one is replaced, with a new `start`, until the first
 * check-in.
 */
const isOver = ({ period }: SigninSeed, { last }: SigninRecord, now: number): boolean =>
  period === PERIOD.week && last < weekStart(now)

/** The settings of a daily check-in, and the player's record of it in the current period. */
function recordOf({ goods }: Account, classId: number, now: number): [SigninSeed, SigninRecord] {
  const signin = signinOf(classId)
  if (!signin) throw new Refusal(CODE.notFound, '签到活动不存在')
  const old = goods.signins.get(classId)
  if (old && !isOver(signin, old, now)) return [signin, old]
  const record: SigninRecord = { start: dayStart(now), days: [], last: 0, taken: new Set() }
  goods.signins.set(classId, record)
  return [signin, record]
}

const flagsOf = ({ days }: SigninRecord): string => days.map(Number).join('')

/** The rewards of a daily check-in, each with its state: claimable, taken or neither. */
function awardsOf(signin: SigninSeed, record: SigninRecord) {
  if (signin.trigger !== TRIGGER.total) return []
  return signin.rewards.map((gives, i) => {
    const id = rewardId(signin, i + 1)
    // `taken` is asked first, because a taken reward meets the day count too. With two days
    // signed, the rewards at `i` 0 and 1 are claimable and the one at 2 is not.
    const state = record.taken.has(id) ? TAKEN : signedDays(record) > i ? CLAIMABLE : 0
    return {
      signin_reward_id: id,
      signin_reward_name: `第${i + 1}天`,
      trigger_param1: i + 1,
      day_index: i + 1,
      cumulative_rewarded: state,
      givepkg_info_vo: tellGifts(gives),
    }
  })
}

export function signinState(account: Account, classId: number, now: number) {
  const [signin, record] = recordOf(account, classId, now)
  const last = record.last ? dateText(record.last) : ''
  return {
    user_signin_data_dto: {
      total_signin_times: signedDays(record),
      signin_flags: flagsOf(record),
      last_signin_time: last,
    },
    award_info_volist: awardsOf(signin, record),
  }
}

/**
 * Does the player's daily check-in. He also gets the day's reward, unless players claim the rewards of this check-in by
 * themselves.
 */
export function signIn({ around }: ApiWorld, account: Account, classId: number) {
  const now = around.clock.now()
  const [signin, record] = recordOf(account, classId, now)
  if (signin.needs && !holds(signin.needs)(account.user, now)) throw new Refusal(CODE.refused, '不符合签到条件')
  if (record.last >= dayStart(now)) throw new Refusal(CODE.refused, '今日已签到')

  const today = daysBetween(record.start, now)
  // Fills missed days with false. With `start` on the 1st and check-ins on the 1st and 4th,
  // `today` is 3, so two are added and the flags become "1001".
  while (record.days.length < today) record.days.push(false)
  record.days.push(true)
  record.last = now
  // Counted after today's flag is added, so a first check-in gives day 1 and reads `rewards[0]`.
  // When the list has no reward for the day, the check-in still counts.
  const day = signin.trigger === TRIGGER.weekday ? weekday(now) : signedDays(record)
  const gives = signin.rewards[day - 1]
  if (gives && !signin.isClaimed) {
    // The same id that `awardsOf` builds, so the list shows this reward as taken.
    record.taken.add(rewardId(signin, day))
    give(account, gives, now, around.random)
  }
  return { flag: flagsOf(record) }
}

export function takeAward({ around }: ApiWorld, account: Account, classId: number, id: number) {
  const now = around.clock.now()
  const [signin, record] = recordOf(account, classId, now)
  // Without the `total` trigger the list is empty, so the index is -1 and the claim is refused.
  // Otherwise the index is also the place in `signin.rewards`: index 2 needs three signed days.
  const award = awardsOf(signin, record).findIndex((each) => each.signin_reward_id === id)
  if (award < 0 || record.taken.has(id) || signedDays(record) <= award)
    throw new Refusal(CODE.refused, '不能领取该奖励')
  record.taken.add(id)
  return tellGifts(give(account, signin.rewards[award] ?? [], now, around.random))
}
