/*
 * Stages hands with known cards and checks what the player sees and what the server holds.
 * `StagedHand` acts for the other seats through `play`, `pass` and `give`, while the player's own
 * side goes through touches, buttons and the card manager. Time moves only when a test runs the
 * world's clock, so the amounts passed to `run` decide whether a check falls before, during or
 * after an animation or a countdown. Views count from the player: 0 is himself, 2 his partner, 1
 * and 3 the opponents.
 */
import { expect, test, vi } from 'vitest'
import { bytesOf } from '../src/game218/rules/cards-model-fixture'
import { PLAYED_FACE } from '../src/game218/table/cards/played-layout'
import type { Node } from '../src/platform/engine/node'
import { pageOf, StagedHand, type Staging } from './support/staged-hand'
import { inHall } from './support/steps'
import type { World } from './support/world'

/**
 * The cards stand in the order in which `staged.hand` reads them, because a test compares it with
 * MINE directly. Against a pair of kings this hand has two answers, the aces and the four fives.
 */
const MINE = '●R ♠A ♥A ♠K ♣9 ♦9 ♠5 ♥5 ♣5 ♦5 ♣4 ♥3'
const OTHER = '●B ♥K ♣K ♠Q ♠8 ♣8 ♦8 ♥8 ♠8 ♦7 ♣6 ♦3'
const BUTTONS = ['btn_no_out', 'btn_tip_card', 'btn_out_card', 'btn_can_not_out', 'btn_jingong', 'btn_huangong']

/** The buttons that are shown; those that are off in brackets. */
const buttons = ({ screen }: World) =>
  BUTTONS.flatMap((name) => {
    // The empty list drops a button that isn't on the screen, so a result of '' means that none of
    // them is shown.
    const button = screen.find(name)
    return !button ? [] : button.touchable ? name : `(${name})`
  }).join(' ')

const seconds = ({ screen }: World) => screen.text('comp_clock_node.txt')
const seatsWith = ({ screen }: World, mark: string) => [0, 1, 2, 3].filter((view) => screen.find(`${mark}${view}`))
const played = ({ screen }: World, view: number) =>
  screen.find(`comp_cards_${view}.tray`)!.children.filter((card) => card.visible)
const middleOf = (node: Node) => node.localToGlobal(node.width / 2, node.height / 2)

