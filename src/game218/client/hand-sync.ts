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

/** What is left of the cards when others are taken out; null when those aren't all there. */
function without(hand: readonly number[], taken: readonly number[]): number[] | null {
  const left = [...hand]
  for (const card of taken) {
    const at = left.indexOf(card)
    if (at < 0) return null
    left.splice(at, 1)
  }
  return left
}

/** Which cards are wild, and with them what every card is worth. */
function setLevel({ baHongTaoMode, baiDaCard, nowMainCard }: GameClient): void {
  const value = baiDaCard & 15
  setGameWild(...(baHongTaoMode ? SUITS.map((suit) => suit + value) : [baiDaCard]))
  cards().setMainCard(nowMainCard)
}

/** It may be drawn after the deal. */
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

// The tribute

/** A card that was put up has left the hand, though it changes hands only when all have given. */
export function giveCard(client: GameClient, view: ViewId): void {
  const card = client.getSelfPlayer()?.chairData.gongCard
  if (view === ViewId.ME && card) cards().removeCardsInHand([card])
}

/** The player gets the other's card. If that fails, the hand that opens the play puts it right. */
export function swapCards({ gongPaiSwapSnapshots, myChairId }: GameClient): void {
  const swap = gongPaiSwapSnapshots.find(({ chair1, chair2 }) => chair1 === myChairId || chair2 === myChairId)
  const card = swap?.chair1 === myChairId ? swap.card2 : swap?.card1
  const synced = !!card && cards().addCardsToHand([card])
  mvc.send(GameEvents.GongPaiHandSynced, { synced })
}

// The play

export function openPlay(client: GameClient): void {
  const hand = client.getSelfPlayer()?.chairData.cardList ?? []
  if (hand.join() !== cards().getCurrentHandIds().join()) renewHand(hand)
  if (client.curPos === ViewId.ME) cards().resetTip()
}

/** The server may count the cards in a new order. The groups that the player still holds stay. */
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
  // The arrange button follows the groups when it hears of a selection.
  cards().clearSelection()
}

/** Somebody has played or passed. */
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

/** Who has finished watches his partner play. */
export function showPartnersHand(client: GameClient): void {
  if (!client.getSelfPlayer()?.chairData.rank) return
  cards().setCards(client.getSelfPlayer(client.friendChairId)?.chairData.cardList ?? [])
  cards().setInteractive(false)
}

// Coming back to the table

/** Brings the hand and the table's plays to where the client stands, with the groups that the player had arranged. */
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
    // Who has finished shows nothing more, unless his last play is still to be beaten.
    const isShown = seat?.rank === 0 || view === maxPos
    if (seat) cards().setOutCards(view, isShown ? seat.curOutCardList : [], false, answered)
  }
  // The last seat with cards need not be the one to beat.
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
