import { ByteArchive } from '../../src/net/core/byte-archive'
import { packetOf } from '../../src/net/core/wire'
import { HandClock } from '../../src/platform/base/hand-clock'
import { seeded } from '../../src/platform/base/random'
import type { BoxRules, HandResult, Seat, TableHost, TableRules } from '../room/game-table'
import { User } from '../users'
import { CardTable } from './card-table'
import { four } from './layouts'
import type { HandRecording } from './recording'
import { TestClient } from './test-client'

/** Milliseconds that the table takes for a decision in tests. */
const STEP = 10

export const boxRules = (more: Partial<BoxRules> = {}): BoxRules => ({
  number: 100001,
  ownerId: 1,
  gameMode: 0,
  goalLevel: 0,
  hands: 2,
  promotionLevel: 4,
  shownCards: 10,
  autoPlaySeconds: 0,
  tribute: true,
  ...more,
})

/**
 * A card table with four clients, which get all its messages. Players sit on the chairs in `people`, and do only what
 * the test requests. Robots sit on the other chairs.
 */
export class TestTable implements TableHost {
  readonly settings = [0, 1, 2, 3].map(() => new Map<string, number>())
  readonly clock = new HandClock()
  readonly random: () => number
  readonly rules: TableRules
  readonly users = four((chair) => new User(chair + 1, { nickname: `玩家${chair}`, beans: 1000000 }))
  readonly clients = four((chair) => new TestClient(chair))
  readonly results: (readonly HandResult[])[] = []
  readonly recordings: HandRecording[] = []
  readonly table: CardTable
  private isReady = true

  constructor(
    seed: number,
    rules: Partial<TableRules> = {},
    private readonly people: readonly number[] = [],
  ) {
    this.random = seeded(seed)
    this.rules = {
      roomId: 31,
      roomMode: 11,
      baseScore: 100,
      fee: 0,
      minBeans: 0,
      maxBeans: 2e9,
      doubling: false,
      box: null,
      ...rules,
    }
    const pace = { deal: STEP, exchange: STEP, think: STEP, hesitate: 0 }
    this.table = new CardTable(this, { pace, onRecording: (recording) => this.recordings.push(recording) })
  }

  /** Plays until the condition holds, one decision at a time. */
  until(isReached: () => boolean, watch = () => {}, steps = 5000): void {
    for (let step = 0; !isReached(); step++) {
      if (step === steps) throw new Error('nobody goes on')
      this.clock.advance(STEP)
      watch()
    }
  }

  begin(): void {
    this.isReady = true
    for (const chair of [0, 1, 2, 3]) this.table.ready(chair)
  }

  playHand(watch?: () => void): void {
    this.begin()
    this.until(() => !this.table.isPlaying, watch)
  }

  request(chair: number, sub: number, ...body: unknown[]): void {
    this.table.receive(chair, sub, new ByteArchive(packetOf(0, 0, sub, body)))
  }

  /**
   * A new client for this chair. It comes to the table in the middle of the game, and knows only what the table sends
   * on its arrival.
   */
  newcomer(chair: number): TestClient {
    const present = this.clients[chair]!
    const client = new TestClient(chair)
    this.clients[chair] = client
    this.table.restore(chair)
    this.clients[chair] = present
    return client
  }

  // The test stands in for the room: these are the methods of `TableHost`.

  now = () => Math.floor(this.clock.now() / 1000)

  after(ms: number, run: () => void): () => void {
    const id = this.clock.setTimeout(run, ms)
    return () => this.clock.clearTimeout(id)
  }

  seat(chair: number): Seat {
    const isRobot = !this.people.includes(chair)
    return {
      user: this.users[chair]!,
      isRobot,
      isReady: this.isReady,
      isAbsent: false,
      settings: this.settings[chair]!,
    }
  }

  send(chair: number, sub: number, ...body: unknown[]): void {
    const client = this.clients[chair]!
    client.hear(client.game, sub, body)
  }

  sendAll(sub: number, ...body: unknown[]): void {
    for (const chair of this.clients.keys()) this.send(chair, sub, ...body)
  }

  sendFrame(chair: number, sub: number, ...body: unknown[]): void {
    const client = this.clients[chair]!
    client.hear(client.frame, sub, body)
  }

  sendFrameAll(sub: number, ...body: unknown[]): void {
    for (const chair of this.clients.keys()) this.sendFrame(chair, sub, ...body)
  }

  beginHand(): void {
    for (const user of this.users) user.add('beans', -this.rules.fee)
  }

  endHand(results: readonly HandResult[]): void {
    this.isReady = false
    this.results.push(results)
    for (const [chair, { beans }] of results.entries()) this.users[chair]!.add('beans', beans)
  }
}
