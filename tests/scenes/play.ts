/*
 * Stages hands with known cards and brings them to a chosen play, effect or tribute. Seat 0 is the
 * player and seat 2 the partner across the table; `leader` says who plays first. Each scene begins
 * a hand, then makes plays and passes in seat order, and either lets the table settle or returns
 * 'now' to catch an effect midway.
 */
import { StagedHand, type Staging } from '../support/staged-hand'
import type { World } from '../support/world'
import type { Scenes } from './scene'

/**
 * Each card is a suit and a rank, with T for ten. FULL and OTHER hold 27 cards each, and three
 * seats share OTHER, so the seats together may hold more copies of a card than two decks have.
 */
const FULL = '●R ●B ♥2 ♣2 ♠A ♥A ♦A ♠K ♥K ♣K ♠Q ♠J ♥J ♦J ♠T ♦T ♠9 ♥9 ♣7 ♠5 ♥5 ♥5 ♣5 ♦5 ♣4 ♦4 ♥3'
const OTHER = '●R ●R ●B ●B ♠A ♥K ♥Q ♠Q ♦Q ♣J ♥J ♠J ♦T ♥T ♥9 ♣9 ♠8 ♣8 ♦8 ♥8 ♦7 ♣6 ♠6 ♦5 ♠4 ♠3 ♦3'
const hands: Staging['hands'] = [FULL, OTHER, OTHER, OTHER]

/** Shows a play in the middle of its effect, after `ms` milliseconds. */
const kind =
  (view: number, cards: string, ms = 620) =>
  async (world: World) => {
    // The seat that is to play also leads, so its cards need not beat anything.
    const staged = await StagedHand.begin(world, { hands, leader: view })
    // Tells bombs by the text: five cards make 14 characters, six make 17. The straight, the full
    // house and the straight flush are also 14 long but contain a 9, so they are left out. A new
    // bomb with a 9 in it would be missed.
    if (cards.length < 15 && !/9/.test(cards)) staged.announceBomb()
    staged.play(view, cards)
    await world.run(ms)
    return 'now'
  }

async function tribute(world: World, givers: number[], receivers: number[]): Promise<StagedHand> {
  const mine = '♥2 ♠A ♥A ♥A ♣A ♦A ♠K ♣K ♥Q ♠J ♣J ♦J ♦T ♠9 ♥9 ♠7 ♣7 ♦7 ♥6 ♣6 ♦5 ♠4 ♥4 ♣4 ♠3 ♦3 ♣3'
  return StagedHand.begin(world, { hands: [mine, OTHER, OTHER, OTHER], tribute: { givers, receivers } })
}

