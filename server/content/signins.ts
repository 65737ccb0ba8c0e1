import { DAY, monthStart } from '../../src/sdk/http/calendar'
import { card, coins, type Grant, item, packageOf, tickets } from './grant'
import { ITEM } from './items'
import { WEEK_CARD } from './month-cards'

/**
 * When a player's count of daily check-ins starts again at 0: never, or every week. The content files use the same
 * numbers.
 */
export const PERIOD = { none: 0, week: 1 }
/** What decides which reward a player gets: the number of days on which he has checked in, or the day of the week. */
export const TRIGGER = { total: 3, weekday: 5 }

export interface SigninSeed {
  id: number
  period: number
  trigger: number
  /** The rewards by day. The first list is for the first day, or for Monday if `trigger` is the day of the week. */
  rewards: Grant[][]
  /** True if the player claims each reward himself. False if he gets the reward as soon as he checks in. */
  isClaimed?: boolean
  /** The id of an item that the player must hold to check in. */
  needs?: number
}

const lucky = (id: number, rewards: Grant[]): SigninSeed => ({
  id,
  period: PERIOD.week,
  trigger: TRIGGER.weekday,
  rewards: rewards.map((reward) => [reward]),
})

const sevenDays = (id: number, needs: number): SigninSeed => ({
  id,
  period: PERIOD.none,
  trigger: TRIGGER.total,
  isClaimed: true,
  needs,
  rewards: [
    ...[[coins(50000)], [item(ITEM.cardCounter, 2)], [coins(100000)], [item(ITEM.superDouble, 2)]],
    ...[[coins(150000)], [item(ITEM.allSign, 2)], [coins(300000), item(2230)]],
  ],
})

export const signins: SigninSeed[] = [
  lucky(2108197418, [10000, 10000, 20000, 20000, 30000, 50000, 50000].map(coins)),
  lucky(
    2108227416,
    [1, 1, 1, 1, 2, 2, 3].map((count) => item(ITEM.cardCounter, count)),
  ),
  lucky(2108197419, [5, 5, 5, 5, 10, 20, 20].map(tickets)),
  {
    id: 2108227422,
    period: PERIOD.none,
    trigger: TRIGGER.total,
    needs: ITEM.firstRecharge,
    rewards: [
      // The first day brings three rewards, because the window shows no more for one day. Tickets must be among them,
      // because the welfare centre promises tickets for this pack.
      [coins(1200000), tickets(300), item(ITEM.superDouble, 2)],
      [coins(600000), item(ITEM.cardCounter, 5), item(ITEM.superDouble)],
      [card(WEEK_CARD)],
    ],
  },
  sevenDays(2108197426, ITEM.newcomer),
  sevenDays(2108197427, ITEM.returner),
  {
    id: 2108227423,
    period: PERIOD.none,
    trigger: TRIGGER.total,
    needs: ITEM.newVersion,
    rewards: [[coins(50000)], [item(ITEM.cardCounter, 2)], [coins(100000), item(ITEM.wildCard)]],
  },
]

export const signinOf = (id: number): SigninSeed | undefined => signins.find((signin) => signin.id === id)

/** The id of a day's reward. No two daily check-ins (`signin`) share a reward id. */
export const rewardId = (signin: SigninSeed, day: number): number => (signin.id % 1e6) * 10 + day

export const signinFile = (now: number) =>
  signins.map((signin) => ({
    signin_class_id: signin.id,
    status: 1,
    begin_time: monthStart(now) / 1000,
    end_time: monthStart(monthStart(now) + 400 * DAY) / 1000,
    period_type: signin.period,
    period_value: signin.rewards.length,
    period_expire_reset: true,
    signin_rewards: signin.rewards.map((gives, i) => ({
      reward_id: rewardId(signin, i + 1),
      display_name: `第${i + 1}天`,
      trigger_type: signin.trigger,
      trigger_param1: i + 1,
      trigger_param2: 0,
      givepkg: packageOf(gives),
    })),
  }))
