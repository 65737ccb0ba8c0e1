import { bytes } from '../lobby/wire'
import type { TableHost } from '../room/game-table'

/** A hand in the server's messages as replays keep them: with the cards of all four players. */
export interface HandRecording {
  /** The name under which clients know the hand. */
  readonly key: string
  readonly roomId: number
  readonly round: number
  /** Seconds. */
  readonly begunAt: number
  readonly endedAt: number
  /** By chair. */
  readonly players: readonly { readonly userId: number; readonly name: string }[]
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

  finish(round: number): HandRecording {
    const { begunAt, host, key, messages } = this
    const players = [0, 1, 2, 3].map((chair) => {
      const { user } = host.seat(chair)!
      return { userId: user.id, name: user.profile.nickname }
    })
    return { key, roomId: host.rules.roomId, round, begunAt, endedAt: host.now(), players, messages }
  }
}
