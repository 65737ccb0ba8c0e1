import { CardDef } from '../../../net/defs/card-def'
import { GameShare, type View } from '../../client/global-def'
import type { CardVO } from '../../rules/card-def'
import { OutCardType } from '../../rules/out-card-type'

// Rules for what the player can do at his turn.

const { GAME_SCENE_FREE, GAME_SCENE_JIN_GONG, GAME_SCENE_FAN_GONG } = GameShare

/**
 * The sets of buttons that can be shown above the hand, one for each thing that the player can do at his turn. The
 * component of the buttons has a state (a "page") with the same number for each set.
 */
export enum OpPanelState {
  FirstOut = 0,
  FollowOut = 1,
  CanNotOut = 2,
  Other = 3,
  JinGong = 4,
  HuanGong = 5,
}

export interface Situation {
  scene: number
  isGameEnd: boolean
  isMyTurn: boolean
  /** Whether the player leads, so that there is no play to beat. */
  isLead: boolean
  canBeat: boolean
  canJinGong: boolean
  canHuanGong: boolean
  hasGiven: boolean
}

export function pageOf(now: Situation): OpPanelState {
  if (now.scene === GAME_SCENE_JIN_GONG)
    return now.canJinGong && !now.hasGiven ? OpPanelState.JinGong : OpPanelState.Other
  if (now.scene === GAME_SCENE_FAN_GONG)
    return now.canHuanGong && !now.hasGiven ? OpPanelState.HuanGong : OpPanelState.Other
  if (now.scene === GAME_SCENE_FREE || now.isGameEnd || !now.isMyTurn) return OpPanelState.Other
  if (now.isLead) return OpPanelState.FirstOut
  return now.canBeat ? OpPanelState.FollowOut : OpPanelState.CanNotOut
}

/**
 * Seconds until the app passes for a player who can't beat the last play. A player with three cards or fewer against a
 * larger play gets less time, because he sees at once that he must pass.
 */
export const secondsToPass = (cardsHeld: number, toBeat: OutCardType): number =>
  cardsHeld <= 3 && toBeat > OutCardType.Three ? 3 : 5

/**
 * A player's last two turns. `latest` is true if he has played cards at his latest turn. `before` is true if he has
 * played cards at the turn before that.
 */
export interface LastTurns {
  view: View
  before: boolean
  latest: boolean
}

/**
 * Returns the seats whose players have passed in this trick. The server doesn't say which play began the trick. So this
 * looks for the last play before which all other players had passed. `seats` are the players in the trick, beginning
 * with the one whose turn it is.
 */
export function passersOf(seats: readonly LastTurns[]): View[] {
  const { length } = seats
  const turns = [...seats.map(({ before }) => before), ...seats.map(({ latest }) => latest)]
  const lead = turns.findLastIndex(
    (hasPlayed, at) => hasPlayed && at >= length && !turns.slice(at - length + 1, at).includes(true),
  )
  return seats.filter(({ latest }, at) => at > 0 && !latest && length + at > lead).map(({ view }) => view)
}

/** Whether the selection can be the tribute: a single card of the highest rank in the hand. Wild cards don't count. */
export function isTribute(selected: readonly CardVO[], hand: readonly CardVO[]): boolean {
  const [highest] = hand.filter((card) => !card.isWild).sort((a, b) => b.power - a.power)
  return selected.length === 1 && !selected[0]!.isWild && selected[0]!.value === highest?.value
}

/**
 * Whether the selection can be given in return for a tribute: a single card from the ace to the ten, but not of the
 * level.
 */
export const isReturn = ([card, ...more]: readonly CardVO[], level: number | undefined): boolean =>
  !!card && more.length === 0 && card.value !== level && card.value <= CardDef.CARD_VALUE_10

/** The distance from the lower edge of the table to the buttons is the height of the hand plus this many pixels. */
export const HAND_CARDS_OP_HEIGHT = 95
