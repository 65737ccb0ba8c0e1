import { GameShare, PlayMode } from '../../src/game218/client/global-def'
import { i32, i64, u8, u16 } from '../../src/net/core/byte-archive'
import { activeLevel } from '../users'
import type { CardTable } from './card-table'
import type { Round } from './round'
import type { Settlement } from './settlement'
import { lockedPercent } from './stake'
import { minToBuy, minToDouble, tools } from './tools'

const NOBODY = GameShare.INVALID_CHAIR_ID

const bombMode = ({ host }: CardTable) =>
  u8(host.rules.bombsCount ? GameShare.PLAY_WITH_BOMB_TYPE_ADD : GameShare.PLAY_WITH_BOMB_TYPE_NORMAL)

/** A value for each chair. */
export const four = <T>(value: (chair: number) => T): T[] => [0, 1, 2, 3].map(value)

export const cardList = (cards: readonly number[] = []): Uint8Array => Uint8Array.of(cards.length, 0, ...cards)

/**
 * The values of a record as a flat list, in the order in which the record names them. The names aren't sent. The names
 * are those of the client's fields, and only make the code readable.
 */
const fields = (record: Record<string, unknown>): unknown[] => Object.values(record).flat(3)

const WIDTHS = { bool: 1, u8: 1, u16: 2, u32: 4, text: 4 }

/** Zeros for fields that clients read but don't use. */
const reserved = (...types: (keyof typeof WIDTHS)[]) => types.map((type) => new Uint8Array(WIDTHS[type]))

const EMPTY_LIST = u16(0)

/**
 * Two parts of a message. The first tells who holds the two copies of the bright card, a card dealt face up whose
 * holders are partners. The second is the turn order: the chair at each place, and the place of each chair.
 */
const seating = ({ bright, hand: { order } }: Round) =>
  fields({
    brightCardHolders: [0, 1].map((copy) => {
      const holder = bright?.holders[copy]
      return fields({ chair: u16(holder?.chair ?? NOBODY), index: u16(holder?.place ?? 0) })
    }),
    virtualChairID: order.map(u16),
    chairIdVirtual: four((chair) => u16(order.indexOf(chair))),
  })

export const handStart = (table: CardTable, round: Round): unknown[] =>
  fields({
    baseScore: table.host.rules.baseScore,
    mainCardValue: table.set.levels.map(u8),
    bankerChairId: u16(table.set.banker),
    nowMainCard: u8(table.set.rank),
    brightCard: u8(round.bright?.card ?? 0),
    seating: seating(round),
    baseTimes: 1,
    curRound: table.round,
    startWealth: four((chair) => table.beans(chair)),
    baHongTaoMode: table.mode === PlayMode.BaHongTao,
    playBombType: bombMode(table),
    strRoundKey: round.recorder.key,
  })

/**
 * The rules of the room, which a client gets when it comes to the table. Some fields are for rooms that sell a shuffle
 * or the right to lead. No room here sells these, so the fields are 0.
 */