test('fingers select cards by tap, double tap and slide', async () => {
  const world = await inHall()
  const staged = await StagedHand.begin(world, { hands: [MINE, OTHER, OTHER, OTHER] })
  const { touchBegin, touchMove, touchEnd, touchCancel } = await import('../src/platform/ui/input')
  // Computed anew at each call, because cards move when the window changes its size.
  const at = (name: string) => middleOf(staged.card(name))

  // The second tap on ♠A takes it back. The king that is left can be played alone, so the button
  // for playing is on.
  await staged.tap('♠A ♠K ♠A')
  expect([staged.selected, buttons(world)]).toEqual(['♠K', 'btn_tip_card btn_out_card'])

  // Two presses without time between them are a double tap, which selects the whole column of
  // fives. The king stays selected too, and five cards of this kind are no valid play, which turns
  // the button off.
  world.app.driver.press(staged.card('♥5'))
  world.app.driver.press(staged.card('♥5'))
  expect([staged.selected, buttons(world)]).toEqual(['♠K ♠5 ♥5 ♣5 ♦5', 'btn_tip_card (btn_out_card)'])
  await staged.tap('♠K')
  expect(['♠5', '♥5'].map((name) => pageOf(staged.card(name).parent, 'cAnim'))).toEqual([3, 2])

  // A tap on the table beside the cards deselects them all.
  const felt = { x: at('●R').x - 120, y: at('●R').y }
  touchBegin(1, felt.x, felt.y)
  touchEnd(1, felt.x, felt.y)
  expect(staged.selected).toBe('')

  // A slide from there selects the cards that it covers and deselects those that it leaves again. Where it ends it is
  // no tap.
  touchBegin(1, felt.x, felt.y)
  // At this height the finger meets one card of each column, ♥A but not ♠A. The end of the touch
  // counts as its last move: back at ♥A, the king and the nine are deselected again.
  touchMove(1, at('♦9').x, felt.y)
  expect(staged.selected).toBe('●R ♥A ♠K ♦9')
  touchEnd(1, at('♥A').x, felt.y)
  expect(staged.selected).toBe('●R ♥A')

  // A second finger takes over from the first. When it leaves the window, the cards of its slide stay selected.
  touchBegin(1, at('♥3').x, felt.y)
  // From here on the first finger has no effect: neither ♥3, where it began, nor ♣4, where it
  // ends, is selected. The slide of the second adds ♠K and ♦9 to what was selected before.
  touchBegin(2, at('♠K').x, felt.y)
  touchEnd(1, at('♣4').x, felt.y)
  touchMove(2, at('♦9').x, felt.y)
  touchCancel(2)
  expect(staged.selected).toBe('●R ♥A ♠K ♦9')

  // On a phone, two thumbs at the same time each select a card, even if they slip on it.
  world.app.stage.setWindow(844, 390)
  world.app.CardViewManager.inst.clearSelection()
  const [left, right] = [at('♥A'), at('♥3')]
  touchBegin(1, left.x, left.y)
  touchBegin(2, right.x, right.y)
  touchMove(1, left.x + 12, left.y)
  touchEnd(1, left.x + 12, left.y)
  touchEnd(2, right.x, right.y + 9)
  expect(staged.selected).toBe('♥A ♥3')

  // A slow page hears of two taps at the same moment. By their own times they aren't a double tap.
  const [first, second] = [world.clock.now() + 1000, world.clock.now() + 1350]
  // Both taps are delivered at once but carry times 350 ms apart. As single taps they select ♠5
  // and deselect it again; a double tap would have added the column of fives.
  for (const moment of [first, second]) {
    touchBegin(1, at('♠5').x, at('♠5').y, moment)
    touchEnd(1, at('♠5').x, at('♠5').y, moment + 50)
  }
  expect(staged.selected).toBe('♥A ♥3')
  world.app.stage.setWindow(1364, 768)

  // After sorting no card is selected, and the button for playing is off.
  world.app.CardViewManager.inst.clearSelection()
  await staged.tap('♥3')
  const node = staged.card('♠5').parent
  world.app.CardViewManager.inst.quicksort(() => {})
  await world.run(300)
  expect([staged.selected, buttons(world)]).toEqual(['', 'btn_tip_card (btn_out_card)'])
  expect(staged.card('♠5').parent).toBe(node)
  expect(world.screen.find('BombEffect')).not.toBeNull()
  await world.run(1000)
  expect(world.screen.find('BombEffect')).toBeNull()
})

