import { dateText } from '../../src/sdk/http/calendar'
import type { Surroundings } from '../line'
import type { Shelves } from '../shelves'
import { Passes } from './passes'

/** A hand that can be watched again. */
export interface Recording {
  /** Must not contain "_": when a player shares a recording, the app joins this key and his id by a "_". */
  key: string
  gameId: number
  roomId: number
  end: number
  players: { userId: number; score: number; rank: number }[]
  bytes: Uint8Array
}

/** The result of one game at a private table: each player's scores in the hands of this game, added up. */
export interface BoxLog {
  gameId: number
  number: number
  begin: number
  ownerId: number
  players: { userId: number; nickname: string; faceId: number; score: number }[]
}

/** How many recordings are kept, and also how many results of private tables. */
const KEPT = 200

/** The latest `KEPT` rows, numbered in the order in which they came. */
class Latest<T> {
  constructor(private readonly rows: Map<number, T>) {}

  /** Adds a row. If `outdates` is true for an old row, the new row replaces that row. */
  add(row: T, outdates: (old: T) => boolean = () => false): void {
    const [number = Math.max(0, ...this.rows.keys()) + 1] = [...this.rows].find(([, old]) => outdates(old)) ?? []
    this.rows.set(number, Object.freeze(row))
    this.rows.delete(number - KEPT)
  }

  /** All rows, the newest first. */
  get all(): T[] {
    return [...this.rows.values()].reverse()
  }
}

/** The latest recorded hands, and the latest results of private tables. */
export class Recordings {
  private readonly recordings: Latest<Recording>
  private readonly boxLogs: Latest<BoxLog>
  private readonly links: Passes<Uint8Array>

  constructor(around: Surroundings, shelves: Shelves) {
    this.recordings = new Latest(shelves<number, Recording>('recordings'))
    this.boxLogs = new Latest(shelves<number, BoxLog>('box logs'))
    this.links = new Passes(around, 10 * 60 * 1000)
  }

  add(recording: Recording): void {
    this.recordings.add(recording)
  }

  addBox(log: BoxLog): void {
    this.boxLogs.add(log, (old) => old.number === log.number && old.begin === log.begin)
  }

  /**
   * A player's hands as the app lists them, the newest first. With a `date`, such as "2026-01-31", only the hands of
   * this day.
   */
  listFor(userId: number, gameId: number, date = '') {
    return this.recordings.all
      .filter((hand) => hand.gameId === gameId && hand.players.some((player) => player.userId === userId))
      .map((hand) => ({
        game_round_key: hand.key,
        game_room_id: hand.roomId,
        end_time: dateText(hand.end),
        game_info: {
          players: hand.players.map(({ userId: user_id, score, rank }) => ({ user_id, result_score: score, rank })),
        },
      }))
      .filter(({ end_time }) => end_time.startsWith(date))
  }

  boxesFor(userId: number, gameId: number) {
    return this.boxLogs.all
      .filter((log) => log.gameId === gameId && log.players.some((player) => player.userId === userId))
      .map((log) => ({
        box_code: log.number,
        begin_time: dateText(log.begin),
        creator_id: log.ownerId,
        players: log.players.map(({ userId: user_id, nickname: nick_name, faceId: face_id, score: score_diff }) => ({
          user_id,
          nick_name,
          face_id,
          score_diff,
        })),
      }))
  }

  /**
   * Returns a text for which `fetch` gives the recording during the next ten minutes. Returns null when there is no
   * recording with this key.
   */
  link(key: string): string | null {
    const found = this.recordings.all.find((recording) => recording.key === key)
    return found ? this.links.issue(found.bytes).text : null
  }

  fetch(link: string): Uint8Array | undefined {
    return this.links.read(link)
  }
}
