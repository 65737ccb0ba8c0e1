/*
 * Plays hands against a table that takes the server's messages and compares what the player sees
 * with what the server has told. Each test binds the data manager to the table's client, then
 * either sends messages or writes a saved state into the client and dispatches the event that
 * restores it. The result is read from the shared `CardViewManager` and from the views bound to
 * it, which may be attached before or after the cards arrive.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SingletonManager } from '../../framework/core/singleton'
import { u8, u16 } from '../../net/core/byte-archive'
import { mvc } from '../../net/core/mvc'
import { seeded } from '../../platform/base/random'
import { cardRules, gameHelperInit } from '../rules/card-rules'
import { bytesOf, shuffledDeck } from '../rules/cards-model-fixture'
import { OutCardType } from '../rules/out-card-type'
import { bindViews } from '../rules/test-views'
import { CardViewManager } from './card-view-manager'
import { GameDataManager } from './game-data-manager'
import { GameEvents } from './game-events'
import { GameShare, opcodes as op } from './global-def'
import { bytes, cardList, handStart, NONE, TestTable } from './test-table'

/** The player sits on chair 1, his partner on chair 3. */
const ME = 1
const PARTNER = 3

beforeEach(() => {
  gameHelperInit()
  vi.spyOn(console, 'debug').mockImplementation(() => {})
  vi.spyOn(console, 'info').mockImplementation(() => {})
})
// The managers outlive a test as singletons, so their cards and marks would otherwise carry over
// into the next one.
afterEach(() => SingletonManager.instance.releaseAll())

function sitDown() {
  const table = new TestTable()
  GameDataManager.instance.bindClient(table.client)
  return table
}

const held = () => CardViewManager.inst.getCurrentHandIds()
/**
 * The message names the chair whose turn comes next before the chair that has played: `play(2, ME,
 * cards)` means that chair 1 has played and chair 2 follows.
 */
const play = (next: number, chair: number, cards: number[], type = OutCardType.Single) =>
  [op.SUB_S_OUT_CARD, u16(next), u16(chair), u8(type), u8(0), ...cardList(...cards), false, 100, 1] as const

test.each([1, 2, 3, 4, 5])('the hand is what the server has told after every message (seed %i)', (seed) => {
  const chance = seeded(seed)
  const table = sitDown()
  const { hand: view } = bindViews(CardViewManager.inst)
  const deck = shuffledDeck(cardRules, chance).map((card) => Number(card.id))
  let hand = deck.slice(0, 27)
  const synced: unknown[] = []
  mvc.on(GameEvents.GongPaiHandSynced, (payload: unknown) => synced.push(payload), synced)
  // Callers must bring `hand` up to date first, because the check runs right after the message.
  // The manager has to match in order. The view may stack the cards differently, so there both
  // sides are sorted in the same way and only the contents count.
  const tell = (sub: number, ...body: unknown[]) => {
    table.game(sub, ...body)
    expect(held()).toEqual(hand)
    expect(
      view.stacks
        .flat()
        .map((card) => Number(card.cardVO.id))
        .sort(),
    ).toEqual(hand.toSorted())
  }
  // Takes out one copy per card, since the two packs contain every card twice. Each card must be
  // in `hand`: for a missing one `indexOf` gives -1, and the last card would go instead.
  const lose = (cards: number[]) => {
    for (const card of cards) hand = hand.toSpliced(hand.indexOf(card), 1)
  }

  hand = []
  tell(op.SUB_S_GAME_START, ...handStart({ eightWilds: seed % 2 === 0 }))
  hand = deck.slice(0, 27)
  tell(op.SUB_S_DIS_CARD, ...cardList(...hand))

  // The player pays tribute to chair 0 and gets a card back.
  tell(op.SUB_S_START_JINGONG, false, true, false, false, bytes(0, 0, 0, 0))
  // The first 27 cards of the deck are the player's own, so index 30 is a card from outside his
  // hand.
  const [given, returned] = [hand[3]!, deck[30]!]
  lose([given])
  tell(op.SUB_S_JINGONG, u16(ME), u8(given))
  tell(op.SUB_S_START_HUANGONG, true, false, false, false)
  tell(op.SUB_S_HUANGONG, u16(0), u8(returned))
  // The returned card arrives only with the end of the tribute. The message before is therefore
  // still checked with 26 cards, this one with 27.
  hand = [...hand, returned]
  tell(op.SUB_S_JINGONG_END, u16(1), u16(ME), u16(0))
  expect(synced).toEqual([{ synced: true }])
  // The server now lists the same cards in descending order. `openPlay` also compares the order,
  // so the hand must be set anew.
  hand = hand.toSorted((a, b) => b - a)
  tell(op.SUB_S_GAME_PLAY, u16(ME), u8(1), bytes(0, 0, 0, 0), ...cardList(...hand))

  while (hand.length > 0) {
    // The cards are picked at random and need not form a valid play, because only their removal is
    // tested. An empty pick becomes a pass.
    const cards = hand.filter(() => chance() < 0.2).slice(0, 5)
    if (cards.length > 0) {
      lose(cards)
      tell(...play(2, ME, cards))
    } else tell(op.SUB_S_PASS, u16(2), u16(ME), u16(0))
    tell(...play(3, 2, [deck[60]!]))
    tell(op.SUB_S_PASS, u16(ME), u16(PARTNER), u16(NONE))
  }

  // He has finished and sees his partner's cards.
  tell(op.SUB_S_USER_STATUS, bytes(0, 1, 0, 0))
  // With rank 1 for chair 1, the partner's cards replace the empty hand, and from then on his
  // plays are taken out of it. `hand[1]` is `deck[28]`, the card he plays below.
  hand = deck.slice(27, 32)
  tell(op.SUB_S_FRIEND_CARDS, u16(PARTNER), ...cardList(...hand))
  lose([hand[1]!])
  tell(...play(0, PARTNER, [deck[28]!]))
  expect(view.isInteractive).toBe(false)
  mvc.offAll(synced)
})

