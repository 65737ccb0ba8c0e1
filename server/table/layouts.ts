import { GameShare, PlayMode } from '../../src/game218/client/global-def'
import { i32, i64, u8, u16 } from '../../src/net/core/byte-archive'
import type { CardTable } from './card-table'
import type { Round } from './round'
import type { Settlement } from './settlement'
import { MIN_TO_BUY, MIN_TO_DOUBLE, tools } from './tools'

const NOBODY = GameShare.INVALID_CHAIR_ID
const BOMB_MODE = GameShare.PLAY_WITH_BOMB_TYPE_NORMAL

/** A value for each chair. */
export const four = <T>(value: (chair: number) => T): T[] => [0, 1, 2, 3].map(value)

export const cardList = (cards: readonly number[] = []): Uint8Array => Uint8Array.of(cards.length, 0, ...cards)

const zeros = (count: number): number[] => new Array(count).fill(0)

/** The open card's holders, if there is one; then which chair sits at each place, and where each chair sits. */
const seating = ({ bright, hand: { order } }: Round) => [
  ...[0, 1].flatMap((copy) => {
    const holder = bright?.holders[copy]
    return [u16(holder?.chair ?? NOBODY), u16(holder?.place ?? 0)]
  }),
  ...order.map(u16),
  ...four((chair) => u16(order.indexOf(chair))),
]

export const handStart = (table: CardTable, round: Round): unknown[] => [
  table.host.rules.baseScore,
  ...table.set.levels.map(u8),
  u16(table.set.banker),
  u8(table.set.rank),
  u8(round.bright?.card ?? 0),
  ...seating(round),
  1,
  table.round,
  ...four((chair) => table.beans(chair)),
  table.mode === PlayMode.BaHongTao,
  u8(BOMB_MODE),
  round.recorder.key,
]

/** How the room plays. What it doesn't have is 0. */
export function sceneHeader(table: CardTable, chair: number): unknown[] {
  const { current, host, mode, round, set } = table
  const { baseScore, box, doubling, fee, roomMode } = host.rules
  const { cardCounter, superDouble } = tools
  const usedTools = four((other) => [...(current?.usedTools[other] ?? [])])
  return [
    u16(table.turnSeconds),
    u16(0),
    ...usedTools.flatMap((used) => [u16(used.length), ...used.flatMap((itemId) => [itemId, true])]),
    ...four((other) => cardList(current?.hand.played[other])),
    ...[u16(0), 0, false],
    ...[fee, 1, false, round, false],
    // Nobody can take the shuffle.
    ...[0, false, 0, 0, 0, 0],
    roomMode,
    ...[doubling, baseScore * MIN_TO_DOUBLE, baseScore * MIN_TO_BUY, superDouble.itemId, u16(0), cardCounter.itemId],
    u16(current?.hand.standing?.chair ?? 0),
    ...(current?.doubling.factors ?? four(() => 1)),
    // No promotion to another room, and nobody can take the lead.
    ...[0, 0, false, false, false, 0, 0, 0, u16(0)],
    ...[u16(0), table.beans(chair), false, false, false, 0],
    ...[false, cardCounter.itemId, superDouble.itemId, cardCounter.mallId, superDouble.mallId],
    ...[false, false, false, u8(0), u16(0), 0, 0, 0],
    ...[u8(box?.goalLevel ?? 0), false, u8(mode)],
    ...[false, false, 0, 0, false, 0, 0],
    ...[false, u8(BOMB_MODE), 0],
    ...[u8(set.rules.promotion), u8(box?.shownCards ?? 10)],
    ...[false, 0, u8(0), false, u16(0), u16(0), u16(0)],
    u8(box?.autoPlaySeconds ?? 0),
    ...[false, u16(0), false, 0, false, 0, false, '', ...zeros(4).map(u16)],
    mode === PlayMode.BaHongTao,
  ]
}

const givers = ({ hand }: Round) => four((chair) => hand.tribute!.givers.includes(chair))
const receivers = ({ hand }: Round) => four((chair) => hand.tribute!.receivers.includes(chair))
const gifts = ({ hand }: Round) => hand.gifts.map(u8)

