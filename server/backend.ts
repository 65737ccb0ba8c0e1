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
import type { Surroundings } from './line'
import { Lobby } from './lobby'
import { Rooms } from './room'
import type { MakeGameTable } from './room/game-table'
import type { Pace } from './room/world'
import { memoryShelves, type Shelves } from './shelves'
import { CardTable, type CardTableOptions } from './table/card-table'
import { filed } from './table/recording'

export interface BackendOptions extends Surroundings {
  /** With which the app signs its calls. */
  secret: string
  /** Name or number of the machine, and where its servers listen. */
  host: string
  ports: { http: number; lobby: number; room: number }
  /** Where things are kept between starts; nowhere, unless told. */
  shelves?: Shelves
  pace?: Partial<Pace>
  tablePace?: CardTableOptions['pace']
  /** Is shown every table that is set up. */
  onTable?: (table: CardTable) => void
  /** Brings a code to the owner of a phone. */
  deliver(phone: string, code: string): void
  /** Checks passwords elsewhere than on this thread. */
  derive?: Derive
  /** Whether new players must give their real name first. */
  asksRealName?: boolean
}

/** The operator's servers in one: the web side, the lobby, the rooms. How they are reached is for others. */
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
      ...{ deliver, derive },
      prepare: (account) => {
        equip(account)
        // A hand that ends after midnight counts for the new day.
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
      ...{ around, accounts: this.accounts, recordings: this.recordings, host: web },
      giftCards: new Set([secretText(random, 12)]),
      heldCoins: (userId, isAtTable) => this.rooms.heldCoins(userId, isAtTable),
    }
    this.api = new HttpApi(this.world, secret, {
      ...{ stage: 'prev', mshost: web, secret },
      server: { connect: [{ host: `ws://${host}`, port: ports.lobby }], gaming: [{ host: `ws://${host}` }] },
      AppContentUrl: `http://${web}/app-content-v2/21801/version.manifest`,
      HotUpdateUrlPrefix: `http://${web}/app-res/21801/$platform$/$version$`,
      // The app takes each key whole. Its videos are the local ones.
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

  /** An account for the login by name, with something on every screen; one that is there only gets the password. Answers its id. */
  addRegular(name: string, passwordDigest: string): number {
    let account = this.accounts.named(name)
    if (!account) {
      account = this.accounts.create({ account: name })
      makeRegular(account, this.options.clock.now())
    }
    this.accounts.setPassword(account, passwordDigest)
    return account.user.id
  }

  /** Lobby and rooms begin anew: lines and hands are lost, players keep what is theirs. */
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
      const table = new CardTable(host, { pace: tablePace, onRecording: (hand) => this.recordings.add(filed(hand)) })
      onTable?.(table)
      return table
    }
    const onBoxLog = this.recordings.addBox.bind(this.recordings)
    const rooms = new Rooms(world.around, world.accounts, { rooms: tree.rooms, makeTable, pace, onBoxLog })
    const effects = Object.entries(itemEffects).map(([id, effect]) => [
      id,
      (user: Parameters<typeof effect>[0]) => effect(user, Math.floor(options.clock.now() / 1000)),
    ])
    const content = { ...tree, itemEffects: Object.fromEntries(effects) }
    return { rooms, lobby: new Lobby(world.around, world.accounts, rooms, content) }
  }
}