function sceneHeader(table: CardTable, chair: number): unknown[] {
  const { current, host, mode, round, set } = table
  const { box, doubling, fee, promotion, roomMode } = host.rules
  const { cardCounter, superDouble } = tools
  const usedTools = four((other) => [...(current?.usedTools[other] ?? [])])
  return fields({
    firstOutTime: u16(table.turnSeconds),
    roomTools: EMPTY_LIST,
    toolStateMap: usedTools.map((used) => [
      u16(used.length),
      ...used.map((toolId) => fields({ toolId, isUsed: true })),
    ]),
    userAllOutCards: four((other) => cardList(current?.hand.played[other])),
    toolIsCanUseMap: EMPTY_LIST,
    payRule: 0,
    controlledDealing: false,
    revenue: fee,
    minRound: 1,
    lianDaMode: false,
    curRound: round,
    isDouble: false,
    shuffle: fields({ xipaiCost: 0, canXiPai: false, xipaiTime: 0, xipaiValue: 0, rest: reserved('u32', 'u32') }),
    roomMode,
    doubling: fields({
      playWithDoubleMode: doubling,
      minDoubleMoney: minToDouble(host.rules),
      minBuyMoney: minToBuy(host.rules),
      superDoubleItemId: superDouble.itemId,
      doubleTime: u16(0),
      jipaiqiId: cardCounter.itemId,
      firstOutCardChairId: u16(current?.hand.standing?.chair ?? 0),
      doubleTimesGameTimes: current?.doubling.factors ?? four(() => 1),
    }),
    promotion: fields({
      promoteScore: promotion?.score ?? 0,
      promoteMode: promotion?.mode ?? 0,
      rest: reserved('bool', 'bool'),
    }),
    lead: fields({ isQiangChuMode: false, firstOutToolId: 0, firstOutToolIdNormal: 0, rest: reserved('u32', 'u16') }),
    hpLockPercent: u16(lockedPercent(host.rules)),
    selfStartWealth: current?.startBeans[chair] ?? table.beans(chair),
    beforeShop: reserved('bool', 'bool', 'bool', 'u32', 'bool'),
    shop: fields({
      jipaiqiId: cardCounter.itemId,
      superDoubleItemId: superDouble.itemId,
      jipaiqiMallId: cardCounter.mallId,
      superDoubleMallId: superDouble.mallId,
      rest: reserved('bool', 'bool', 'bool', 'u8', 'u16', 'u32', 'u32', 'u32'),
    }),
    goalScore: u8(box?.goalLevel ?? 0),
    perfectPass: false,
    playMode: u8(mode),
    afterMode: reserved('bool', 'bool', 'u32', 'u32', 'bool', 'u32', 'u32'),
    isRandomMain: false,
    playBombType: bombMode(table),
    afterBombType: reserved('u32'),
    promotionLevel: u8(set.rules.promotion),
    limitCardsTipCnt: u8(box?.shownCards ?? 10),
    beforeAutoPlay: reserved('bool', 'u32', 'u8', 'bool', 'u16', 'u16', 'u16'),
    boxTuoGuanTime: u8(box?.autoPlaySeconds ?? 0),
    afterAutoPlay: reserved('bool', 'u16', 'bool', 'u32', 'bool', 'u32', 'bool', 'text', 'u16', 'u16', 'u16', 'u16'),
    baHongTaoMode: mode === PlayMode.BaHongTao,
  })
}

/** The message that tells clients how many seconds the player on `chair` has for his turn. */
export const turnTime = (seconds: number, chair: number): unknown[] =>
  fields({
    leftOutCardTime: u16(seconds),
    afterTime: reserved('u16', 'u16', 'u16', 'u16', 'u16'),
    isTiggPunishTip: false,
    chairId: u16(chair),
  })

const givers = ({ hand }: Round) => four((chair) => hand.tribute!.givers.includes(chair))
const receivers = ({ hand }: Round) => four((chair) => hand.tribute!.receivers.includes(chair))
const gifts = ({ hand }: Round) => hand.gifts.map(u8)

/**
 * What a client is told about the present phase of the hand (`scene`) when it comes to the table during a hand. The
 * player's cards aren't part of this.
 */
const scenes: { readonly [scene: number]: (round: Round, chair: number) => Record<string, unknown> } = {
  [GameShare.GAME_SCENE_DIS_CARD]: ({ secondsLeft }) => ({ leftTime: u16(secondsLeft) }),
  [GameShare.GAME_SCENE_DOUBLE_TIMES]: ({ secondsLeft, doubling: { choices } }) => ({
    leftTime: u16(secondsLeft),
    maskDoubleTime: choices.map((choice) => choice !== null),
    doubleTimesFlag: choices.map((choice) => u16(choice ?? 0)),
  }),
  [GameShare.GAME_SCENE_JIN_GONG]: (round) => ({
    canJinGong: givers(round),
    jinGongCards: four(() => u8(0)),
    gongCard: gifts(round),
    leftTime: u16(round.secondsLeft),
  }),
  [GameShare.GAME_SCENE_FAN_GONG]: (round) => ({
    canJinGong: givers(round),
    canHuanGong: receivers(round),
    gongCard: gifts(round),
    leftTime: u16(round.secondsLeft),
  }),
  [GameShare.GAME_SCENE_OUT_CARD]: ({ hand, isAuto, secondsLeft }, chair) => ({
    curChairId: u16(hand.turn),
    maxChairId: u16(hand.standing?.chair ?? NOBODY),
    maxCardType: u8(hand.standing?.type ?? 0),
    maxKeyCard: u8(hand.standing?.key ?? 0),
    bTuoGuan: isAuto,
    rank: hand.ranks.map(u8),
    curOutCardList: hand.latest.map(cardList),
    lastOutCardList: hand.previous.map(cardList),
    dwCardNum: hand.cards.map((cards) => u16(cards.length)),
    partnersCards: cardList(hand.ranks[chair] === 0 ? [] : hand.cards[hand.partner(chair)]),
    bOutCard: hand.hasActed,
    leftOutCardTime: u16(secondsLeft),
  }),
}

