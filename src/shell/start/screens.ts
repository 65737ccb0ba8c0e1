import { logger } from '../../framework/core/logger'
import type { PopupService } from '../../framework/services/popup-service'
import type { ReliefOptions, RewardOptions, RewardRecord } from '../../framework/ui/app-embed-module'
import type { CreateOptions, FuiComp, ScreenClass } from '../../framework/ui/fui-comp'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import type { RoomInfo } from '../../net/lobby/model/room-info'
import { machineWork } from '../../platform/base/clock'
import type { ZScene } from './z-scene'

/** A screen's class that can be opened, by what the shell calls on the open screen. */
type Screen<Members> = ScreenClass<FuiComp & Members> & Pick<typeof FuiComp, 'mountToRoot' | 'createAsync'>

interface Shop {
  refreshCurrency(): void
  showShopType(type: string): void
}

/** What the shell uses of the hall and the player services. */
export interface Screens {
  HallScene: new () => ZScene
  GameRuleComp: { show(playMethod?: number, gameId?: number): unknown; close(): void }
  HallActivityListComp: Screen<{ showActivities(place: string, layout: unknown, gameId: number): void }>
  roomMgr: {
    calculateFastStartRoom(
      root: GameTreeNode | null,
      gameId: number,
      options?: Record<string, unknown>,
    ): Promise<GameTreeNode | null>
    getRawRoomInfo(node: GameTreeNode): RoomInfo | null
    queryFastStartGame(
      root: GameTreeNode | null,
      lastRoomId: number | null,
      gameId: number,
      options?: Record<string, unknown>,
      entry?: { fromScene?: string },
    ): Promise<number>
    enterRoom(roomId: number): unknown
  }
  GameTreeHelper: { getMainTreeNode(gameId?: number): GameTreeNode | null; getReliefBrokenLine(): number }

  ShopWinComp: Screen<Shop>
  ShopMainComp: Screen<Shop>
  ReceiveRewardsComp: Screen<{
    refreshCurrency(): void
    showRewards(rewards: RewardRecord[], options?: RewardOptions, fromScene?: string): void
    showReciveRewardsComp(rewards: RewardRecord[], options?: RewardOptions): void
  }>
  ReliefMainComp: Screen<{ show(options: ReliefOptions): void }>
  UserInfoMainComp: Screen<{ showInfoType(tab: string): void }>
  AristocratComp: Screen<{ showWithTaceData(data: { fromScene: string }): void }>
  AristocratScoreComp: Screen<{ updateAristocratInfo(info: unknown): void }>
  AristocratTrumpetComp: Screen<{ handlePlazaMessage(message: unknown): void }>
  HonoraryTitleComp: Screen<{ showHonoraryTitle(score: number): void }>
  AristocratLevelComp: Screen<{ showLevel(level: number): void }>
  HeadFrameComp: Screen<{ showHeadFrame(itemId: number, scale: number): Promise<boolean> }>
  DressupMgr: { readonly instance: { preload(): void } }
  PopupLoader: { loadPopups(service: PopupService): void }
}

type Name = keyof Screens

/** Loads each when it is needed, as in `HallScene: async () => (await import('../../hall/...')).HallScene`. */
export const screens: { [Each in Name]?: () => Promise<Screens[Each]> } = {}

const loaded: Partial<Screens> = {}

/** Null for one that the app doesn't have. */
export async function loadScreen<Each extends Name>(name: Each): Promise<Screens[Each] | null> {
  const load = screens[name]
  if (!loaded[name] && load) loaded[name] = await machineWork<Screens[Each]>(load())
  return loadedScreen(name)
}

/** For callers that can't wait: null as long as nobody has loaded it. */
export const loadedScreen = <Each extends Name>(name: Each): Screens[Each] | null => loaded[name] ?? null

/** Those that are opened on the UI root. */
type Openable = {
  [Each in Name]: Screens[Each] extends ScreenClass<infer View> ? (FuiComp extends View ? never : Each) : never
}[Name]
export type ViewOf<Each extends Openable> = InstanceType<Screens[Each]>

/** Opens a screen, once at a time, and tells it what to show. What can't be opened is only logged. */
export async function openScreen<Each extends Openable>(
  name: Each,
  show: (view: ViewOf<Each>) => void,
  fullScreen = false,
  options: CreateOptions = {},
): Promise<void> {
  try {
    const type = (await loadScreen(name)) as Screen<object> | null
    if (type) show((await type.mountToRoot(fullScreen, { onlyOne: true, ...options })) as ViewOf<Each>)
    else logger.warn(`[App-Screens] ${name} 不存在`)
  } catch (error) {
    logger.error(`${name}: 挂载 ${name} 失败`, error)
  }
}

/** Builds a part for the caller's own screen. Null when that fails, or when it has nothing to show. */
export async function createScreen<Each extends Openable>(
  name: Each,
  failure: string,
  show: (view: ViewOf<Each>) => unknown,
): Promise<ViewOf<Each> | null> {
  try {
    const type = (await loadScreen(name)) as Screen<object> | null
    const view = (await type?.createAsync()) as ViewOf<Each> | undefined
    if (!view) return null
    if ((await show(view)) !== false) return view
    view.dispose()
  } catch (error) {
    logger.error(`${name}: ${failure}`, error)
  }
  return null
}