test('a level drawn after the deal counts for all cards, and play begins with the hand as the room lists it then', () => {
  const table = sitDown()
  bindViews(CardViewManager.inst)
  const cards = CardViewManager.inst
  const hand = bytesOf('♠K ♠8 ♠7 ♦6 ♠5 ♠4 ♣3 ♣3')
  table.game(op.SUB_S_GAME_START, ...handStart())
  table.game(op.SUB_S_DIS_CARD, ...cardList(...hand))
  cards.setSortedCards(straight, bytesOf('♠K ♣3 ♣3'))
  table.game(op.SUB_S_RANDOM_MAIN, u8(3), u8(3))
  // At level 3 both threes rise to 15, above the king's 13, although they were dealt before the
  // level was known.
  expect(cards.getCurrentHandVOs().map((card) => card.power)).toEqual([13, 8, 7, 6, 5, 4, 15, 15])
  table.game(op.SUB_S_GAME_PLAY, u16(ME), u8(0), bytes(0, 0, 0, 0), ...cardList(...hand.toReversed()))
  expect([held(), cards.getAllSorts()]).toEqual([hand.toReversed(), straight])
})

const { GAME_SCENE_OUT_CARD, GAME_SCENE_JIN_GONG } = GameShare
const straight = [{ cardType: OutCardType.Link, cards: [bytesOf('♠8 ♠7 ♦6 ♠5 ♠4')] }]

/** A player who comes back to a hand at level 2, in which it is his turn. */
function comeBack(cards: string, groups = straight, scene: number = GAME_SCENE_OUT_CARD) {
  // Restoring is left to the caller, so that a test can first change the table or bind its views.
  const table = sitDown()
  const { client } = table
  client.setGameScene(scene)
  // 0x32 is suit 0x30 plus value 2, which makes this one card wild at level 2.
  client.set({ baiDaCard: 0x32, nowMainCard: 2, curChairId: ME, _pendingSortedCardTypes: groups })
  table.chair(ME).cardList = bytesOf(cards)
  return { table, client, restore: () => client.dispatchEvent('GameInitFrameComplete') }
}

// Groups are restored all together or not at all. In the first case the straight uses one of the
// two fives, so the king and the other five stand alone. In the second the five is missing, and
// the other four cards of the straight are not stacked either.
test.each([
  ['♠K ♠8 ♠7 ♦6 ♠5 ♠5 ♠4', straight, '♠K ♠5 ♠8♠7♦6♠5♠4'],
  ['♠K ♠8 ♠7 ♦6 ♠4', straight, '♠K ♠8 ♠7 ♦6 ♠4'],
  // The hand holds one of the two cards that the saved groups name.
  ['♠K ♠8 ♠7 ♦6 ♠5 ♠4', [...straight, ...straight], '♠K ♠8 ♠7 ♦6 ♠5 ♠4'],
])('who comes back to %s finds it arranged as he left it, if he still holds the groups', (cards, groups, shown) => {
  const { hand } = bindViews(CardViewManager.inst)
  comeBack(cards, groups).restore()
  expect(hand.text).toBe(shown)
})

test('who comes back while the tribute is paid has given his card', () => {
  const { table, restore } = comeBack('●R ♠K ♠8', [], GAME_SCENE_JIN_GONG)
  // The stored card list still contains the tribute, so restoring has to take this card out again.
  table.chair(ME).gongCard = 0x5f
  restore()
  expect(held()).toEqual(bytesOf('♠K ♠8'))
})

test('a table that is shown late finds the hand, the plays and what is to be beaten', () => {
  const { table, client, restore } = comeBack('♠K ♠Q ♠8 ♠7 ♦6 ♠5 ♠4')
  // The player on the right has finished with the queen that is still to be beaten.
  client.set({ maxChairId: 2, maxCardType: OutCardType.Single })
  Object.assign(table.chair(2), { curOutCardList: bytesOf('♥Q'), rank: 1 })
  table.chair(0).curOutCardList = bytesOf('♥9')
  restore()
  const { hand, played } = bindViews(CardViewManager.inst)
  expect([hand.text, played()]).toEqual(['♠K ♠Q ♠8♠7♦6♠5♠4', ['', '♥Q', '', '♥9']])
  // 77 is 0x4d, the king of spades, the only single that beats the queen. If the nine on the left
  // counted as the play to beat, the player's own queen would do as well.
  expect(CardViewManager.inst.getTips().map((tip) => tip.map((card) => card.cardVO.id))).toEqual([['77']])

  client.setGameScene(GameShare.GAME_SCENE_FREE)
  restore()
  expect([hand.text, played()]).toEqual(['', ['', '', '', '']])
})

test('at the end of a hand the others show what they had left, and hidden players speak again', () => {
  const { client } = sitDown()
  const { played } = bindViews(CardViewManager.inst)
  const data = GameDataManager.instance
  data.addSilencePlayer(4)
  data.addTenConsecutiveInteractiveItem(4)
  const playerData = ['♠2', '♠3', '♠4', '♠5'].map((cards, chairId) => ({ chairId, cardList: bytesOf(cards) }))
  client.dispatchEvent('GameEnd', { playerData } as never)
  // Views count from the player's own chair 1, so chairs 2, 3 and 0 fill places 1 to 3. His own
  // remaining card is not laid out.
  expect(played()).toEqual(['', '♠4', '♠5', '♠2'])
  expect([data.isPlayerSilenced(4), data.isTenConsecutiveInteractiveItem(4)]).toEqual([false, false])
})
