import { Emitter } from '../base/emitter'
import { STAGE_EVENT, stage } from '../engine/stage'

/** What the app can know of where it runs. */
export interface HostFacts {
  /** What the app is built for: the browser is "other", on a phone too. */
  platform: 'android' | 'ios' | 'macos' | 'openharmony' | 'other'
  /** The system beneath; "ohos" is OpenHarmony's older code. */
  os: 'windows' | 'ios' | 'android' | 'openharmony' | 'ohos' | 'other'
  osVersion: string
  /** As in "zh-CN". */
  language: string
  /** The version that the phone's app publishes; "" in a browser. */
  appVersion: string
  userAgent: string
  screen: { width: number; height: number }
  /** What the app was started with: the query of the page's address. */
  launchQuery: Record<string, string>
  /** Where others find the app: the page's address without its query; "" off the web. */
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
  /** With the network that there is now. */
  network: 'network',
  /** A script error that nobody caught: where, message, stack. */
  error: 'error',
} as const

/** What only the device can do; each does nothing by default. */
export interface HostActions {
  battery(): Promise<Battery>
  /** False when the device refuses. */
  copyText(text: string): Promise<boolean>
  openUrl(url: string): void
  /** Takes a parameter out of the page's address, so that a reload doesn't bring it again. */
  dropFromAddress(key: string): void
  /** Whether the operator's settings name other servers now than at the app's start. Only a new start finds them. */
  haveServersMoved(): Promise<boolean>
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

  /** The app has what it needs for a login, so the player can go on without what is still missing. */
  isUsable = false

  private shown = true
  private connection: Network = 'unknown'

  /** Whether the player can see the app. */
  get isShown(): boolean {
    return this.shown
  }

  get network(): Network {
    return this.connection
  }

  /** The device reports the app's coming and going here. */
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
