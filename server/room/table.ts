import { u8, u16 } from '../../src/net/core/byte-archive'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import { ITEM } from '../content/items'
import { unixTime } from '../line'
import type { User } from '../users'
import type { Box } from './boxes'
import { CHAIR_COUNT, type GameTable, type HandResult, type Seat, type TableHost, type TableRules } from './game-table'
import { type Guest, PLAY, READY, SIT } from './guest'
import type { Room } from './room'
import { Timers } from './timers'

/**
 * Milliseconds after which missing votes count as consent. Only players without a connection can still be missing then,
 * because connected clients consent by themselves after 60 s.
 */
const VOTE_TIME = 65000
/** What a hand adds to `record.score`, which decides a player's title. */
const POINTS = { win: 10, lost: -5, draw: 0 }
const LONGEST_REASON = 200
/** The numbers that stand for a vote in messages. */
const REFUSED = 1
const AGREED = 2

/**
 * The IP address that the app shows for every player. All players connect from this machine, because the servers listen
 * on the loopback address only.
 */
const ADDRESS = '127.0.0.1'

/** The variants of the game in which the time played counts for quests: classic (1) and unshuffled (3). */
const TIMED_METHODS = [1, 3]

/** A table of a room, with the players and robots who sit there and the game that they play. */
export class RoomTable implements TableHost {
  readonly chairs = new Array<Guest | null>(CHAIR_COUNT).fill(null)
  readonly rules: TableRules
  readonly game: GameTable
  /** The ids of the players who were seated here as a team. */
  team: readonly number[] = []
  /** Cancels the timer after which robots take the empty chairs. */
  stopFilling = () => {}
  /** Cancels the timer after which a private table closes because none of its players is connected. */
  stopClosing = () => {}
  private readonly timers: Timers
  /** The chairs that have agreed to end the private table; null while there is no vote. */
  private vote: Set<number> | null = null
  private stopVote = () => {}
  /**
   * When the first hand of the present set was dealt, in milliseconds; 0 before any hand. A set is all hands that are
   * played until the levels are reset.
   */
  private setBegin = 0
  private handBegin = 0

  constructor(
    readonly room: Room,
    readonly id: number,
    readonly box: Box | null,
  ) {
    const { seed, world } = room
    this.timers = new Timers(world.around)
    this.rules = {
      roomId: seed.id,
      roomMode: seed.roomMode,
      baseScore: seed.baseScore,
      fee: box ? 0 : (seed.fee ?? 0),
      minBeans: seed.minBeans,
      maxBeans: seed.maxBeans,
      doubling: !box && (seed.doubling ?? false),
      bombsCount: seed.bombsCount,
      promotion: seed.promotion,
      box: box?.rules ?? null,
    }
    if (box) box.table = this
    this.game = world.makeTable(this)
  }

  get guests(): Guest[] {
    return this.chairs.filter((guest) => guest !== null)
  }

  get hasPlayers(): boolean {
    return this.guests.some((guest) => !guest.isRobot)
  }

  /**
   * The first empty chair. If no chair is empty, the first chair with a robot; -1 when players sit on all four chairs.
   */
  get openChair(): number {
    const empty = this.chairs.indexOf(null)
    return empty >= 0 ? empty : this.chairs.findIndex((guest) => guest?.isRobot)
  }

  /**
   * Whether a player sits here without the other member of his team. This also holds after one of them has left the
   * team, because a player who came with his mate hasn't agreed to play without him.
   */
  get awaitsMate(): boolean {
    const { room, team } = this
    const mates = this.guests.flatMap(({ user }) => [...(room.world.teams.of(user.id)?.members.keys() ?? [])])
    return [...team, ...mates].some((id) => room.guests.get(id)?.table !== this)
  }

  get hasPlayed(): boolean {
    return this.setBegin > 0
  }

  /** Whether the player sits with three robots after a hand, and hasn't said yet that he is ready for the next hand. */
  awaitsNextHandOf(guest: Guest): boolean {
    const isWithRobots = this.chairs.every((other) => other === guest || other?.isRobot)
    return !this.box && this.game.round > 0 && isWithRobots && !guest.isReady
  }

  close(): void {
    this.timers.clear()
    this.game.close()
  }

  // The methods that the game calls (`TableHost`).

  random(): number {
    return this.room.world.around.random()
  }

  now(): number {
    return unixTime(this.room.world.around.clock)
  }

  after(ms: number, run: () => void): () => void {
    return this.timers.after(ms, run)
  }

  seat(chair: number): Seat | null {
    return this.chairs[chair] ?? null
  }

  send(chair: number, sub: number, ...body: unknown[]): void {
    this.tell(chair, op.GR_MDM_GAME, sub, body)
  }

  sendAll(sub: number, ...body: unknown[]): void {
    for (const chair of this.chairs.keys()) this.tell(chair, op.GR_MDM_GAME, sub, body)
  }

  sendFrame(chair: number, sub: number, ...body: unknown[]): void {
    this.tell(chair, op.GR_MDM_FRAME, sub, body)
  }

  sendFrameAll(sub: number, ...body: unknown[]): void {
    for (const chair of this.chairs.keys()) this.tell(chair, op.GR_MDM_FRAME, sub, body)
  }

  beginHand(): void {
    this.handBegin = this.room.world.around.clock.now()
    if (this.game.round === 1) this.setBegin = this.handBegin
    for (const guest of this.guests) {
      guest.state = PLAY
      this.room.tellSeat(guest)
    }
    for (const guest of this.guests) guest.user.add('beans', -this.rules.fee)
  }

