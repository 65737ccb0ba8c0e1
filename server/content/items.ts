import { dressUp } from '../../assets/resources/appconfig/dressUp.json'
import { ItemDef } from '../../src/net/defs/item-def'
import type { User } from '../users'

const HOUR = 3600
const DAY = 24 * HOUR

export interface ItemSeed {
  id: number
  name: string
  text?: string
  /** Seconds that one such item lasts. An item without `lasts` never expires. */
  lasts?: number
  /** The slot in which the item is worn. */
  slot?: number
}

export const SLOT = { scene: 23001, headFrame: 23002, cardFace: 23003, title: 23010 }

export const ITEM = {
  clearScore: 7,
  superDouble: 34,
  clearCharm: 35,
  cardCounter: 2003,
  scoreCard: 2012,
  scoreDoubling: 5,
  redPacketTicket: 20205,
  piggyPass: 1000101,
  allSign: 20201010,
  dayPass: 21801001,
  bigDayPass: 21801002,
  supplement: 21801003,
  newcomer: 21801004,
  returner: 21801005,
  oddStar: 21801006,
  evenStar: 21801007,
  firstRecharge: 21801009,
  newVersion: 21801011,
  wildCard: 21804091,
} as const

/** How many days the gifts for players who have updated the app last, and the item that opens them. */
export const PERKS_DAYS = 160

const things: ItemSeed[] = [
  { id: ITEM.clearScore, name: '清零橡皮擦', text: '使负数积分重置为0' },
  { id: ITEM.scoreDoubling, name: '积分x2(时)', text: '生效期间获得的积分翻倍', lasts: HOUR },
  { id: ITEM.scoreCard, name: '冲分卡', text: '1小时内获得积分*2' },
  { id: ITEM.superDouble, name: '超级加倍卡', text: '开局时可以超级加倍' },
  { id: ITEM.clearCharm, name: '魅力清零', text: '使负数魅力重置为0' },
  { id: ITEM.cardCounter, name: '记牌器', text: '对局中查看剩余的牌' },
  { id: ITEM.redPacketTicket, name: '红包券', text: '可以兑换奖券' },
  { id: ITEM.piggyPass, name: '储蓄罐升级资格', text: '可以使用更大的储蓄罐' },
  { id: ITEM.allSign, name: '全签卡', text: '一次完成当日所有幸运签到' },
  { id: ITEM.dayPass, name: '无限畅玩(24小时)', text: '金币不足时自动补充', lasts: DAY },
  { id: ITEM.bigDayPass, name: '豪华无限畅玩(24小时)', text: '金币不足时自动补充', lasts: DAY },
  { id: ITEM.supplement, name: '新手补充资格', text: '金币不足时免费补充' },
  { id: ITEM.newcomer, name: '新人福利', text: '可以参加新人福利活动', lasts: 7 * DAY },
  { id: ITEM.returner, name: '回归豪礼', text: '可以参加回归豪礼活动', lasts: 7 * DAY },
  { id: ITEM.oddStar, name: '活跃之星(单日)', text: '次日可以换成金币' },
  { id: ITEM.evenStar, name: '活跃之星(双日)', text: '次日可以换成金币' },
  { id: ITEM.firstRecharge, name: '首充奖励资格', text: '可以领取首充礼包的后续奖励', lasts: 15 * DAY },
  { id: ITEM.newVersion, name: '更新福利', text: '可以领取新版本的奖励', lasts: PERKS_DAYS * DAY },
  { id: ITEM.wildCard, name: '红桃福卡', text: '八红桃玩法中，开局时多得一张百搭牌' },
]

/**
 * Items that players throw at each other at the table. `charm` is added to the charm of the player who is hit. It is
 * negative for items that do harm.
 */
export const props = [
  { id: 1011, mallId: 60389, name: '点赞', charm: 1 },
  { id: 1023, mallId: 60395, name: '倒茶', charm: 1 },
  { id: 1013, mallId: 60391, name: '鲜花', charm: 2 },
  { id: 1015, mallId: 60393, name: '爱心', charm: 3 },
  { id: 1027, mallId: 60399, name: '花式点赞', charm: 3 },
  { id: 1012, mallId: 60390, name: '鸡蛋', charm: -1 },
  { id: 1024, mallId: 60396, name: '西红柿', charm: -1 },
  { id: 1014, mallId: 60392, name: '板砖', charm: -2 },
  { id: 1016, mallId: 60394, name: '手雷', charm: -3 },
  { id: 1028, mallId: 60400, name: '天雷滚滚', charm: -3 },
]

/** The slot and the description of a decoration, by its `classid` in "dressUp.json". */
const WORN: Record<number, { slot: number; text: string }> = {
  1: { slot: SLOT.headFrame, text: '装备后头像显示这款边框' },
  2: { slot: SLOT.cardFace, text: '装备后对局中使用这款牌面' },
  3: { slot: SLOT.scene, text: '装备后对局中使用这张牌桌' },
}

/** The decorations of "dressUp.json". A decoration's name tells how long the decoration lasts. */
const dresses = Object.entries(dressUp).map(([id, { name, classid }]): ItemSeed => {
  const [, count, unit] = /（(\d+)(天|小时)）/.exec(name) ?? []
  return { id: Number(id), name, ...WORN[classid], ...(count && { lasts: +count * (unit === '天' ? DAY : HOUR) }) }
})

export const items: ItemSeed[] = [...things, ...props, ...dresses]

const byId = new Map(items.map((item) => [item.id, item]))

export const itemOf = (id: number): ItemSeed | undefined => byId.get(id)

/** What happens when a user uses up an item in the lobby, by the item's id. `now` is in seconds. */
export const itemEffects: { readonly [id: number]: (user: User, now: number) => void } = {
  [ITEM.clearScore]: ({ record }) => {
    record.score = Math.max(0, record.score)
  },
  [ITEM.clearCharm]: (user) => {
    if (user.profile.charm < 0) user.change({ charm: 0 })
  },
  [ITEM.scoreCard]: (user, now) => giveItem(user, ITEM.scoreDoubling, 1, now),
}

/**
 * Gives items. `now` is in seconds. A user never has two of an item that expires. If he already has one, it lasts
 * longer instead.
 */
export function giveItem(user: User, id: number, count: number, now: number): void {
  const lasts = itemOf(id)?.lasts
  const held = user.items.get(id)
  if (!lasts) user.give(id, count)
  else user.give(id, held?.count ? 0 : 1, Math.max(now, held?.expiry ?? 0) + lasts * count)
}

const isTimed = (item: ItemSeed) => item.lasts !== undefined

/** The content file "items.json". */
export const itemFile = () =>
  items.map((item) => ({
    id: item.id,
    name: item.name,
    display_name: item.name,
    display_desc: item.text ?? item.name,
    mainclass: ItemDef.ITEM_CLASS_CONSUME,
    subclass: 0,
    status: 1,
    item_level: 0,
    count_type: isTimed(item) ? ItemDef.ITEM_CT_TIME : ItemDef.ITEM_CT_NUM,
    validity: item.lasts ?? 0,
    equipslot_id: item.slot ?? 0,
    image_path: '',
    jump_url: '',
  }))