export default {
  async follow(world) {
    // Seat 1 leads and seats 2 and 3 follow, so the turn comes round to the player, who then has a
    // straight to beat.
    const staged = await StagedHand.begin(world, { hands, leader: 1 })
    staged.play(1, '♠3 ♠4 ♦5 ♣6 ♦7')
    staged.pass(2)
    staged.play(3, '♦T ♣J ♠Q ♥K ♠A')
    await world.run(1500)
    await world.screen.press('btn_tip_card')
  },
  async lead(world) {
    const staged = await StagedHand.begin(world, { hands })
    await staged.tap('♠K ♠Q ♠J ♠T ♠9')
    // Works on the five cards just tapped, so the taps must be finished first.
    world.app.CardViewManager.inst.onClearUpButtonClick()
    await world.run(380)
    return 'now'
  },
  async picked(world) {
    const staged = await StagedHand.begin(world, { hands })
    await staged.tap('♥2 ♠K ♥K ♠9 ♥9')
  },
  async nothingBeats(world) {
    const staged = await StagedHand.begin(world, { hands, leader: 3 })
    // Four jokers beat any other play, so the player, who is next, has no answer.
    staged.play(3, '●R ●R ●B ●B')
    await world.run(2500)
  },
  async autoPlay(world) {
    const staged = await StagedHand.begin(world, { hands, leader: 3 })
    staged.takeOverFor(0)
  },
  straight: kind(1, '♥9 ♦T ♣J ♠Q ♥K'),
  fullHouse: kind(2, '♥Q ♠Q ♦Q ♥9 ♣9'),
  steelPlate: kind(3, '♣J ♥J ♠J ♥Q ♠Q ♦Q', 460),
  straightFlush: kind(0, '♠9 ♠T ♠J ♠Q ♠K', 700),
  bomb: kind(0, '♠5 ♥5 ♥5 ♣5 ♦5'),
  bombAtSide: kind(3, '♠8 ♣8 ♦8 ♥8'),
  bombOfPartner: kind(2, '♠8 ♣8 ♦8 ♥8'),
  fourJokers: kind(2, '●R ●R ●B ●B', 820),
  async takeOver(world) {
    // The only card empties the player's hand. Three passes then leave it unbeaten, so the lead
    // must go to someone else.
    const staged = await StagedHand.begin(world, { hands: ['♠3', OTHER, OTHER, OTHER] })
    staged.play(0, '♠3')
    staged.pass(1, 2, 3)
    await world.run(600)
    return 'now'
  },
  async partner(world) {
    // Seat 2 gets the full hand instead of seat 1, 2 or 3 all sharing OTHER, and the player is out
    // after one card.
    const staged = await StagedHand.begin(world, { hands: ['♠3', OTHER, hands[0], OTHER] })
    staged.play(0, '♠3')
    staged.pass(1)
    await world.run(2000)
  },
  async scores(world) {
    // Seats 0 and 2 hold one card each and go out first and second, which decides the hand while
    // seats 1 and 3 still hold cards.
    const staged = await StagedHand.begin(world, { hands: ['♠3', OTHER, '♠A', '♠8 ♣8 ♦8 ♠4'] })
    staged.play(0, '♠3')
    staged.pass(1)
    staged.play(2, '♠A')
    await world.run(1200)
    return 'now'
  },
  async tribute(world) {
    // Calls the function of the module, not this method, since a method's name is not in scope in
    // its own body. The partner gives while the player still has to.
    const staged = await tribute(world, [0, 2], [1, 3])
    staged.give(2, '●R')
  },
  async tributeHigh(world) {
    const mine = '♥2 ♠A ♥A ♣A ♦A ♠K ♣K ♠J ♣J ♦J ♠9 ♥9 ♠9 ♥9 ♣9 ♦9 ♠7 ♣7 ♦7 ♠4 ♥4 ♣4 ♦4 ♠3 ♦3 ♣3'
    await StagedHand.begin(world, { hands: [mine, OTHER, OTHER, OTHER], tribute: { givers: [0], receivers: [1] } })
  },
  async tributeGiven(world) {
    await tribute(world, [0], [1])
    await world.screen.press('compCard_4')
    await world.screen.press('btn_jingong')
  },
  async tributeSwapped(world) {
    const staged = await tribute(world, [0], [1])
    await world.screen.press('btn_jingong')
    // The player's own gift must be through before seat 1 gives a card in return.
    await world.settle()
    staged.give(1, '♦3')
    await world.run(1100)
    return 'now'
  },
  async arranged(world) {
    const bombs = '♠9 ♠9 ♥9 ♣9 ♦9 ♠7 ♠7 ♥7 ♣7 ♦7 ♠5 ♥5 ♥5 ♣5 ♦5 ♠K ♥K ♣K ♠3 ♥3'
    await StagedHand.begin(world, { hands: [bombs, OTHER, OTHER, OTHER] })
    await world.screen.press('btn_onekey_sort')
    await world.run(500)
    return 'now'
  },
  async giveBack(world) {
    const staged = await tribute(world, [3], [0])
    // Here the player receives, so seat 3 must give first; the tap then picks the card to return.
    staged.give(3, '●R')
    await world.run(300)
    await staged.tap('♦5')
  },
} satisfies Scenes
