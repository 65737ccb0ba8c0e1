import { GameShare, GongPaiState, opcodes as op, PlayMode } from '../../src/game218/client/global-def'
import { OutCardType } from '../../src/game218/rules/out-card-type'
import { type ByteArchive, u8, u16 } from '../../src/net/core/byte-archive'
import { CardDef } from '../../src/net/defs/card-def'
import { gs_opcodes as frame } from '../../src/net/defs/gs-opcodes'
import type { HandResult } from '../room/game-table'
import type { CardTable } from './card-table'
import { consoleLosers } from './consolation'
import { deal, dealUnshuffled, favour } from './deck'
import { DOUBLE, Doubling, NONE, SUPER } from './doubling'
import { Hand, type Play, sorted } from './hand'
import { cardList, four, handEnd, handStart, PLAYED_OUT, turnTime, viewOf } from './layouts'
import { type HandRecording, Recorder } from './recording'
import { outlookOf } from './robot'
import { readGroups, type SavedGroup } from './saved-groups'
import { type BrightCard, drawBrightCard, OPPOSITE, orderBy } from './seating'
import { type Settlement, settle } from './settlement'
import { heldCoins } from './stake'
import { minToBuy, minToDouble, tools } from './tools'
import { isResisted } from './tribute'
import { Waits } from './waits'

const {
  GAME_SCENE_DIS_CARD: DEALT,
  GAME_SCENE_DOUBLE_TIMES: DOUBLING,
  GAME_SCENE_JIN_GONG: TRIBUTE,
  GAME_SCENE_FAN_GONG: RETURN,
  GAME_SCENE_OUT_CARD: PLAY,
  INVALID_CHAIR_ID: NOBODY,
} = GameShare

const { CARD_COLOR_FANG_KUAI, CARD_COLOR_MEI_HUA, CARD_COLOR_HONG_TAO, CARD_COLOR_HEI_TAO } = CardDef
const ALL_SUITS = [CARD_COLOR_FANG_KUAI, CARD_COLOR_MEI_HUA, CARD_COLOR_HONG_TAO, CARD_COLOR_HEI_TAO]

const ALL = [0, 1, 2, 3]
/** The key of the whole table's timer in `waits`. The timer of a single player has his chair as its key. */
const TABLE = -1
/** Milliseconds for which a player's clock shows 0 before the table decides for him. */
const GRACE = 1000
/** Milliseconds that a player has to buy the item for a super double. */
const TIME_TO_BUY = 20000

/** Whether a play raises the stake. A straight flush does, and so does a bomb that beats a straight flush. */
const raisesStake = ({ type, cards }: Play) =>
  type === OutCardType.Bomb ? cards.length > 5 : type >= OutCardType.SameColorLink

type Request = (chair: number, body: ByteArchive) => void

/**
 * One hand, phase by phase: sends the messages, watches the time, and decides for robots and absent players. `Hand`
 * checks whether a move is allowed.
 */
export class Round {
  scene: number = DEALT
  /** How many bombs have raised the stake. */
  bombs = 0
  /** The coins that each player had at the deal, after the fee. */
  startBeans: readonly number[] = []
  readonly hand: Hand
  readonly bright: BrightCard | null
  readonly doubling = new Doubling()
  readonly recorder: Recorder
  /**
   * Whether the table plays for each player, because he is away, is too slow or has asked for it. Always false for
   * robots, although the table plays for them too.
   */
  readonly isAuto = four(() => false)
  readonly usedTools = four(() => new Set<number>())
  readonly savedGroups = four((): SavedGroup[] => [])

  private readonly waits: Waits
  /** Chairs of players who have used up an item that gives them a wild card in this hand. */
  private readonly favoured: number[]
  /**
   * Chairs whose clients came to the table during a turn. These clients know only the seconds that were left of that
   * turn, and would start their clocks at this number in every later turn. So `startTurn` sends them the full time.
   */
  private readonly wrongClocks = new Set<number>()
  private readonly tributeOutcome: GongPaiState
  private phaseBegan: number