function frameScene(table: CardTable, chair: number): unknown[] {
  const { current, host, mode, set, turnSeconds } = table
  const common = {
    baseScore: host.rules.baseScore,
    // 0, because the table waits as long as a player takes to get ready.
    readyTime: u16(0),
    jinGongTime: u16(turnSeconds),
    huanGongTime: u16(turnSeconds),
    outCardTime: u16(turnSeconds),
    gameTypeTTZ: mode === PlayMode.TuantuanZhuan,
    playWithJinGong: set.rules.hasTribute,
    afterTribute: reserved('bool'),
    isBoxMode: host.rules.box !== null,
    boxLifeTime: 0,
    totalScore: set.totals.map(i32),
  }
  const levels = { bankerChairId: u16(set.banker), mainCardValue: set.levels.map(u8), nowMainCard: u8(set.rank) }
  if (!current) return fields({ ...common, betweenHands: reserved('bool'), ...levels })
  return fields({
    ...common,
    ...levels,
    cardList: cardList(current.hand.cards[chair]),
    isBrightCard: current.bright !== null,
    seating: seating(current),
    ...scenes[current.scene]!(current, chair),
    afterScene: reserved('bool'),
    baseTimes: 1,
    winBombs: current.bombs,
    loseBombs: current.bombs,
  })
}

/** The state of the table, in the form in which the client of this chair gets it. */
export const viewOf = (table: CardTable, chair: number) => ({
  scene: table.current?.scene ?? GameShare.GAME_SCENE_FREE,
  header: sceneHeader(table, chair),
  frame: frameScene(table, chair),
})

export type TableView = ReturnType<typeof viewOf>

export const PLAYED_OUT = 0
export const DISSOLVED = 1

/**
 * The length in bytes of further scores that clients read from the message. These scores belong to rules that no room
 * here uses, so all these bytes are sent as 0.
 */
const OTHER_SCORES = 132

/** The message that ends a hand. `settlement` is null if the hand was broken off: then nobody has won. */
export function handEnd(table: CardTable, reason: number, settlement: Settlement | null): unknown[] {
  const { current, host, set } = table
  const hand = current?.hand
  return fields({
    reason: u8(reason),
    chairId: u16(hand?.standing?.chair ?? 0),
    scores: four((chair) => i32(settlement?.scores[chair] ?? 0)),
    ranks: four((chair) => u8(hand?.ranks[chair] ?? 0)),
    hands: four((chair) => cardList(hand?.cards[chair])),
    totals: set.totals.map(i32),
    tickets: four(() => u8(0)),
    rankCounts: four(() => 0),
    states: four((chair) => u8(settlement && current ? current.endState(chair, settlement) : 0)),
    afterStates: four(() => reserved('u32')),
    rankTimes: settlement?.rate ?? 0,
    otherScores: new Uint8Array(OTHER_SCORES),
    boxBombs: host.rules.box ? four(() => reserved('u32', 'u8')) : [],
    beforeLevels: reserved('bool'),
    levels: set.levels.map(u8),
    afterLevels: four(() => reserved('u32')),
    boxEnd: set.isOver,
    gameEndTime: i64(host.now()),
  })
}

/** The decorations that each player wears. */
export function equipment({ host }: CardTable): unknown[] {
  const toolInfo = four((chair) => {
    const user = host.seat(chair)?.user
    const slots = [...(user?.slots ?? [])].filter(([, toolId]) => toolId !== 0)
    const entries = slots.map(([slotId, toolId]) => {
      const held = user?.items.get(toolId)
      return fields({ slotId, toolId, expiredTime: held?.expiry ?? 0, toolCounts: held?.count ?? 0 })
    })
    return fields({ count: u16(slots.length), entries })
  })
  return fields({ toolInfo, rest: reserved('u32') })
}

export const vipLevels = ({ host }: CardTable): unknown[] =>
  four((chair) => {
    const user = host.seat(chair)?.user
    return fields({
      level: user?.vip.level ?? 0,
      afterLevel: reserved('u32'),
      isActive: !!user && activeLevel(user, host.now() * 1000) > 0,
      rest: reserved('bool'),
    })
  }).flat()
