import { SIG_NAME } from '../../net/defs/sig-tag'
import type { PlazaErrorCode } from './enums'
import { normalizeServerList } from './helpers'

export * from './enums'
export * from './helpers'

/** The signals of the network sessions and of the game frame. */
export const SIG = SIG_NAME

/** What the app is. Written once at start-up from its configuration. */
export const define = {
  /** The main game, which everything falls back to that names no game. */
  GameId: 0,
  GameName: '',
  AppId: 0,
  AppName: '',
  Version: '0.0.0',
  EnginVersion: '0.0.0',
  Bundles: { fui: [] as string[], audio: [] as string[], spine: [] as string[], anim: [] as string[] },
  /** Folder and bundle of the JSON configurations; no bundle means the built-in resources. */
  Config: 'config',
  ConfigBundle: '',
  /** The games that can be entered, as texts. */
  GameIds: [] as string[],
  /** Below it lie the pictures that players uploaded. */
  customFaceUrl: '/user/customface',
  /** The writable folder of the operator's content, and where it is downloaded from. */
  AppContent: '',
  AppContentUrl: '',
}

export interface ConnectServer {
  host: string
  port: number
}

/** A room brings its own port. */
export interface GamingServer {
  host: string
}

/** The back end. Written once at start-up from the app's configuration. */
export const server = {
  /** Lobby servers, tried in turn. */
  connect: [] as ConnectServer[],
  gaming: [] as GamingServer[],
  /** "test" signs with the test secret. */
  stage: 'prod',
  /** The game tree that this app asks for. */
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
  /** Where downloads and static files lie; '' for where the app itself lies. */
  download = ''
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
  /** Followed by the app's id. */
  AudioSet: '_lmb_00',
  QuestGivenUp: '_lmb_01',
  LastRoomType: '_lmb_02',
  AvatarCache: '_lmb_03',
  BehalfCache: '_lmb_04',
  ProjManifest: '_lmb_05',
  DefaultAvatar: '_lmb_06',
} as const

export const AppConstant = {
  /** One unit of wealth counts as so many happy beans where a balance is held against a room's range. */
  WEALTH_HPBEAN_RATIO: 20,
  /** A room whose maximum is this has none. */
  MAX_ROOM_SCORE: 2100000000,
} as const

/** So many attempts in a row, then the player is asked. */
export const MAX_RECONNECT_NUM = 5
export const RECONNECT_ALERT_MSG = '网络不稳定，请检查网络后重新连接。'

/** Codes in the replies of the signed HTTP API. */
export const M_ERR_NONE = 200
export const M_ERR_UNCOMPLETE = 2006008

/** What asynchronous operations of the framework reject with. */
export class ZError extends Error {
  constructor(
    readonly code: PlazaErrorCode,
    /** The part that raised it. */
    readonly module: string,
    message: string,
  ) {
    super(message)
    this.name = 'ZError'
  }
}

export const isGameSupported = (gameId: number | string): boolean => define.GameIds.includes(String(gameId))