  constructor(
    private readonly table: CardTable,
    private readonly onOver: (results: HandResult[], recording: HandRecording) => void,
  ) {
    const { cardRules, host, mode, set } = table
    const random = () => host.random()
    this.waits = new Waits((ms, run) => host.after(ms, run))
    this.recorder = new Recorder(host)
    this.phaseBegan = host.now()

    const wildSuits = mode === PlayMode.BaHongTao ? ALL_SUITS : [CARD_COLOR_HONG_TAO]
    const wilds = wildSuits.map((suit) => suit + set.rank)
    cardRules.setGameWild(...wilds)
    const dealt = mode === PlayMode.BuXiPai ? dealUnshuffled(random) : deal(random)
    this.favoured = mode === PlayMode.BaHongTao ? this.takeWildCards() : []
    favour(dealt, this.favoured, wilds)
    const cards = dealt.map((hand) => sorted(cardRules, hand))
    this.bright = mode === PlayMode.TuantuanZhuan ? drawBrightCard(cards, random) : null
    const order = this.bright ? orderBy(this.bright) : OPPOSITE
    const tribute = set.tribute && !isResisted(set.tribute, cards) ? set.tribute : null
    const { JINGONG_NULL, JINGONG_CON, JINGONG_KANG } = GongPaiState
    this.tributeOutcome = tribute ? JINGONG_CON : set.tribute ? JINGONG_KANG : JINGONG_NULL
    this.hand = new Hand(cardRules, cards, order, set.banker, tribute)
  }

  get secondsLeft(): number {
    const whole = this.scene === DOUBLING ? GameShare.TIME_WAIT_DOUBLE : this.table.turnSeconds
    return Math.max(1, this.phaseBegan + whole - this.table.host.now())
  }

  begin(): void {
    const { table } = this
    const { host, pace, round } = table
    host.beginHand()
    this.startBeans = four((chair) => table.beans(chair))
    host.sendFrameAll(frame.GR_SUB_R_FRAME_UPDATE_ROUND, round)
    for (const chair of this.favoured) this.tellTool(chair, tools.wildCard.itemId)
    this.tell(op.SUB_S_GAME_START, ...handStart(table, this))
    this.tellHands(op.SUB_S_DIS_CARD)
    this.waits.start(TABLE, pace.deal, () => (host.rules.doubling ? this.startDoubling() : this.startTribute()))
  }

  stop(): void {
    this.waits.stopAll()
  }

  setAuto(chair: number, isOn: boolean): void {
    if (this.isAuto[chair] === isOn) return
    this.isAuto[chair] = isOn
    this.table.host.sendAll(op.SUB_S_TUO_GUAN, u16(chair), isOn)
    if (this.isDue(chair)) this.expect(chair)
  }

  /**
   * Called when a client has been sent the state of the table. If this happens during a turn, the client's clock would
   * be wrong in later turns, so `startTurn` must correct it.
   */
  restored(chair: number): void {
    if (this.scene === PLAY) this.wrongClocks.add(chair)
  }

  receive(chair: number, sub: number, body: ByteArchive): void {
    this.requests[sub]?.(chair, body)
  }

  private readonly requests: { readonly [sub: number]: Request } = {
    [op.SUB_C_TUO_GUAN]: (chair, body) => this.setAuto(chair, body.u32() !== 0),
    [op.SUB_C_OUT_CARD]: (chair, body) => {
      // Skips the type and key card that the client names, because `Hand` finds them by the cards.
      body.view(2)
      this.play(chair, [...body.view(body.u16())])
    },
    [op.SUB_C_PASS]: (chair) => this.pass(chair),
    [op.SUB_C_JINGONG]: (chair, body) => this.give(TRIBUTE, chair, body.u8()),
    [op.SUB_C_HUANGONG]: (chair, body) => this.give(RETURN, chair, body.u8()),
    [op.SUB_C_DOUBLE_TIMES]: (chair, body) => this.askDouble(chair, body.u16()),
    [op.SUB_C_USER_NEED_BUY_DOUBLE_TOOl]: (chair, body) => {
      if (body.u8() === SUPER && body.u16() === 1) this.askDouble(chair, SUPER)
    },
    [op.SUB_C_USE_TOOL]: (chair, body) => this.useTool(chair, body.u32()),
    [op.SUB_C_SAVE_SORTED_CARD_TYPES]: (chair, body) => {
      this.savedGroups[chair] = readGroups(body)
    },
  }

  private useTool(chair: number, itemId: number): void {
    const { host } = this.table
    const { user } = host.seat(chair)!
    const { cardCounter } = tools
    if (host.rules.box || itemId !== cardCounter.itemId) return
    const held = Math.max(host.rules.minBeans, heldCoins(host.rules, this, chair, true))
    const canBuy = this.table.beans(chair) - cardCounter.price >= held
    const isPaid = this.usedTools[chair]!.has(itemId) || user.take(itemId)
    if (isPaid || (canBuy && user.spend('beans', cardCounter.price))) this.tellTool(chair, itemId)
  }

  private takeWildCards(): number[] {
    const { itemId, wish } = tools.wildCard
    return ALL.filter((chair) => {
      const { settings, user } = this.table.host.seat(chair)!
      return settings.get(wish) === 1 && user.take(itemId)
    })
  }

  private tellTool(chair: number, itemId: number): void {
    this.usedTools[chair]!.add(itemId)
    this.table.host.send(chair, op.SUB_S_USE_TOOL, itemId, u16(0), u16(chair), ...this.hand.played.map(cardList))
  }

