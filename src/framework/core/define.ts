import { SIG_NAME } from '../../net/defs/sig-tag'
import type { PlazaErrorCode } from './enums'
import { normalizeServerList } from './helpers'

export * from './enums'
export * from './helpers'

/** The signals of the network sessions and of the game frame. */
export const SIG = SIG_NAME

/** The app's settings, which `AppManager` sets once at start-up from the app's configuration. */
export const define = {
  /** The id of the main game. Functions that are called without a game id use this game. */
  GameId: 0,
  GameName: '',
  AppId: 0,
  AppName: '',
  Version: '0.0.0',
  EnginVersion: '0.0.0',
  Bundles: { fui: [] as string[], audio: [] as string[], spine: [] as string[], anim: [] as string[] },
  /** The folder of the JSON configurations. */
  Config: 'config',
  /** The bundle that contains the folder `Config`; '' for the built-in resources. */
  ConfigBundle: '',
  /** The ids of the games that can be entered, as texts. */
  GameIds: [] as string[],
  /** The address of the folder with the pictures that players have uploaded. */
  customFaceUrl: '/user/customface',
  /** The folder on the device that holds the operator's content. */
  AppContent: '',
  /** The address from which the operator's content is downloaded. */
  AppContentUrl: '',
}

export interface ConnectServer {
  host: string
  port: number
}

/** A server on which rooms run. Its port comes with each room that the lobby lists. */
export interface GamingServer {
  host: string
}

/** The operator's servers, set once at start-up from the app's configuration. */
export const server = {
  /** Lobby servers, tried in turn. */
  connect: [] as ConnectServer[],
  gaming: [] as GamingServer[],
  /**
   * The operator's environment: "prod", "prev" or one for tests. The environment decides which server answers HTTP
   * requests, and which key of `secret` signs the requests.
   */
  stage: 'prod',
  /**
   * The client's id, which the app sends at each login. This id decides which games and rooms the lobby lists for the
   * app.
   */
  tree: '',
  /** Keys of the request signatures: never logged or shown. */
  secret: { test: '', prod: '' },
}

/** The configuration named "site", with which an operator can move the app to other servers. */
export interface SiteRecord {
  download?: string
  statics?: string
  server?: { connect?: ConnectServer | ConnectServer[]; gaming?: GamingServer | GamingServer[] }
}

export class SiteConfig {
  /** An address for downloads in the operator's configuration. The app doesn't use this address. */
  download = ''
  /** The address of static files, such as players' pictures; '' for the address of the app itself. */
  statics = ''

  init(config?: SiteRecord | null): void {
    if (!config) return
    this.download = config.download ?? this.download
    this.statics = config.statics ?? this.statics
    const { connect, gaming } = config.server ?? {}
    if (connect) server.connect = normalizeServerList(connect)
    if (gaming) server.gaming = normalizeServerList(gaming)
  }
}

export const site = new SiteConfig()

/** Names under which the framework keeps values on the device. */
export const STGKEY = {
  /** On the device, the app's id is appended to this key. */
  AudioSet: '_lmb_00',
  QuestGivenUp: '_lmb_01',
  LastRoomType: '_lmb_02',
  AvatarCache: '_lmb_03',
  BehalfCache: '_lmb_04',
  ProjManifest: '_lmb_05',
  DefaultAvatar: '_lmb_06',
  TeamRoom: '_lmb_07',
} as const

export const AppConstant = {
  /** How many coins (`happybean`) one unit of the currency `wealth` (金蛋) is worth. */
  WEALTH_HPBEAN_RATIO: 20,
  /** How many coins a player may have at most in a room that sets no limit of its own. */
  MAX_ROOM_SCORE: 2100000000,
} as const

/** After this many failed attempts to reconnect in a row, an alert tells the player. The attempts go on meanwhile. */
export const MAX_RECONNECT_NUM = 5
export const RECONNECT_ALERT_MSG = '网络不稳定，请检查网络后重新连接。'

/** The code with which the HTTP API reports success. */
export const M_ERR_NONE = 200
/** The code with which the HTTP API refuses the reward of a quest that isn't complete. */
export const M_ERR_UNCOMPLETE = 2006008

/** The error with which asynchronous operations of the framework reject. */
export class ZError extends Error {
  constructor(
    readonly code: PlazaErrorCode,
    /** The module that throws the error. */
    readonly module: string,
    message: string,
  ) {
    super(message)
    this.name = 'ZError'
  }
}

export const isGameSupported = (gameId: number | string): boolean => define.GameIds.includes(String(gameId))
