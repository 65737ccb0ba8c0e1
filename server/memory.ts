import type { ClockSource } from '../src/platform/base/clock'
import { seeded } from '../src/platform/base/random'
import type { MemoryNetwork } from '../src/platform/host/memory-network'
import { Backend, type BackendOptions } from './backend'
import type { User } from './users'

export interface MemoryBackendOptions
  extends Partial<Pick<BackendOptions, 'pace' | 'tablePace' | 'onTable' | 'asksRealName' | 'derive'>> {
  clock: ClockSource
  network: MemoryNetwork
  seed?: number
}

const HOST = '127.0.0.1'
const PORTS = { http: 8080, lobby: 6004, room: 7001 }

/**
 * The back end on a network in memory, for tests and for the gallery, which shows the app's screens. Its methods do what
 * a real operator could do with his servers, such as restarting them.
 */
export class MemoryBackend {
  readonly backend: Backend
  readonly secret = '0123456789abcdef0123456789abcdef'
  /** What the back end has logged. It logs nothing but errors. */
  readonly complaints: string[] = []
  private readonly codes = new Map<string, string>()
  private readonly network: MemoryNetwork
  private stops: (() => void)[] = []

  constructor({ clock, network, seed = 1, ...options }: MemoryBackendOptions) {
    this.network = network
    this.backend = new Backend({
      clock,
      random: seeded(seed),
      secret: this.secret,
      host: HOST,
      ports: PORTS,
      log: (text) => this.complaints.push(text),
      deliver: (phone, code) => this.codes.set(phone, code),
      ...options,
    })
    this.listen()
  }

  /** The code that was sent to a phone last; "" for none. */
  lastCode(phone: string): string {
    return this.codes.get(phone) ?? ''
  }

  user(id: number): User {
    const user = this.backend.accounts.find(id)
    if (!user) throw new Error(`no user ${id}`)
    return user
  }

  /** Makes the user's tokens invalid, so that his app has to renew its login. */
  expireTokens(userId: number): void {
    this.backend.accounts.expireTokens(userId)
  }

  restart(): void {
    this.disconnect()
    this.backend.restart()
    this.listen()
  }

  close(): void {
    this.disconnect()
    this.backend.close()
  }

  private listen(): void {
    const { backend, network } = this
    this.stops = [
      network.serve(`http://${HOST}:${PORTS.http}/`, (request) => backend.request(request)),
      network.listen(`ws://${HOST}:${PORTS.lobby}`, (socket) => backend.lobby.accept(socket)),
      network.listen(`ws://${HOST}:${PORTS.room}`, (socket) => backend.rooms.accept(socket)),
    ]
  }

  private disconnect(): void {
    for (const stop of this.stops.splice(0)) stop()
  }
}
