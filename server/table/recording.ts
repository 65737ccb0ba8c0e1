import { GameShare } from '../../src/game218/client/global-def'
import { RGF } from '../../src/game218/replay/replay-data'
import { i64, u8, u16 } from '../../src/net/core/byte-archive'
import { encodeGbk } from '../../src/platform/io/gbk'
import type { Recording } from '../http/recordings'
import { bytes, sized } from '../lobby/wire'
import type { TableHost } from '../room/game-table'

/** A recorded hand: the messages of the server, with the cards of all four players. */
export interface HandRecording {
  /** The key by which clients ask for the recording. */
  readonly key: string
  readonly roomId: number
  readonly round: number
  /** Unix times in seconds. */
  readonly begunAt: number
  readonly endedAt: number
  /** The players by chair. */
  readonly players: readonly Readonly<{ userId: number; name: string; score: number; rank: number }>[]
  readonly messages: readonly { readonly sub: number; readonly body: Uint8Array }[]
}

export class Recorder {
  readonly key: string
  private readonly begunAt: number
  private readonly messages: { sub: number; body: Uint8Array }[] = []

  constructor(private readonly host: TableHost) {
    this.begunAt = host.now()
    this.key = `${host.rules.roomId}-${this.begunAt}-${Math.floor(host.random() * 1e9)}`
  }

  add(sub: number, ...body: readonly unknown[]): void {
    this.messages.push({ sub, body: bytes(...body) })
  }

  finish(round: number, scores: readonly number[], ranks: readonly number[]): HandRecording {
    const { begunAt, host, key, messages } = this
    const players = [0, 1, 2, 3].map((chair) => {
      const { user } = host.seat(chair)!
      return { userId: user.id, name: user.profile.nickname, score: scores[chair]!, rank: ranks[chair]! }
    })
    return { key, roomId: host.rules.roomId, round, begunAt, endedAt: host.now(), players, messages }
  }
}

/** A text in a field of fixed length. */
function padded(text: string, length: number): Uint8Array {
  const field = new Uint8Array(length)
  field.set(encodeGbk(text))
  return field
}

/** The recording as a file that the app can replay. Fields that no reader looks at are zero. */
export function recordingFile({ key, roomId, round, begunAt, endedAt, players, messages }: HandRecording): Uint8Array {
  const header = [padded(RGF.magic, 16), RGF.headerSize, u16(RGF.version), padded(key, 34), new Uint8Array(12)]
  const room = [GameShare.GAME_ID, roomId, String(roomId), u8(0), u16(0), u16(GameShare.GAME_PLAYER)]
  const hand = [u16(players.length), i64(begunAt), i64(endedAt), u16(0), round]
  const seats = players.flatMap(({ userId, name }, chair) => [u16(chair), userId, name, 0])
  const records = messages.flatMap(({ sub, body }) => sized(0, u16(sub), body))
  return bytes(...header, ...room, ...hand, ...seats, ...records, u16(0))
}

/** The recording as the web side keeps and lists it. */
export const recordingOf = (hand: HandRecording): Recording => ({
  key: hand.key,
  gameId: GameShare.GAME_ID,
  roomId: hand.roomId,
  end: hand.endedAt * 1000,
  players: hand.players.map(({ userId, score, rank }) => ({ userId, score, rank })),
  bytes: recordingFile(hand),
})