  private isDue(chair: number): boolean {
    if (this.scene === PLAY) return this.hand.turn === chair
    if (this.scene === DOUBLING) return this.doubling.choices[chair] === null
    return this.hand.offers(chair).length > 0
  }

  private startPhase(scene: number, chairs: readonly number[]): void {
    this.scene = scene
    this.phaseBegan = this.table.host.now()
    for (const chair of chairs) this.expect(chair)
  }

  /**
   * Gives a player time for his decision. When the time is up, the table decides for him. For robots, and for players
   * for whom the table plays (`isAuto`), the table decides after a moment. At a private table without a time limit, the
   * other players have as much time as they want.
   */
  private expect(chair: number): void {
    const { host, pace } = this.table
    if (this.isAuto[chair] || host.seat(chair)!.isRobot) {
      this.waits.start(chair, pace.think + pace.hesitate * host.random(), () => this.decide(chair))
    } else if (host.rules.box?.autoPlaySeconds === 0) this.waits.stop(chair)
    else {
      this.waits.start(chair, this.secondsLeft * 1000 + GRACE, () => {
        if (this.scene === PLAY) this.setAuto(chair, true)
        else this.decide(chair)
      })
    }
  }

  private decide(chair: number): void {
    const { hand, table } = this
    const cards = hand.cards[chair]!
    if (this.scene === DOUBLING) {
      const isKeen = table.host.seat(chair)!.isRobot && table.robot.wantsDouble(cards)
      if (isKeen) this.askDouble(chair, DOUBLE)
      this.double(chair, NONE)
    } else if (this.scene === PLAY) {
      const places = table.robot.play(outlookOf(hand, chair))
      if (places && this.play(chair, places)) return
      // A player who leads can't pass, so the table plays his weakest card.
      if (!this.pass(chair)) this.play(chair, [cards.length - 1])
    } else this.give(this.scene, chair, hand.offers(chair)[0]!)
  }

  /** Sends a message to all players and records it. */
  private tell(sub: number, ...body: unknown[]): void {
    this.table.host.sendAll(sub, ...body)
    this.recorder.add(sub, ...body)
  }

  /** Sends a message that ends with the cards of the player who gets it. The recording has all four hands. */
  private tellHands(sub: number, ...body: unknown[]): void {
    const lists = this.hand.cards.map(cardList)
    for (const [chair, list] of lists.entries()) this.table.host.send(chair, sub, ...body, list)
    this.recorder.add(sub, ...body, ...lists)
  }

  private startDoubling(): void {
    const { host } = this.table
    host.sendAll(op.SUB_S_START_DOUBLE, u16(0), host.rules.baseScore)
    this.startPhase(DOUBLING, ALL)
  }

  /**
   * Answers a player who wants to double. A super double uses up an item. If the player doesn't have this item, he may
   * buy one now, provided that he has enough coins.
   */
  private askDouble(chair: number, choice: number): void {
    if (this.scene !== DOUBLING || this.doubling.choices[chair] !== null) return
    const { host } = this.table
    const { itemId } = tools.superDouble
    const has = (coins: number) => this.table.beans(chair) >= coins
    if (choice === NONE || (choice === DOUBLE && has(minToDouble(host.rules)))) this.double(chair, choice)
    else if (choice === SUPER && host.seat(chair)!.user.take(itemId)) this.double(chair, choice)
    else if (choice === SUPER && has(minToBuy(host.rules))) {
      this.waits.start(chair, TIME_TO_BUY, () => this.double(chair, NONE))
      host.send(chair, op.SUB_S_USER_NEED_BUY_DOUBLE_TOOl, u16(chair), itemId, true)
    }
  }

  private double(chair: number, choice: number): void {
    const { doubling } = this
    if (!doubling.choose(chair, choice)) return
    this.waits.stop(chair)
    this.tell(op.SUB_S_USER_DOUBLE, u16(chair), u8(choice), doubling.isOver)
    if (!doubling.isOver) return
    this.tell(op.SUB_S_DOUBLE_OVER, ...doubling.choices.map((each) => u8(each ?? NONE)))
    this.startTribute()
  }

  private startTribute(): void {
    const { hand } = this
    const { tribute } = hand
    if (!tribute) {
      this.startPlay()
      return
    }
    hand.askTribute()
    const mustGive = four((chair) => tribute.givers.includes(chair))
    this.table.host.sendAll(op.SUB_S_START_JINGONG, ...mustGive, ...four(() => u8(0)))
    this.startPhase(TRIBUTE, tribute.givers)
  }

