import type { UiComponent } from '../../platform/ui/component'
import type { GiveItem } from '../services/give-items'

export interface AlertOptions {
  /** The alert's heading: 提示 if it is missing. */
  title?: string
  /** 0: no button, 1: only agree, 2: refuse and agree. */
  buttonMod?: 0 | 1 | 2
  /** 0: the lines start at the left, 1: the lines are centred. */
  textAlignMod?: 0 | 1
  showCloseBtn?: boolean
  refuseButtonText?: string
  confirmButtonText?: string
  /** Adds a tick box with which the player can ask not to be asked again. */
  askDisturb?: boolean
  /** False leaves the alert open when a button is pressed. */
  autoClose?: boolean
}

/** Receives the player's answer. `alert` is null when the question was never shown, which counts as refused. */
export type AlertCallback = (alert: UiComponent | null, agreed: boolean, remember: boolean) => void

export interface RewardRecord {
  /** 0 for currencies. */
  itemId: number
  itemType: number
  itemNum: number
  icon: string
  itemName: string
}

export interface RewardOptions {
  fromScene?: string
  isFreeRewards?: boolean
  isAds?: boolean
  [more: string]: unknown
}

export interface ReliefOptions {
  minRoomScore?: number
  fromScene?: string
  roomId?: number
}

export interface RebateData {
  loseScore: number
  roomMode: number
  roomId: number
  gameId: number
}

export interface VersionInfo {
  appVersion: string
  hotVersion: string
  contentVersion: string
}

/** The arguments of `showWaiting`. Times are in milliseconds. */
type Waiting = [
  delay?: number,
  title?: string,
  timeout?: number,
  cancelCallback?: (() => void) | null,
  increase?: boolean,
  textChangeInterval?: number,
  source?: string,
]

/** The shell's side of `AppEmbedModule`, which documents the methods. */
export interface EmbedAdapter {
  openShop(page: string): boolean
  showToast(text: string, seconds: number): unknown
  showWaiting(...waiting: Waiting): unknown
  hideWaiting(source?: string): unknown
  showAlert(message: string, options?: AlertOptions, callback?: AlertCallback): unknown
  hideAlert?(message?: string): boolean
  getAlertMsg?(): string | null | undefined
  showRewards(rewards: RewardRecord[], options?: RewardOptions, fromScene?: string): boolean
  showReciveRewardsComp(rewards: RewardRecord[], options?: RewardOptions): boolean
  showRelief(options: ReliefOptions): boolean
  showRuleByMode(mode: number, gameId: number): boolean
  closeRule(gameId: number): boolean
  getHonoraryTitleComp(score: number): Promise<UiComponent | null>
  getAristocratLevelComp(level: number): Promise<UiComponent | null>
  getHeadFrameComp(itemId: number, scale: number): Promise<UiComponent | null>
  getDressUpItemUrl(itemId: number): string | null
  convertGivepkgToRewards(items: GiveItem[]): RewardRecord[]
  setInfinitePlayReplenishCount(count: number): boolean
  getActivityListComp(place: string, layout: unknown, gameId: number): Promise<UiComponent | null>
  setGreatRebateData(data: RebateData): unknown
  exchangeGameRoom(roomMode: number, gameId: number, lastRoomId: number): Promise<number>
  clearUpdateCache(silent: boolean): unknown
  getVersionInfo(): VersionInfo | null
  openCustomerService(options?: unknown): boolean
}

/**
 * Opens the shell's screens and overlays for the framework and the games, which can't import the shell. Until the shell
 * has registered its adapter, calls do nothing and return false, null, 0 or an empty list.
 */
export class AppEmbedModule {
  private static _instance: AppEmbedModule | undefined
  private _adapter: EmbedAdapter | null = null

  static get instance(): AppEmbedModule {
    AppEmbedModule._instance ??= new AppEmbedModule()
    return AppEmbedModule._instance
  }

  registAdapter(adapter: EmbedAdapter): void {
    this._adapter = adapter
  }

  /** `page` is "hpbean", "zb", "wealth", "ticket" for the exchange, or "" for the shop's first page. */
  openShop(page: string): boolean {
    return this._adapter?.openShop(page) ?? false
  }