test('a hand is played with hints, a bomb, the clock and auto-play, and goes on after a lost line', async () => {
  const world = await inHall()
  const staged = await StagedHand.begin(world, { hands: [MINE, OTHER, OTHER, OTHER], leader: 2 })

  staged.play(2, '♥K ♣K')
  staged.pass(3)
  await world.run(200)
  expect([buttons(world), seconds(world)]).toEqual(['btn_no_out btn_tip_card (btn_out_card)', '15'])
  // A pair of nines doesn't beat the kings, so the button stays off although the two cards form a
  // valid pair.
  await staged.tap('♣9 ♦9')
  expect(buttons(world)).toContain('(btn_out_card)')
  const hints: string[] = []
  // Each press moves on to the next answer and replaces the selection. After the aces and the
  // bomb, the third press starts over with the aces.
  for (let press = 0; press < 3; press++) {
    await world.screen.press('btn_tip_card')
    hints.push(staged.selected)
  }
  expect(hints).toEqual(['♠A ♥A', '♠5 ♥5 ♣5 ♦5', '♠A ♥A'])

  // The line is lost in the middle of the turn.
  world.network.cut()
  // The loss has to be noticed first. Without this wait the one for `isInitComplete` below could
  // be met by the state from before the cut.
  await world.clock.until(() => !world.table.client?.isInitComplete)
  await world.player.reach('table')
  await world.clock.until(() => !!world.table.client?.isInitComplete)
  await world.run(100)
  expect([staged.hand, played(world, 2).length, seatsWith(world, 'img_pass_')]).toEqual([MINE, 2, [3]])
  expect(buttons(world)).toBe('btn_no_out btn_tip_card (btn_out_card)')

  await staged.tap('♠5 ♥5 ♣5 ♦5')
  staged.announceBomb()
  await world.screen.press('btn_out_card')
  await world.run(200)
  expect([staged.hand, buttons(world)]).toEqual(['●R ♠A ♥A ♠K ♣9 ♦9 ♣4 ♥3', ''])
  expect(pageOf(played(world, 0).at(-1)!.getChild('label_cardtag'), 'cCardTag')).toBe(13)
  expect(seatsWith(world, 'card_typ_anmi_pos_')).toEqual([0])

  // A play that comes during the effect of another is shown at once, and its own effect ends too.
  staged.play(1, '♠8 ♣8 ♦8 ♥8 ♠8')
  await world.run(150)
  expect([played(world, 1).length, seatsWith(world, 'card_typ_anmi_pos_')]).toEqual([5, [1]])
  await world.run(1300)
  expect(seatsWith(world, 'card_typ_anmi_pos_')).toEqual([])

  // The app passes for a player who can't beat the play, a second after his clock shows 0.
  staged.pass(2, 3)
  // Nothing that is left in the hand beats five eights, so passing is the only button and the
  // clock starts at 5 instead of 15.
  await world.run(200)
  expect([buttons(world), seconds(world), !!world.screen.find('comp_nobig')]).toEqual(['btn_can_not_out', '5', true])
  // This is 5.6 seconds into the turn: the clock shows 0, but the app hasn't passed yet. After 6.4
  // seconds it has, and as all others had passed before, the table is cleared for a new trick.
  await world.run(5400)
  expect([buttons(world), seconds(world)]).toEqual(['btn_can_not_out', '0'])
  await world.run(800)
  expect([buttons(world), seatsWith(world, 'img_pass_'), played(world, 1)]).toEqual(['', [], []])

  staged.takeOverFor(0)
  await world.run(200)
  await world.screen.press('btn_cancel')
  await world.settle()
  expect(world.screen.find('comp_tuoguan')).toBeNull()
  expect(world.server.complaints).toEqual([])
})

test('the tribute is chosen and swapped, the partner takes over the lead, and the scores float up', async () => {
  const world = await inHall()
  const staged = await StagedHand.begin(world, {
    hands: ['♥2 ♠A ♦A ♣3', OTHER, '♠K', OTHER],
    tribute: { givers: [0], receivers: [1] },
  })
  const swaps: unknown[] = []
  world.app.mvc.on('JHGongPlaySwapAnimationEnd', (seats) => swaps.push(seats))
  // Lists the suits whose button is lit in the choice of the tribute. Suit 1 is ♦ and suit 4 is ♠,
  // as the cards below show.
  const lit = () => [1, 2, 3, 4, 5].filter((suit) => world.screen.find(`compCard_${suit}.img_selected`))

  expect([staged.selected, lit(), buttons(world)]).toEqual(['♦A', [1], 'btn_jingong'])
  // Only an ace will do as the tribute here, and ♦A was selected beforehand. With ♣3 no suit is
  // lit and the button goes off.
  await staged.tap('♣3')
  expect([staged.selected, lit(), buttons(world)]).toEqual(['♣3', [], '(btn_jingong)'])
  await world.screen.press('compCard_4')
  await world.screen.press('btn_jingong')
  await world.settle()
  expect([staged.hand, lit(), buttons(world), seconds(world)]).toEqual(['♥2 ♦A ♣3', [], '', ''])
  expect(pageOf(world.screen.find('comp_gongpai_tip'), 'cState')).toBe(3)

  staged.give(1, '♦3')
  // After 1.5 seconds both cards still lie on the table and ♦3 is fading in. The event for the end
  // of the swap must come once, and only after the cards have gone from the table.
  await world.run(1500)
  expect([seatsWith(world, 'comp_gongpai.card_'), swaps]).toEqual([[0, 1], []])
  expect(staged.card('♦3').parent!.alpha, 'it is still on its way').toBeLessThan(1)
  await world.run(600)
  expect(staged.card('♦3').parent!.alpha).toBe(1)
  expect([seatsWith(world, 'comp_gongpai.card_'), swaps]).toEqual([[], [{ viewId1: 0, viewId2: 1 }]])

  // Gets rid of the whole hand in two plays, with the others passing in turn after each. Then
  // `staged.hand` reads ♠K, the partner's card, because a player who has finished sees his
  // partner's hand but can't touch it.
  for (const cards of ['♦A', '♥2 ♣3 ♦3']) {
    await staged.tap(cards)
    await world.screen.press('btn_out_card')
    await world.settle()
    staged.pass(1, 2, 3)
    await world.run(300)
  }
  expect([staged.hand, seatsWith(world, 'reception_pos'), seconds(world)]).toEqual(['♠K', [2], ''])
  expect(() => world.app.driver.press(staged.card('♠K'))).toThrow("can't be touched")
  // The clock stays hidden while the mark of the takeover is shown. When it appears it reads 13,
  // less than the 15 of a fresh turn.
  await world.run(2000)
  expect([seatsWith(world, 'reception_pos'), seconds(world)]).toEqual([[], '13'])

  staged.play(2, '♠K')
  await world.run(600)
  expect(world.screen.text('floating_score_0.win.txt')).toMatch(/^\+\d+$/)
  expect(world.screen.text('floating_score_1.lose.txt')).toMatch(/^-\d+$/)
  await world.run(2000)
  expect([seatsWith(world, 'floating_score_'), seconds(world)]).toEqual([[], ''])
})

