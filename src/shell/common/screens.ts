import { logger } from '../../framework/core/logger'
import { logic } from '../../framework/states/logic'
import type { CreateOptions, FuiComp, ScreenClass } from '../../framework/ui/fui-comp'
import { FuiGate } from '../../framework/ui/fui-gate'
import { FuiPackageManager } from '../../framework/ui/fui-package-manager'
import { screenNumber } from '../../framework/ui/screen-change'
import { tellNotLoaded } from '../../framework/ui/tell'
import type { HallActivityListComp } from '../../hall/main/bars/hall-activity-list-comp'
import type { HallScene } from '../../hall/main/hall-scene'
import type { GameRuleComp } from '../../hall/rooms/game-rule-comp'
import type { GameTreeHelper } from '../../hall/rooms/game-tree-helper'
import type { RoomMgr } from '../../hall/rooms/room-mgr'
import type { DressupMgr } from '../../hall/services/dress-up/dressup-mgr'
import type { HeadFrameComp } from '../../hall/services/dress-up/head-frame-comp'
import type { UserInfoMainComp } from '../../hall/services/profile/user-info-main-comp'
import type { PopupLoader } from '../../hall/services/relief/popup-loader'
import type { ReliefBaseComp } from '../../hall/services/relief/relief-base-comp'
import type { ReceiveRewardsComp } from '../../hall/services/rewards/receive-rewards-comp'
import type { ShopMainComp } from '../../hall/services/shop/shop-main-comp'
import type { ShopWinComp } from '../../hall/services/shop/shop-win-comp'
import type { HonoraryTitleComp } from '../../hall/services/titles/honorary-title-comp'
import type { AristocratComp } from '../../hall/services/vip/aristocrat-comp'
import type { AristocratLevelComp } from '../../hall/services/vip/aristocrat-level-comp'
import type { AristocratScoreComp } from '../../hall/services/vip/aristocrat-score-comp'
import type { AristocratTrumpetComp } from '../../hall/services/vip/aristocrat-trumpet-comp'
import { loadModule } from '../../platform/engine/modules'
import { keepPicturesOf } from '../../platform/engine/pictures'

/** The class of a screen that can be opened. `Members` are the methods that the shell calls on the open screen. */
type Screen<Members> = ScreenClass<FuiComp & Members> & Pick<typeof FuiComp, 'mountToRoot' | 'createAsync'>

/** The classes and functions of the hall and the player services that the shell uses. */
export interface Screens {
  HallScene: typeof HallScene
  GameRuleComp: typeof GameRuleComp
  HallActivityListComp: typeof HallActivityListComp
  roomMgr: RoomMgr
  GameTreeHelper: typeof GameTreeHelper

  ShopWinComp: typeof ShopWinComp
  ShopMainComp: typeof ShopMainComp
  ReceiveRewardsComp: typeof ReceiveRewardsComp
  ReliefMainComp: Screen<ReliefBaseComp>
  UserInfoMainComp: typeof UserInfoMainComp
  AristocratComp: typeof AristocratComp
  AristocratScoreComp: typeof AristocratScoreComp
  AristocratTrumpetComp: typeof AristocratTrumpetComp
  HonoraryTitleComp: typeof HonoraryTitleComp
  AristocratLevelComp: typeof AristocratLevelComp
  HeadFrameComp: typeof HeadFrameComp
  DressupMgr: typeof DressupMgr
  PopupLoader: typeof PopupLoader
}

type Name = keyof Screens

export type ScreenLoaders = { [Each in Name]: () => Promise<Screens[Each]> }

/**
 * The functions that load the screens. `scripts.ts` fills this table before the app starts, because the shell may not
 * import the hall.
 */
export const screens = {} as ScreenLoaders

const loaded: Partial<Screens> = {}

export async function loadScreen<Each extends Name>(name: Each): Promise<Screens[Each]> {
  const screen = loaded[name] ?? (await loadModule<Screens[Each]>(screens[name]))
  loaded[name] = screen
  return screen
}

/** Gives the screen if its code has been loaded, otherwise null. Unlike `loadScreen`, this function doesn't wait. */
export const loadedScreen = <Each extends Name>(name: Each): Screens[Each] | null => loaded[name] ?? null

/** The names of screens that can be opened on the UI root. */
type Openable = {
  [Each in Name]: Screens[Each] extends ScreenClass<infer View> ? (FuiComp extends View ? never : Each) : never
}[Name]
export type ViewOf<Each extends Openable> = InstanceType<Screens[Each]>

/**
 * Loads a screen's code and packages, so that the screen opens at once later. Failures are ignored: opening the screen
 * tries again.
 */
export async function preloadScreen(name: Openable): Promise<void> {
  const type = await loadScreen(name).catch(() => null)
  FuiPackageManager.releasePackages(await FuiPackageManager.ensurePackages(type?.PACKS ?? []))
}

/**
 * Creates a screen without showing it, and disposes it again. This measures the screen's texts, reads its drawings and
 * runs its code once, so that the first opening is as fast as later ones. Use this only for screens that change nothing
 * when they are created.
 */
export async function rehearseScreen(name: Openable): Promise<void> {
  try {
    const type = (await loadScreen(name)) as Screen<object>
    const packs = await FuiPackageManager.ensurePackages(type.PACKS, { strict: true })
    const view = await type.createAsync({ gate: false }).finally(() => FuiPackageManager.releasePackages(packs))
    keepPicturesOf(view)
    view.dispose()
  } catch (error) {
    logger.warn(`${name}: 预加载失败`, error)
  }
}

export function tellFailedToOpen(name: string, error: unknown, owner = `${name}:`): void {
  logger.error(`${owner} 挂载 ${name} 失败`, error)
  tellNotLoaded()
}

/**
 * Opens a screen, unless it is already open, and calls `show` with it. Returns false if that fails, or if the player
 * has gone to another screen before the code was loaded. Taps are blocked while the screen loads, and the player is
 * told of a failure. With `gate: false`, taps aren't blocked and a failure is only logged, for screens that the app
 * opens by itself.
 */
export async function openScreen<Each extends Openable>(
  name: Each,
  show: (view: ViewOf<Each>) => void,
  fullScreen = false,
  options: CreateOptions = {},
): Promise<boolean> {
  // Opens nothing after a logout. The player may have logged out while the caller was waiting for a server or for an
  // answer to an alert.
  if (logic.isBeforeLogin) return false
  const screen = screenNumber()
  const isAwaited = options.gate !== false
  const isGated = isAwaited && FuiGate.acquire()
  try {
    const type = (await loadScreen(name).finally(() => isGated && FuiGate.release())) as Screen<object>
    // Doesn't open the screen if the player has gone to another one while the code was loading.
    if (screen !== screenNumber()) return false
    show((await type.mountToRoot(fullScreen, { onlyOne: true, ...options })) as ViewOf<Each>)
    return true
  } catch (error) {
    if (isAwaited) tellFailedToOpen(name, error)
    else logger.error(`${name}: 挂载 ${name} 失败`, error)
    return false
  }
}

/**
 * Creates a component, which the caller then adds to its own screen. Returns null if the component can't be created, or
 * if `show` returns false.
 */
export async function createScreen<Each extends Openable>(
  name: Each,
  failure: string,
  show: (view: ViewOf<Each>) => unknown,
): Promise<ViewOf<Each> | null> {
  try {
    const type = (await loadScreen(name)) as Screen<object>
    const view = (await type.createAsync()) as ViewOf<Each>
    if ((await show(view)) !== false) return view
    view.dispose()
  } catch (error) {
    logger.error(`${name}: ${failure}`, error)
  }
  return null
}