/** What a client has to know besides the cards, by the scene that it comes into. */
const scenes: { readonly [scene: number]: (round: Round, chair: number) => unknown[] } = {
  [GameShare.GAME_SCENE_DIS_CARD]: ({ secondsLeft }) => [u16(secondsLeft)],
  [GameShare.GAME_SCENE_DOUBLE_TIMES]: ({ secondsLeft, doubling: { choices } }) => [
    u16(secondsLeft),
    ...choices.map((choice) => choice !== null),
    ...choices.map((choice) => u16(choice ?? 0)),
  ],
  [GameShare.GAME_SCENE_JIN_GONG]: (round) => [
    ...givers(round),
    ...four(() => u8(0)),
    ...gifts(round),
    u16(round.secondsLeft),
  ],
  [GameShare.GAME_SCENE_FAN_GONG]: (round) => [
    ...givers(round),
    ...receivers(round),
    ...gifts(round),
    u16(round.secondsLeft),
  ],
  [GameShare.GAME_SCENE_OUT_CARD]: ({ hand, isAuto, secondsLeft }, chair) => [
    u16(hand.turn),
    ...[u16(hand.standing?.chair ?? NOBODY), u8(hand.standing?.type ?? 0), u8(hand.standing?.key ?? 0)],
    ...isAuto,
    ...hand.ranks.map(u8),
    ...hand.latest.map(cardList),
    ...hand.previous.map(cardList),
    ...hand.cards.map((cards) => u16(cards.length)),
    cardList(hand.ranks[chair] === 0 ? [] : hand.cards[hand.partner(chair)]),
    ...hand.hasActed,
    u16(secondsLeft),
  ],
}

export function frameScene(table: CardTable, chair: number): unknown[] {
  const { current, host, mode, set, turnSeconds } = table
  const common = [
    host.rules.baseScore,
    // To get ready, to give tribute, to return it, to play.
    ...[turnSeconds, turnSeconds, turnSeconds, turnSeconds].map(u16),
    ...[mode === PlayMode.TuantuanZhuan, set.rules.hasTribute, false, host.rules.box !== null, 0],
    ...set.totals.map(i32),
  ]
  const levels = [u16(set.banker), ...set.levels.map(u8), u8(set.rank)]
  if (!current) return [...common, false, ...levels]
  return [
    ...common,
    ...levels,
    cardList(current.hand.cards[chair]),
    u8(current.bright ? 1 : 0),
    ...seating(current),
    ...scenes[current.scene]!(current, chair),
    ...[false, 1, 0, 0],
  ]
}

export const PLAYED_OUT = 0
export const DISSOLVED = 1

/** How the hand has ended. Without a settlement nobody has won. */
export function handEnd(table: CardTable, reason: number, settlement: Settlement | null): unknown[] {
  const { current, host, set } = table
  const hand = current?.hand
  return [
    u8(reason),
    u16(hand?.standing?.chair ?? 0),
    ...four((chair) => i32(settlement?.scores[chair] ?? 0)),
    ...four((chair) => u8(hand?.ranks[chair] ?? 0)),
    ...four((chair) => cardList(hand?.cards[chair])),
    ...set.totals.map(i32),
    ...[...zeros(4).map(u8), ...zeros(4)],
    ...four((chair) => u8(settlement && current ? current.endState(chair, settlement) : 0)),
    ...zeros(4),
    settlement?.rate ?? 0,
    ...[...zeros(8), 0, false, ...zeros(8), false, false],
    ...four(() => false),
    ...four(() => [u16(0), 0, 0, 0]).flat(),
    u8(0),
    ...(host.rules.box ? four(() => [0, u8(0)]).flat() : []),
    false,
    ...set.levels.map(u8),
    ...zeros(4),
    set.isOver,
    i64(host.now()),
  ]
}

/** What everybody has dressed up with. */
export function equipment({ host }: CardTable): unknown[] {
  const all = four((chair) => {
    const user = host.seat(chair)?.user
    const slots = [...(user?.slots ?? [])].filter(([, itemId]) => itemId !== 0)
    const entries = slots.map(([slotId, itemId]) => {
      const held = user?.items.get(itemId)
      return [slotId, itemId, held?.expiry ?? 0, held?.count ?? 0]
    })
    return [u16(slots.length), ...entries.flat()]
  })
  return [...all.flat(), 0]
}

export const vipLevels = ({ host }: CardTable): unknown[] =>
  four((chair) => {
    const vip = host.seat(chair)?.user.vip
    return [vip?.level ?? 0, 0, !vip?.frozen, false]
  }).flat()
