/*
 * Builds the table of all quests and turns it into records for the app's content files. The small
 * builders all start from `daily` and override only what differs, such as the list or the daily
 * restart. `equip` and `greet` in players.ts walk the finished table to create and restart each
 * player's progress, which is kept under the quest's id.
 */
import type { QuestEvent } from '../users'
import { type Condition, hasReturned, holds, isDayOf } from './conditions'
import { coins, type Grant, item, packageOf, tickets } from './grant'
import { ITEM } from './items'
import { GAME } from './rooms'

export interface QuestSeed {
  id: number
  title: string
  /**
   * `equip` writes `event` and `goal` over the player's saved state but keeps his counts, so a
   * changed goal also applies to progress already made.
   */
  event: QuestEvent
  /** How often the event must happen. */
  goal: number
  /**
   * `marksEarned` reads the star marks from here to decide how many a player keeps overnight. A
   * star quest for 10000 coins gives 10000 / 5000 = 2 marks, each exchanged for 5000 coins the
   * next day.
   */
  gives: Grant[]
  /** The quest begins anew every day. */
  isDaily: boolean
  /** The list in the tasks window that shows the quest; '' if an activity shows it instead. */
  list: 'daily' | 'vip' | ''
  /**
   * `questFiles` leaves this condition out of its records.
   */
  only?: Condition
}

const play = 'qzgame://goto_game?gameid=main&fromScene=任务'
const buy = 'qzgame://goto_recharge?showLayer=zb'

const daily = (id: number, title: string, event: QuestEvent, goal: number, ...gives: Grant[]): QuestSeed => ({
  id,
  title,
  event,
  goal,
  gives,
  isDaily: true,
  list: 'daily',
})

const member = (...quest: Parameters<typeof daily>): QuestSeed => ({ ...daily(...quest), list: 'vip' })

/** A star quest: gives coins today, and items (`mark`) that can be exchanged for coins tomorrow. */
const star = (id: number, minutes: number, reward: number, mark: number): QuestSeed => ({
  ...daily(id, `游戏${minutes}分钟`, 'second', minutes * 60, coins(reward), item(mark, reward / 5000)),
  list: '',
  only: isDayOf(mark === ITEM.oddStar ? 'odd' : 'even'),
})

/**
 * `greet` restarts only quests with `isDaily`, so progress in these carries over from day to day.
 */
const once = (...quest: Parameters<typeof daily>): QuestSeed => ({ ...daily(...quest), isDaily: false, list: '' })

/**
 * Six quests for newcomers, or for players who have returned after a long absence. Both groups get the same quests, but
 * with different ids.
 */
const welcome = (only: Condition, ...ids: [number, number, number, number, number, number]): QuestSeed[] =>
  [
    once(ids[0], '累计完成10局游戏', 'hand', 10, coins(50000)),
    once(ids[1], '累计完成30局游戏', 'hand', 30, coins(100000)),
    once(ids[2], '累计赢得20局游戏', 'win', 20, coins(200000)),
    once(ids[3], '累计充值1次', 'pay', 1, item(ITEM.cardCounter, 3)),
    once(ids[4], '累计充值3次', 'pay', 3, item(ITEM.superDouble, 3)),
    once(ids[5], '累计充值6次', 'pay', 6, coins(600000)),
  ].map((quest) => ({ ...quest, only }))

/**
 * Exported separately because `welcomeBack` restarts exactly these quests at each return. They
 * must also be in `quests`, from which `equip` creates their state.
 */
export const returnerQuests = welcome(hasReturned, 165666, 165667, 165668, 165669, 165670, 165671)

/**
 * The order matters: a quest's position becomes its `sort` in the content file.
 */
export const quests: QuestSeed[] = [
  daily(218001, '完成3局游戏', 'hand', 3, coins(20000)),
  daily(218002, '完成10局游戏', 'hand', 10, coins(50000)),
  daily(218003, '赢得3局游戏', 'win', 3, tickets(20)),
  daily(218004, '赢得8局游戏', 'win', 8, tickets(50)),
  daily(218005, '经典或不洗牌玩30分钟', 'minute', 30, item(ITEM.allSign)),
  daily(218006, '当日充值任意金额', 'pay', 1, item(ITEM.superDouble, 2)),
  member(218011, '会员：完成5局游戏', 'hand', 5, coins(100000)),
  member(218012, '会员：赢得5局游戏', 'win', 5, item(ITEM.cardCounter, 2)),

  star(195649, 5, 10000, ITEM.oddStar),
  star(195650, 15, 20000, ITEM.oddStar),
  star(165659, 30, 30000, ITEM.oddStar),
  star(195651, 60, 50000, ITEM.oddStar),
  star(165660, 5, 10000, ITEM.evenStar),
  star(195652, 15, 20000, ITEM.evenStar),
  star(195653, 30, 30000, ITEM.evenStar),
  star(195654, 60, 50000, ITEM.evenStar),

  ...welcome(holds(ITEM.newcomer), 165661, 195656, 165662, 165663, 165664, 165665),
  ...returnerQuests,
]

/**
 * Ids must be unique, as a later quest would replace an earlier one with the same id.
 */
const byId = new Map(quests.map((quest) => [quest.id, quest]))

export const questOf = (id: number): QuestSeed | undefined => byId.get(id)

const DAILY = 1

export const questFiles = () => {
  const records = quests.map((quest, sort) => ({
    quest_id: quest.id,
    display_title: quest.title,
    display_desc: quest.title,
    logo: '',
    sort,
    white_channels: ['all'],
    black_channels: [],
    taxonomy: [quest.list],
    category: {},
    time_limit_type: quest.isDaily ? DAILY : 0,
    time_limit_value: 0,
    max_repeat_times: 1,
    jump_url: quest.event === 'pay' ? buy : play,
    givepkg: packageOf(quest.gives),
    req_event_count1: quest.goal,
    object_text1: quest.title,
  }))
  return [
    [`quests/quests_${GAME}.json`, records],
    ['quests/quests_0.json', []],
  ] as const
}
