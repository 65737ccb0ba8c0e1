import { tovi } from '../assets/resources/appconfig/appconfig.json'
import { AccountBook } from './accounts'
import type { Offering } from './content/files'
import { itemEffects } from './content/items'
import { equip, greet, makeRegular, welcome } from './content/players'
import { gameTree } from './content/rooms'
import type { ApiWorld } from './http/call'
import { secretText } from './http/passes'
import type { Derive } from './http/password'
import { Recordings } from './http/recordings'
import type { ApiRequest } from './http/signature'
import { type ApiReply, HttpApi } from './http-api'
import { type Surroundings, unixTime } from './line'
import { Lobby } from './lobby'
import type { MakeGameTable } from './room/game-table'
import type { Pace } from './room/world'
import { Rooms } from './rooms'
import { memoryShelves, type Shelves } from './shelves'
import { CardTable, type CardTableOptions } from './table/card-table'
import { recordingOf } from './table/recording'

export interface BackendOptions extends Surroundings {
  /** The secret with which the app signs its web calls. */
  secret: string
  /** The name or address under which the app finds the servers. */
  host: string
  ports: { http: number; lobby: number; room: number }
  /**
   * Returns the saved map with a given name. After a restart, the map has its content again. By default, nothing is
   * saved.
   */
  shelves?: Shelves
  pace?: Partial<Pace>
  tablePace?: CardTableOptions['pace']
  onTable?: (table: CardTable) => void
  /** Sends a code to a phone, as a text message. */
  deliver(phone: string, code: string): void
  /** Hashes a password. The default function blocks the main thread until the hash is ready. */
  derive?: Derive
  /** Whether new players must give their real name before they can play. */
  asksRealName?: boolean
}

/**
 * All servers of the operator: the web side, the lobby and the rooms. `main.ts` puts them on real ports, `memory.ts` on
 * a network in memory.
 */
export class Backend {
  readonly accounts: AccountBook
  readonly recordings: Recordings
  readonly world: ApiWorld
  private readonly api: HttpApi
  private servers: { lobby: Lobby; rooms: Rooms }

  constructor(readonly options: BackendOptions) {
    const { clock, random, log, secret, host, ports, deliver, derive, shelves = memoryShelves } = options
    const around: Surroundings = { clock, random, log }
    this.accounts = new AccountBook(around, shelves, {
      deliver,
      derive,
      prepare: (account) => {
        equip(account)
        // `happening` is called before a hand is counted for the quests. On a new day, `greet` resets the daily quests
        // first, so that a hand which ends after midnight counts for the new day.
        account.user.watch({ happening: () => greet(account, clock.now()) })
      },
      welcome: (account) => {
        account.isVerified = !options.asksRealName
        welcome(account, clock.now())
      },
      seen: (account) => greet(account, clock.now()),
    })
    this.recordings = new Recordings(around, shelves)
    const web = `${host}:${ports.http}`
    this.world = {
      around,
      accounts: this.accounts,
      recordings: this.recordings,
      host: web,
      giftCards: new Set([secretText(random, 12)]),
      heldCoins: (userId, isAtTable) => this.rooms.heldCoins(userId, isAtTable),
    }
    this.api = new HttpApi(this.world, secret, {
      stage: 'prev',
      mshost: web,
      secret,
      server: { connect: [{ host: `ws://${host}`, port: ports.lobby }], gaming: [{ host: `ws://${host}` }] },
      AppContentUrl: `http://${web}/app-content-v2/21801/version.manifest`,
      HotUpdateUrlPrefix: `http://${web}/app-res/21801/$platform$/$version$`,
      // These settings replace all `tovi` settings of the app, so the app's own values are repeated here. The plug-in
      // "release" shows a picture in place of an ad.
      tovi: { ...tovi, plugins: [{ name: 'release', modules: ['ads'] }] },
    })
    this.servers = this.start()
  }

  get lobby(): Lobby {
    return this.servers.lobby
  }

  get rooms(): Rooms {
    return this.servers.rooms
  }

  request(request: ApiRequest): Promise<ApiReply> {
    return this.api.handle(request)
  }

  publish(offering: Offering): void {
    this.api.publish(offering)
  }

  /**
   * Sets the password of the account with this name and returns its id. If there is no such account, creates one with
   * items, letters and purchases, so that every screen has something to show.
   */
  addRegular(name: string, passwordDigest: string): number {
    let account = this.accounts.named(name)
    if (!account) {
      account = this.accounts.create({ account: name })
      makeRegular(account, this.options.clock.now())
    }
    this.accounts.setPassword(account, passwordDigest)
    return account.user.id
  }

  /** Restarts lobby and rooms. Connections and running hands are lost, accounts stay. */
  restart(): void {
    this.close()
    this.servers = this.start()
  }

  close(): void {
    this.lobby.close()
    this.rooms.close()
  }

  private start() {
    const { world, options } = this
    const tree = gameTree(options.ports.room)
    const { pace, tablePace, onTable } = options
    const makeTable: MakeGameTable = (host) => {
      const table = new CardTable(host, {
        pace: tablePace,
        onRecording: (hand) => this.recordings.add(recordingOf(hand)),
      })
      onTable?.(table)
      return table
    }
    const onBoxLog = this.recordings.addBox.bind(this.recordings)
    const rooms = new Rooms(world.around, world.accounts, { rooms: tree.rooms, makeTable, pace, onBoxLog })
    const effects = Object.entries(itemEffects).map(([id, effect]) => [
      id,
      (user: Parameters<typeof effect>[0]) => effect(user, unixTime(options.clock)),
    ])
    const content = { ...tree, itemEffects: Object.fromEntries(effects) }
    return { rooms, lobby: new Lobby(world.around, world.accounts, rooms, content) }
  }
}