test.each([
  ['gives', { givers: [0], receivers: [1] }, '♠A', '♦3'],
  ['gets', { givers: [1], receivers: [0] }, '●B', '♣9'],
])('a player who %s the tribute keeps the groups that he has arranged', async (_, tribute, given, returned) => {
  const world = await inHall()
  const staged = await StagedHand.begin(world, { hands: ['♠A ♣9 ♠7 ♦6 ♠5 ♣4 ♥3', OTHER, OTHER, OTHER], tribute })
  const cards = world.app.CardViewManager.inst
  cards.clearSelection()
  // Sorting makes one group. The run from 7 down to 3 is the only one of five cards here, and the
  // cards that the player gives away, ♠A or ♣9, lie outside it, so the swap has no reason to break
  // it up.
  await world.screen.press('btn_onekey_sort')
  await world.run(300)
  const groups = cards.getAllSorts()
  staged.give(tribute.givers[0]!, given)
  staged.give(tribute.receivers[0]!, returned)
  await world.run(2000)
  expect([groups.length, cards.getAllSorts(), world.screen.text('btn_sort')]).toEqual([1, groups, '恢复'])
  // The client must hold the same cards as the server after the swap, and in the same order.
  expect(cards.getCurrentHandIds()).toEqual(
    world.tableOf(world.user.id)!.current!.hand.cards[world.table.client!.myChairId],
  )
})

test.each([
  ['sorts at once', '♥3'],
  ['holds its twin', '♥3 ♦3'],
])('the card that comes back for a tribute lies in its column when the player %s', async (how, lowest) => {
  const world = await inHall()
  const staged = await StagedHand.begin(world, {
    hands: [`♠A ♣9 ♠7 ♦6 ♠5 ♣4 ${lowest}`, OTHER, OTHER, OTHER],
    tribute: { givers: [0], receivers: [1] },
  })
  staged.give(0, '♠A')
  staged.give(1, '♦3')
  await world.settle()
  // Sorts while the returned card is still on its way, so it has to land in a layout that has
  // changed since it set off.
  if (how === 'sorts at once') await world.screen.press('btn_onekey_sort')
  await world.run(2500)
  expect(world.table.places).toEqual(world.table.placesAnew())
})

