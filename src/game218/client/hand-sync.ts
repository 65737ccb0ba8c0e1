import { logger } from '../../framework/core/logger'
import { mvc } from '../../net/core/mvc'
import { setGameWild } from '../rules/card-rules'
import type { SavedGroups } from '../rules/cards-model-types'
import { answerTo, CardViewManager } from './card-view-manager'
import type { GameClient } from './game-client'
import { GameEvents } from './game-events'
import { GameShare, VIEWS, ViewId } from './global-def'

const { INVALID_CHAIR_ID, GAME_SCENE_FREE, GAME_SCENE_JIN_GONG, GAME_SCENE_FAN_GONG } = GameShare

const SUITS = [0x10, 0x20, 0x30, 0x40]

const cards = () => CardViewManager.inst

/** The hand without the cards in `taken`; null if the hand lacks one of these cards. */
function without(hand: readonly number[], taken: readonly number[]): number[] | null {
  const left = [...hand]
  for (const card of taken) {
    const at = left.indexOf(card)
    if (at < 0) return null
    left.splice(at, 1)
  }
  return left
}

/** Sets which cards are wild in this hand, and which rank is the level. Both change the power of the cards. */
function setLevel({ baHongTaoMode, baiDaCard, nowMainCard }: GameClient): void {
  const value = baiDaCard & 15
  setGameWild(...(baHongTaoMode ? SUITS.map((suit) => suit + value) : [baiDaCard]))
  cards().setMainCard(nowMainCard)
}

/** Called when the server has chosen the level of this hand at random. This may happen after the deal. */
export function changeLevel(client: GameClient): void {
  setLevel(client)
  const hand = cards().getCurrentHandIds()
  if (hand.length > 0) renewHand(hand)
}

export function startHand(client: GameClient): void {
  setLevel(client)
  cards().reset()
}

export function dealHand(client: GameClient): void {
  cards().setCards(client.getSelfPlayer()?.chairData.cardList ?? [])
  cards().playDispatchAnimation()
}

/**
 * Removes the card that the player gives as tribute or in return. The card leaves his hand at once. The other player
 * gets it when all players have given their cards.
 */
export function giveCard(client: GameClient, view: ViewId): void {
  const card = client.getSelfPlayer()?.chairData.gongCard
  if (view === ViewId.ME && card) cards().removeCardsInHand([card])
}

/**
 * Adds the card that the player has received in exchange for his own. If that fails, `openPlay` sets the whole hand
 * anew.
 */
export function swapCards({ gongPaiSwapSnapshots, myChairId }: GameClient): void {
  const swap = gongPaiSwapSnapshots.find(({ chair1, chair2 }) => chair1 === myChairId || chair2 === myChairId)
  const card = swap?.chair1 === myChairId ? swap.card2 : swap?.card1
  const synced = !!card && cards().addCardsToHand([card])
  mvc.send(GameEvents.GongPaiHandSynced, { synced })
}

export function openPlay(client: GameClient): void {
  const hand = client.getSelfPlayer()?.chairData.cardList ?? []
  if (hand.join() !== cards().getCurrentHandIds().join()) renewHand(hand)
  if (client.curPos === ViewId.ME) cards().resetTip()
}

/**
 * Sets the hand anew, because the server may have put its cards in another order. Groups that the player has arranged
 * stay together if he still holds all their cards.
 */
function renewHand(hand: readonly number[]): void {
  let rest = hand
  const isHeld = (group: readonly number[]) => {
    const left = without(rest, group)
    rest = left ?? rest
    return left !== null
  }
  const groups = cards()
    .getAllSorts()
    .map((saved) => ({ ...saved, cards: saved.cards.filter(isHeld) }))
  cards().setCards(hand)
  if (rest !== hand) cards().setSortedCards(groups, rest, false)
  // Also sends the event `HandCardSelected`, which updates the arrange button.
  cards().clearSelection()
}

/** Updates the hand and the table after a player has played or passed. */
export function followPlay(client: GameClient): void {
  const { lastChairId, lastPos, curPos, myChairId, friendChairId } = client
  const seat = client.getSelfPlayer(lastChairId)?.chairData
  const mine = client.getSelfPlayer()?.chairData
  if (!seat || !mine) return
  const played = seat.curOutCardList
  cards().setOutCards(lastPos, played, true, answerTo(client.maxCardType))
  const shownChair = mine.rank === 0 ? myChairId : friendChairId
  if (lastChairId === shownChair && played.length > 0) cards().removeCardsInHand(played)
  if (lastChairId === myChairId) client.sendSortCard(cards().getAllSorts())

  const isClosed = client.maxChairId === INVALID_CHAIR_ID
  for (const view of isClosed ? VIEWS : [curPos]) cards().setOutCards(view, [], true)
  if (isClosed) cards().setMaxOuts([], curPos)
  if (curPos !== ViewId.ME) return
  cards().resetTip()
  cards().rereadSelection()
}

/** If the player has finished, shows him his partner's hand instead of his own. */
export function showPartnersHand(client: GameClient): void {
  if (!client.getSelfPlayer()?.chairData.rank) return
  cards().setCards(client.getSelfPlayer(client.friendChairId)?.chairData.cardList ?? [])
  cards().setInteractive(false)
}

/**
 * Shows the hand and the plays on the table, as they are stored in `client`. `groups` are the groups that the player
 * had arranged.
 */
export function restore(client: GameClient, groups: readonly SavedGroups[]): void {
  const seat = client.getSelfPlayer()?.chairData
  const scene = client.getGameScene()
  setLevel(client)
  if (scene === GAME_SCENE_FREE || !seat) {
    cards().setCards([])
    for (const view of VIEWS) cards().setOutCards(view, [])
    return
  }
  cards().reset(false)
  restorePlays(client)
  if (seat.rank > 0) showPartnersHand(client)
  else {
    cards().setCards(seat.cardList)
    if (scene === GAME_SCENE_JIN_GONG || scene === GAME_SCENE_FAN_GONG) giveCard(client, ViewId.ME)
    restoreGroups(groups)
  }
  if (client.curPos === ViewId.ME) cards().resetTip()
}

function restorePlays(client: GameClient): void {
  const { curPos, maxPos, maxChairId, maxCardType } = client
  const answered = answerTo(maxCardType)
  for (const view of VIEWS.filter((view) => view !== curPos)) {
    const seat = client.getPlayerWithPos(view)?.chairData
    // The cards of a player who has finished are hidden, unless his last play is still to be beaten.
    const isShown = seat?.rank === 0 || view === maxPos
    if (seat) cards().setOutCards(view, isShown ? seat.curOutCardList : [], false, answered)
  }
  // Must come last, because each call of `setOutCards` above also changes the play to beat.
  cards().setMaxOuts(client.getSelfPlayer(maxChairId)?.chairData.curOutCardList ?? [], maxPos, answered)
}

function restoreGroups(groups: readonly SavedGroups[]): void {
  if (groups.length === 0) return
  const rest = without(
    cards().getCurrentHandIds(),
    groups.flatMap((group) => group.cards.flat()),
  )
  logger.info('理牌恢复校验', rest ? '通过，恢复理牌' : '失败，放弃恢复')
  if (rest) cards().setSortedCards(groups, rest, false)
}