  showToast(text: string, seconds = 2): void {
    this._adapter?.showToast(text, seconds)
  }

  showWaiting(...waiting: Waiting): void {
    this._adapter?.showWaiting(...waiting)
  }

  /** With `source`, ends only the wait that was begun with this source. Otherwise ends all waits. */
  hideWaiting(source?: string): void {
    this._adapter?.hideWaiting(source)
  }

  showAlert(message: string, options?: AlertOptions, callback?: AlertCallback): void {
    this._adapter?.showAlert(message, options, callback)
  }

  /**
   * Closes the alert with this message, or the visible alert when `message` is missing. Returns whether an alert was
   * closed.
   */
  hideAlertByTxt(message?: string): boolean {
    return this._adapter?.hideAlert?.(message) ?? false
  }

  get hasAlertMsgChannel(): boolean {
    return !!this._adapter?.getAlertMsg
  }

  getAlertMsg(): string | null {
    return this._adapter?.getAlertMsg?.() ?? null
  }

  showRules(text: string, title = '规则'): void {
    this.showAlert(text, { title, buttonMod: 0, showCloseBtn: true, textAlignMod: 0 })
  }

  showRewards(rewards: RewardRecord[], options?: RewardOptions, fromScene?: string): boolean {
    return this._adapter?.showRewards(rewards, options, fromScene) ?? false
  }

  showReciveRewardsComp(rewards: RewardRecord[], options?: RewardOptions): boolean {
    return this._adapter?.showReciveRewardsComp(rewards, options) ?? false
  }

  showRelief(options: ReliefOptions): boolean {
    return this._adapter?.showRelief(options) ?? false
  }

  showRuleByMode(mode = 0, gameId = 0): boolean {
    return this._adapter?.showRuleByMode(mode, gameId) ?? false
  }

  closeRule(gameId = 0): boolean {
    return this._adapter?.closeRule(gameId) ?? false
  }

  // The methods below build a component for the caller, who adds the component to his own screen.

  getHonoraryTitleComp(score: number): Promise<UiComponent | null> {
    return this._adapter?.getHonoraryTitleComp(score) ?? Promise.resolve(null)
  }

  getAristocratLevelComp(level: number): Promise<UiComponent | null> {
    return this._adapter?.getAristocratLevelComp(level) ?? Promise.resolve(null)
  }

  getHeadFrameComp(itemId: number, scale: number): Promise<UiComponent | null> {
    return this._adapter?.getHeadFrameComp(itemId, scale) ?? Promise.resolve(null)
  }

  /** `place` is "inGame" or "result". */
  getActivityListComp(place: string, layout: unknown, gameId: number): Promise<UiComponent | null> {
    return this._adapter?.getActivityListComp(place, layout, gameId) ?? Promise.resolve(null)
  }

  getDressUpItemUrl(itemId: number): string | null {
    return this._adapter?.getDressUpItemUrl(itemId) ?? null
  }

  convertGivepkgToRewards(items: GiveItem[]): RewardRecord[] {
    return this._adapter?.convertGivepkgToRewards(items) ?? []
  }

  setInfinitePlayReplenishCount(count: number): boolean {
    return this._adapter?.setInfinitePlayReplenishCount(count) ?? false
  }

  setGreatRebateData(data: RebateData): void {
    this._adapter?.setGreatRebateData(data)
  }

  /** Gives the id of another room of this mode (see `roomModeFor`), or 0 when there is none. */
  exchangeGameRoom(roomMode: number, gameId: number, lastRoomId: number): Promise<number> {
    return this._adapter?.exchangeGameRoom(roomMode, gameId, lastRoomId) ?? Promise.resolve(0)
  }

  /** Deletes the files of hot updates and restarts the app. Unless `silent`, the player is asked first. */
  clearUpdateCache(silent = true): void {
    this._adapter?.clearUpdateCache(silent)
  }

  getVersionInfo(): VersionInfo | null {
    return this._adapter?.getVersionInfo() ?? null
  }

  openCustomerService(options?: unknown): boolean {
    return this._adapter?.openCustomerService(options) ?? false
  }
}