  private give(scene: number, chair: number, place: number): void {
    const { hand, table } = this
    const { host } = table
    if (scene !== this.scene || !hand.give(chair, place)) return
    this.waits.stop(chair)
    host.sendAll(scene === TRIBUTE ? op.SUB_S_JINGONG : op.SUB_S_HUANGONG, u16(chair), u8(hand.gifts[chair]!))
    if (scene === TRIBUTE && hand.phase === 'return') {
      const { receivers } = hand.tribute!
      host.sendAll(op.SUB_S_START_HUANGONG, ...four((other) => receivers.includes(other)))
      this.startPhase(RETURN, receivers)
    } else if (hand.phase === 'exchange') {
      const { exchanges } = hand
      const pairs = exchanges.flatMap(({ giver, receiver }) => [u16(giver), u16(receiver)])
      host.sendAll(op.SUB_S_JINGONG_END, u16(exchanges.length), ...pairs)
      this.waits.start(TABLE, table.pace.exchange, () => this.startPlay())
    }
  }

  private startPlay(): void {
    const { hand } = this
    hand.start()
    this.startTurn()
    this.tellHands(op.SUB_S_GAME_PLAY, u16(hand.turn), u8(this.tributeOutcome), ...hand.gifts.map(u8))
  }

  /**
   * Starts the time of the player whose turn it is. Call this before the message that opens the turn is sent, because
   * clients set their clocks when that message comes.
   */
  private startTurn(): void {
    const { host, turnSeconds } = this.table
    const { turn } = this.hand
    for (const chair of this.wrongClocks) host.send(chair, op.SUB_S_UPDATE_OUTCARD_TIME, ...turnTime(turnSeconds, turn))
    this.wrongClocks.clear()
    this.startPhase(PLAY, [turn])
  }

  private play(chair: number, places: readonly number[]): boolean {
    const { hand, table } = this
    const { host } = table
    const play = hand.play(chair, places)
    if (!play) return false
    this.waits.stop(chair)
    if (host.rules.bombsCount && raisesStake(play)) {
      this.bombs++
      // The message tells the number of bombs twice: for the winners and for the losers. Here both numbers are equal.
      this.tell(op.SUB_S_UPDATE_BOMB_TIMES, this.bombs, this.bombs)
    }
    const isOver = hand.phase === 'over'
    if (!isOver) this.startTurn()
    const cards = [u16(hand.turn), u16(chair), u8(play.type), u8(play.key), cardList(play.cards)]
    const body = [...cards, isOver, host.rules.baseScore, 1]
    host.sendAll(op.SUB_S_OUT_CARD, ...body)
    this.recorder.add(op.SUB_S_OUT_CARD, ...body, false)
    if (hand.ranks[chair] === 0) return true
    this.tell(op.SUB_S_USER_STATUS, ...hand.ranks.map(u8))
    const partner = hand.partner(chair)
    if (isOver) this.finish()
    else host.send(chair, op.SUB_S_FRIEND_CARDS, u16(partner), cardList(hand.cards[partner]))
    return true
  }

  private pass(chair: number): boolean {
    const { hand } = this
    if (!hand.pass(chair)) return false
    this.waits.stop(chair)
    this.startTurn()
    this.tell(op.SUB_S_PASS, u16(hand.turn), u16(chair), u16(hand.standing?.chair ?? NOBODY))
    return true
  }

  private finish(): void {
    const { hand, table } = this
    const { host, set } = table
    const { ranks, order } = hand
    const { baseScore, box } = host.rules
    const purses = four((chair) => (box ? Number.POSITIVE_INFINITY : table.beans(chair)))
    const base = baseScore * (1 + this.bombs)
    const settlement = settle(ranks, order, { base, doublings: this.doubling.factors, purses })
    const { scores } = settlement
    const lastViews = four((chair) => viewOf(table, chair))
    set.finish(ranks, order, scores)
    if (!box) consoleLosers(host, scores)
    table.tellEnd(lastViews, handEnd(table, PLAYED_OUT, settlement))

    const states = four((chair) => u8(this.endState(chair, settlement)))
    const last = u16(hand.standing!.chair)
    this.recorder.add(op.SUB_S_GAME_END, u8(PLAYED_OUT), last, ...scores, ...ranks.map(u8), ...states)
    const first = ranks.indexOf(1)
    const winners = [first, hand.partner(first)]
    const results = scores.map((score, chair): HandResult => {
      return { beans: box ? 0 : score, outcome: winners.includes(chair) ? 'win' : 'lost' }
    })
    this.onOver(results, this.recorder.finish(set.round, scores, ranks))
  }

  /**
   * The code that tells the clients how the hand ended for a player: 2 if the table played for him, 3 if he couldn't
   * pay his loss, 4 for both, else 0.
   */
  endState(chair: number, { isBroke }: Settlement): number {
    if (this.isAuto[chair]) return isBroke[chair] ? 4 : 2
    return isBroke[chair] ? 3 : 0
  }
}
