import { Emitter } from '../base/emitter'
import { STAGE_EVENT, stage } from '../engine/stage'

/** What the app knows about the device and about its own start. */
export interface HostFacts {
  /** The system of the native app in which this app runs. Always "other" in a browser, even on a phone. */
  platform: 'android' | 'ios' | 'macos' | 'openharmony' | 'other'
  /** The device's operating system. "ohos" is an older name of OpenHarmony. */
  os: 'windows' | 'ios' | 'android' | 'openharmony' | 'ohos' | 'other'
  osVersion: string
  /** As in "zh-CN". */
  language: string
  /** The version of the native app; "" in a browser. */
  appVersion: string
  userAgent: string
  screen: { width: number; height: number }
  /** The query of the page's address when the app was started. */
  launchQuery: Record<string, string>
  /** The page's address without its query, for links to the app; "" outside a browser. */
  address: string
}

export type Network = 'none' | 'wifi' | 'mobile' | 'unknown'

export interface Battery {
  /** Percent. */
  level: number
  isCharging: boolean
}

export const HOST_EVENT = {
  show: 'show',
  hide: 'hide',
  /** The network has changed. Passes the new `Network`. */
  network: 'network',
  /** A script error that nobody caught. Passes the place in the script, the message and the stack. */
  error: 'error',
  /** The browser hasn't opened a page, because that needs a tap. Passes a function that opens it, to call in a tap. */
  pageHeld: 'pageHeld',
} as const

/** The kind of server that the app can't reach: 'line' is the lobby or a room, 'web side' the HTTP API. */
export type LostServer = 'line' | 'web side'

/** Actions that only the device can carry out. By default they do nothing. */
export interface HostActions {
  battery(): Promise<Battery>
  /** False when the device refuses. */
  copyText(text: string): Promise<boolean>
  /** Opens a web page outside the app. Where this needs a tap, sends `HOST_EVENT.pageHeld`. */
  openUrl(url: string): void
  /** Removes a parameter from the page's address, so that the app doesn't get the parameter again after a reload. */
  dropFromAddress(key: string): void
  /** Whether the server that the app can't reach has another address or secret in the operator's latest settings. */
  haveServersMoved(lost: LostServer): Promise<boolean>
}

export class Host extends Emitter {
  facts: HostFacts = {
    platform: 'other',
    os: 'other',
    osVersion: '',
    language: 'zh-CN',
    appVersion: '',
    userAgent: '',
    screen: { width: 0, height: 0 },
    launchQuery: {},
    address: '',
  }
  actions: HostActions = {
    battery: async () => ({ level: 100, isCharging: false }),
    copyText: async () => false,
    openUrl() {},
    dropFromAddress() {},
    haveServersMoved: async () => false,
  }

  /**
   * Whether the app has loaded all that a login needs. Until then, a player who declines to reload the page after a
   * failed download is asked again.
   */
  isReadyForLogin = false

  private shown = true
  private connection: Network = 'unknown'

  get isShown(): boolean {
    return this.shown
  }

  get network(): Network {
    return this.connection
  }

  /** Called when the player leaves the app for another one or comes back. */
  setShown(shown: boolean): void {
    if (shown === this.shown) return
    this.shown = shown
    stage.emit(shown ? STAGE_EVENT.show : STAGE_EVENT.hide)
    this.emit(shown ? HOST_EVENT.show : HOST_EVENT.hide)
  }

  setNetwork(network: Network): void {
    if (network === this.connection) return
    this.connection = network
    this.emit(HOST_EVENT.network, network)
  }
}

export const host = new Host()