test("a play never covers the stacks of the player's hand, whatever their place and the window's height", async () => {
  const world = await inHall()
  const eights = '♠8 ♠8 ♥8 ♥8 ♣8 ♣8 ♦8'
  const mine = `♠A ♠K ♣Q ♠T ♠T ♥T ♥T ♣T ♣T ♦T ♦T ${eights} ♠5 ♥4 ♦3`
  const staged = await StagedHand.begin(world, { hands: [mine, OTHER, OTHER, OTHER] })
  // The lower edge of the first card that the player has played, in window coordinates. It must
  // not reach below the top of the stacks.
  const foot = () => Math.round(played(world, 0)[0]!.localToGlobal(0, PLAYED_FACE.y + PLAYED_FACE.height).y)
  staged.play(0, '♠5')
  await world.run(800)
  const usual = foot()
  await world.run(1200)

  // A higher window has room for the play above the highest stack, that of the eight tens.
  world.app.stage.setWindow(1364, 1023)
  await world.run(2000)
  expect(foot()).toBe(Math.round(staged.card('♠T').localToGlobal(0, 0).y))

  world.app.stage.setWindow(1364, 768)
  // Moves the eights into a stack of their own, which changes the place of the high stacks. At the
  // usual window height the play must lie where it lay before.
  world.app.CardViewManager.inst.setSelectionByCard(bytesOf(eights))
  world.app.CardViewManager.inst.onClearUpButtonClick()
  await world.run(2000)
  expect(foot()).toBe(usual)
})

test('wild cards that were selected before a play came are read as an answer to it', async () => {
  const world = await inHall()
  const hands: Staging['hands'] = ['♥2 ♥2 ♠9 ♦9 ♠8 ♦8 ♠3', OTHER, OTHER, '♠K ♠5 ♦5 ♠4 ♦4 ♠3 ♦3']
  const staged = await StagedHand.begin(world, { hands, leader: 3 })
  // ♥2 is wild, so these six cards can be read as 999 888 or as three pairs in a row. The
  // selection is made before there is anything to beat, yet only the reading as pairs answers 55
  // 44 33.
  world.app.CardViewManager.inst.setSelectionByCard(bytesOf('♥2 ♥2 ♠9 ♦9 ♠8 ♦8'), true)
  staged.play(3, '♠5 ♦5 ♠4 ♦4 ♠3 ♦3')
  await world.run(200)
  await world.screen.press('btn_out_card')
  await world.settle()
  expect(staged.hand).toBe('♠3')
})

test('a turn is answered only once, however late the room replies, unless it has refused the answer', async () => {
  const world = await inHall()
  const hands: Staging['hands'] = ['♠9 ♠7 ♦7 ♠5 ♠3', OTHER, OTHER, '♠A ♠K ♠4']
  const staged = await StagedHand.begin(world, { hands, leader: 3 })
  const { hand } = world.tableOf(world.user.id)!.current!
  const press = (name: string) => world.screen.press(name)
  staged.play(3, '♠4')
  await world.run(300)
  await staged.tap('♠5')
  // Makes the room refuse one play. The press after `mockRestore` has to get through, so a refusal
  // must open the turn again for the client.
  const refusal = vi.spyOn(hand, 'play').mockReturnValue(null)
  await press('btn_out_card')
  await world.run(100)
  refusal.mockRestore()
  await press('btn_out_card')
  await world.run(100)
  expect(staged.hand).toBe('♠9 ♠7 ♦7 ♠3')

  staged.pass(1, 2)
  staged.play(3, '♠K')
  await world.run(300)
  const { turn } = hand
  // Holds back only what the room sends, for 7 seconds. The pass reaches the server and the others
  // play on to ♠A, while the client still sees its old turn against ♠K. A second pass, by the
  // button or by the clock, would be counted against ♠A.
  world.trouble = ({ url, toServer }) => (url.includes(':7001') && !toServer ? 7000 : undefined)
  await press('btn_can_not_out')
  await world.run(100)
  staged.pass(1, 2)
  staged.play(3, '♠A')
  // He presses again, and his clock runs out.
  await press('btn_can_not_out')
  await world.run(6500)
  // It is still the player's turn, and the standing play is that of the chair before him: with
  // turn 0 that is chair 3.
  expect([hand.turn, hand.standing?.chair]).toEqual([turn, (turn + 3) % 4])
})
