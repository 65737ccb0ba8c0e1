import type { Fate, Passage } from '../../src/platform/host/memory-network'
import type { World } from './world'

/** Milliseconds by which a passage is late at most. */
const LONGEST_DELAY = 12000

const SERVERS = [':8080', ':6004', ':7001']

/** Makes the network, the servers and the phone fail by chance. */
export class Trouble {
  /** How many faults there have been. */
  count = 0
  /** The share of passages that are lost, late or changed. */
  private rate = 0
  /** The port of a server that can't be reached, such as ":6004"; "" for none. */
  private dead = ''

  constructor(
    private readonly world: World,
    private readonly chance: () => number,
  ) {
    world.trouble = (passage) => {
      const fate = this.fateOf(passage)
      if (fate !== undefined) this.count++
      return fate
    }
  }

  /**
   * Causes a random fault, or changes `rate` or `dead` for the time to come. Returns what it did, for the player's
   * trail.
   */
  strike(): string {
    const { network, server, app } = this.world
    const { host, mySelf } = app
    const events: Record<string, () => void> = {
      rate: () => (this.rate = this.pick([0, 0.02, 0.1, 0.3])),
      dead: () => (this.dead = this.pick(['', ...SERVERS])),
      cut: () => network.cut(),
      restart: () => server.restart(),
      expire: () => server.expireTokens(mySelf.UID),
      // Sends more messages at once than the app keeps in its queue, so that the app closes the line.
      flood: () => {
        const user = server.backend.accounts.find(mySelf.UID)
        for (let charm = 0; user && charm < 1100; charm++) user.change({ charm })
      },
      network: () => host.setNetwork(host.network === 'none' ? 'wifi' : 'none'),
      shown: () => host.setShown(!host.isShown),
      end: () => this.end(),
    }
    // 'end' is the most likely, or the player would hardly get to play.
    const event = this.pick(['rate', 'end', 'end', 'end', ...Object.keys(events)])
    events[event]!()
    this.count++
    return `[${event} ${this.rate}${this.dead}]`
  }

  /** Everything works again. */
  end(): void {
    this.rate = 0
    this.dead = ''
    const { host } = this.world.app
    host.setNetwork('wifi')
    host.setShown(true)
  }

  private pick = <T>(choices: readonly T[]): T => choices[Math.floor(this.chance() * choices.length)]!

  private fateOf({ url, data }: Passage): Fate {
    if (this.dead && url.includes(this.dead)) return this.pick(['drop', 'cut'])
    if (this.world.app.host.network === 'none') return 'cut'
    if (this.chance() >= this.rate) return undefined
    return this.pick(['drop', 'cut', Math.floor(this.chance() * LONGEST_DELAY), this.damaged(data)])
  }

  private damaged(data: Uint8Array): Uint8Array {
    const other = data.slice()
    if (other.length > 0) other[Math.floor(this.chance() * other.length)]! ^= 1 + Math.floor(this.chance() * 255)
    return other
  }
}