  endHand(results: readonly HandResult[]): void {
    // Ends the vote, because the clients close the window for the vote when a hand ends.
    this.endVote()
    const seconds = Math.round((this.room.world.around.clock.now() - this.handBegin) / 1000)
    const isTimed = !this.box && TIMED_METHODS.includes(Math.floor(this.rules.roomMode / 10))
    for (const guest of this.guests) {
      guest.state = SIT
      this.room.tellSeat(guest)
      // Marks the player as not ready in his team, because he must get ready again before every hand.
      this.room.world.teams.of(guest.user.id)?.readyToPlay.delete(guest.user.id)
    }
    for (const [chair, result] of results.entries()) {
      const user = this.chairs[chair]?.user
      if (!user) continue
      user.record[result.outcome]++
      if (!this.box) user.record.score += this.pointsOf(user, result)
      user.add('beans', result.beans)
      user.played(this.rules.roomMode % 10)
      if (isTimed) user.playedFor(seconds)
      if (result.outcome === 'win') user.happened('win')
    }
    this.room.tellRecords(this.guests)
    if (this.box) this.logSet(this.box)
    // Lets players leave their chairs only after the running code is done, because the game calls `endHand` in the
    // middle of its own work.
    this.after(0, () => this.room.handOver(this))
  }

  // The methods that the room calls.

  ready(guest: Guest): void {
    if (guest.state !== SIT || this.game.isPlaying) return
    guest.state = READY
    this.room.tellSeat(guest)
    if (this.box && !guest.isRobot) this.room.fillLater(this)
    this.game.ready(guest.chair)
  }

  /** Lets the robots get ready for the next hand after a while. */
  readyRobots(): void {
    for (const guest of this.guests)
      if (guest.isRobot) this.after(this.robotTime(), () => this.chairs[guest.chair] === guest && this.ready(guest))
  }

  /** Sends the state of the table to a client whose table screen has opened. */
  openView(guest: Guest): void {
    guest.stopWaiting()
    guest.stopWaiting = this.after(this.room.world.pace.view, () => {
      guest.hasView = true
      this.game.restore(guest.chair)
      this.tellVote(guest.chair)
      if (this.box?.reportsAddresses) this.tellAddresses()
    })
  }

  /**
   * Begins a vote on ending the private table. Before the first hand there is no vote, because the owner may end the
   * table alone.
   */
  askToDissolve(chair: number, reason: string): void {
    if (!this.box || this.vote || this.game.round === 0) return
    this.vote = new Set([chair])
    this.sendFrameAll(op.GR_SUB_R_FRAME_STANDUP_REQ, u16(chair), reason.slice(0, LONGEST_REASON))
    this.awaitVotes()
    this.after(this.robotTime(), () => {
      for (const { isRobot, chair } of this.guests) if (isRobot) this.answerVote(chair, true)
    })
  }

  /**
   * Starts the time after which missing votes count as consent. This time starts anew when a player comes back during
   * the vote, because his client gives him a full minute from then on.
   */
  private awaitVotes(): void {
    this.stopVote()
    this.stopVote = this.after(VOTE_TIME, () => {
      for (const { chair } of this.guests) this.answerVote(chair, true)
    })
  }

  answerVote(chair: number, agrees: boolean): void {
    if (!this.vote || this.vote.has(chair)) return
    this.sendFrameAll(op.GR_SUB_R_FRAME_STANDUP_ANS, u8(agrees ? AGREED : REFUSED), u16(chair))
    if (agrees) this.vote.add(chair)
    else this.endVote()
    this.countVotes()
  }

  countVotes(): void {
    if (!this.vote || this.chairs.some((guest, chair) => guest && !this.vote?.has(chair))) return
    this.endVote()
    this.game.dissolve()
    this.room.dismiss(this)
  }

  private pointsOf(user: User, { outcome }: HandResult): number {
    const isDoubled = outcome === 'win' && (user.items.get(ITEM.scoreDoubling)?.expiry ?? 0) > this.now()
    return POINTS[outcome] * (isDoubled ? 2 : 1)
  }

  /**
   * Reports the scores after every hand, and not only at the end, so that the history also lists a game that is broken
   * off.
   */
  private logSet({ number, ownerId }: Box): void {
    const players = this.guests.map(({ user: { id, profile }, chair }) => ({
      userId: id,
      nickname: profile.nickname,
      faceId: profile.faceId,
      score: this.game.totals[chair] ?? 0,
    }))
    this.room.world.onBoxLog?.({ gameId: this.room.seed.gameId, number, begin: this.setBegin, ownerId, players })
  }

  /** Tells a player who has come back that the others are voting. */
  private tellVote(chair: number): void {
    const [asker, ...agreed] = this.vote ?? []
    if (asker === undefined) return
    this.sendFrame(chair, op.GR_SUB_R_FRAME_STANDUP_REQ, u16(asker), '')
    for (const other of agreed) this.sendFrame(chair, op.GR_SUB_R_FRAME_STANDUP_ANS, u8(AGREED), u16(other))
    if (!this.vote?.has(chair)) this.awaitVotes()
  }

  /** Tells every player the IP addresses of all players. Robots have no address. */
  private tellAddresses(): void {
    const chairs = this.guests.filter(({ isRobot }) => !isRobot).map(({ chair }) => u16(chair))
    const report = [u16(1), ADDRESS, u16(chairs.length), ...chairs]
    for (const chair of this.chairs.keys()) this.tell(chair, op.GR_MDM_INFO, op.GR_SUB_R_INFO_IP_REPORT, report)
  }

  private endVote(): void {
    this.vote = null
    this.stopVote()
  }

  private robotTime(): number {
    return this.room.world.pace.robot * (0.7 + 0.6 * this.random())
  }

  private tell(chair: number, main: number, sub: number, body: readonly unknown[]): void {
    const guest = this.chairs[chair]
    if (guest?.hasView) guest.line?.send(main, sub, body)
  }
}
