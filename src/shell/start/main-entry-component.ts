import { CMD } from '../../framework/core/cmd'
import { GameStateCode } from '../../framework/core/enums'
import { EVT } from '../../framework/core/evt'
import type { EventPayloads, GameStateChange } from '../../framework/core/evt-payloads'
import { logger } from '../../framework/core/logger'
import type { ReplayContext } from '../../framework/services/replay-service'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { logic } from '../../framework/states/logic'
import { PlazaState } from '../../framework/states/plaza-state'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiPackageManager } from '../../framework/ui/fui-package-manager'
import { clearUiRoot } from '../../framework/ui/screen-change'
import { toast } from '../../framework/ui/tell'
import { wayWait } from '../../framework/ui/waits'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import type { Size } from '../../platform/base/geometry'
import { Component } from '../../platform/engine/component'
import type { Node } from '../../platform/engine/node'
import { DESIGN, STAGE_EVENT, stage } from '../../platform/engine/stage'
import { storage } from '../../platform/engine/storage'
import { ensureUiRoot } from '../../platform/ui/root'
import { BRIDGE_EVENT_PLATFORM_ON_SHOW } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../common/app-config-mgr'
import { AppEvent } from '../common/app-event'
import { loadScreen, openScreen } from '../common/screens'
import { ShareDataMgr } from '../common/share-data-mgr'
import { UIEvents } from '../common/ui-events'
import { Utils } from '../common/utils'
import { ResLoadingComp } from '../loading/res-loading-comp'
import { vqHotUpdateManager } from '../loading/vq-hot-update-manager'
import { AlertComp } from '../overlays/alert-comp'
import { type PlazaMessage, PlazaMessageMgr } from '../overlays/plaza-message-mgr'
import { AppManager } from './app-manager'
import { type EntryMode, enterGame, loadGamePrefab } from './game-loader'
import { showLandscape } from './landscape'
import { LoadingScene } from './loading-scene'
import { goBack } from './way-back'

const BACK_KEYS = ['Escape', 'GoBack', 'Backspace']

/** Milliseconds between a change of the app's state and the change of the screen, so that the screen doesn't flash. */
const SWITCH_DELAY = 50

/**
 * Seconds between two checks of the window's size. The checks run after the player has come back to the app, because
 * the size may still change for a moment.
 */
const REFIT_SECONDS = 0.1
/**
 * After the first check, the window's size is checked at most this many times more. The checks end earlier once the
 * size stays the same.
 */
const REFITS = 6

/** Starts the app, and shows the screen that belongs to the app's state. */
export class MainEntryComponet extends Component {
  /** When the app started, in milliseconds. */
  static appStartTs = 0
  override name = 'MainEntryComponet'

  private currentScene: Component | null = null
  private hallStands = false
  private gameNode: Node | null = null
  private gameState = GameStateCode.Plaza
  /** The last change of the app's state. If the state changes again while a game loads, the game isn't opened. */
  private lastChange: GameStateChange | null = null
  private refitsLeft = 0
  private lastSize: Size | null = null

  override onLoad(): void {
    MainEntryComponet.appStartTs = clock.now()
    if (this.checkHotUpdateCache()) return
    vqHotUpdateManager.applyFinishedUpdate()
    ensureUiRoot()
    // Loads the package of the first screen before everything else. Otherwise the first screen would appear only after
    // the hall's files have been loaded.
    FuiPackageManager.ensurePackages(['fui/base'])
    this.listen()
    AppManager.instance.init()
    this.onWindowResize()
    stage.on(STAGE_EVENT.resize, this.onWindowResize, this)
    stage.on(STAGE_EVENT.key, this.onKeyDown, this)
    mvc.on(BRIDGE_EVENT_PLATFORM_ON_SHOW, this.onPlatformShow, this)
    TOVI.Service.instance().addBackPressCallback(() => this.onBackPress())
  }

  /**
   * Subscribes to the bus before `AppManager` starts the app, because the app's state can change before the first
   * frame.
   */
  private listen(): void {
    FuiPackageManager.addWhitelist('hallBase')
    mvc.on(EVT.GameStateChange, this.onGameStateChange, this)
    mvc.on(EVT.UpdateAristocratInfo, this.onUpdateAristocratInfo, this)
    mvc.on(EVT.RoomInited, this.onRoomInited, this)
    mvc.on(EVT.GetFloatMsg, this.onGetFloatMsg, this)
    mvc.on(EVT.LoginOut, this.onLoginOut, this)
    mvc.on(UIEvents.EVENT_PLAZA_MESSAGE, this.onPlazaMessage, this)
    mvc.on(UIEvents.HALL_MAIN_ATTACHED, this.onHallMainAttached, this)
    mvc.on(AppEvent.WillRestart, this.clear, this)
  }

  override onDestroy(): void {
    mvc.offAll(this)
    stage.offAll(this)
  }

  /**
   * If the installed app is newer than its last hot update, deletes the updated files and restarts the app. Returns
   * whether the app restarts.
   */
  private checkHotUpdateCache(): boolean {
    const updated = storage.get('HotUpdateVersion')
    const version = AppConfigMgr.instance.getAppVersion()
    if (!updated || !version || Utils.compareVersion(version, updated) <= 0) return false
    AppManager.instance.clearHotUpdateCache(true)
    return true
  }

  private readonly onGameStateChange = (event: GameStateChange): void => {
    this.gameState = event.code
    this.lastChange = event
    this.screens[event.code](event)
  }

  private readonly screens: Record<GameStateCode, (event: GameStateChange) => void> = {
    [GameStateCode.Loading]: () => {
      ResLoadingComp.hide()
      this.later(() => {
        this.leaveScreen()
        this.showLandscape('login')
        this.currentScene = this.node.addComponent(LoadingScene)
        FuiPackageManager.flushPendingUnloads()
        PlazaMessageMgr.instance.setHallReady(false)
      })
    },

    [GameStateCode.Plaza]: () => {
      logger.info('[MainEntryComponent] EnterPlaza，', clock.now())
      mvc.send(UIEvents.STOP_VIDEO)
      ResLoadingComp.hide()
      this.later(() => {
        logger.info('[MainEntryComponent] Plaza commit，', clock.now())
        if (this.gameState === GameStateCode.Plaza) this.openHall()
      })
    },

    [GameStateCode.Wait]: ({ waitingText, increase, cancleCall }) => {
      this.showLandscape('hall')
      wayWait.begin({ text: waitingText, counts: increase, patience: 10000, onGivenUp: cancleCall })
      PlazaMessageMgr.instance.setHallReady(false)
    },

    [GameStateCode.Gaming]: ({ gameId = 0 }) => this.openGame(gameId, 'game'),
    [GameStateCode.Replaying]: ({ gameId = 0, replayCtx }) => this.openGame(gameId, 'replay', replayCtx),
  }

  /**
   * Returns to the hall if the player couldn't enter a room while the hall was still open below the waiting overlay. In
   * this case no change of the app's state leads back to the hall.
   */
  private onRoomInited(isInited: boolean): void {
    if (isInited || this.gameState !== GameStateCode.Wait || !PlazaState.sceneMounted) return
    this.gameState = GameStateCode.Plaza
    if (this.hallStands) PlazaMessageMgr.instance.setHallReady(true)
    else this.openHall()
  }

  private later(run: () => void): void {
    clock.setTimeout(() => this.isValid && run(), SWITCH_DELAY)
  }

  private async openHall(): Promise<void> {
    this.leaveScreen()
    this.showLandscape('hall')
    // Whether the app should still show the hall. The app's state may have changed while the hall was loading.
    const isHere = () => this.isValid && this.gameState === GameStateCode.Plaza && !this.currentScene
    try {
      const HallScene = await loadScreen('HallScene')
      if (isHere()) this.currentScene = this.node.addComponent(HallScene)
    } catch (error) {
      logger.error('[MainEntryComponent] 大厅加载失败', error)
      const retry = () => isHere() && this.openHall()
      if (isHere()) AppEmbedModule.instance.showAlert('大厅加载失败，请重试', { buttonMod: 1 }, retry)
    }
  }

  private openGame(gameId: number, mode: EntryMode, replayCtx?: ReplayContext): void {
    mvc.send(UIEvents.STOP_VIDEO)
    ShareDataMgr.instance.lastLeftPlazaReason = mode
    this.showLandscape('hall')
    PlazaMessageMgr.instance.setHallReady(false)
    this.loadGame(gameId, mode, replayCtx)
  }

  async loadGame(gameId: number, mode: EntryMode = 'game', replayCtx?: ReplayContext): Promise<void> {
    const { lastChange } = this
    const prefab = await loadGamePrefab(gameId, mode).catch((error) => {
      logger.error('[MainEntryComponent] 游戏预制体加载失败', gameId, error)
      return null
    })
    if (this.lastChange !== lastChange) {
      logger.warn('[MainEntryComponent] 游戏预制体到达时状态已变化，丢弃', gameId, this.gameState)
      return
    }
    ResLoadingComp.hide()
    if (prefab) this.leaveScreen()
    else wayWait.end()
    const game = prefab && enterGame(prefab, this.node, mode, replayCtx)
    if (game) {
      this.gameNode = game.node
      this.currentScene = game.entry
      FuiPackageManager.flushPendingUnloads()
    } else {
      toast('游戏加载失败，请重试')
      if (mode === 'replay') logic.handle(CMD.ExitReplay)
      else roomCtrl.exit()
    }
  }

  /** Removes everything that belongs to the last screen, and ends its waits. Alerts and toasts stay. */
  private leaveScreen(): void {
    wayWait.end()
    this.clear()
  }

  private clear(): void {
    clearUiRoot()
    if (this.currentScene?.isValid) this.currentScene.destroy()
    this.currentScene = null
    this.hallStands = false
    this.gameNode?.dispose()
    this.gameNode = null
  }

  private get background(): Node | null {
    return this.node.parent?.getChild('bg') ?? null
  }

  private showLandscape(name: 'login' | 'hall'): void {
    if (this.background) showLandscape(this.background, name)
  }

  private onWindowResize(): void {
    const { width, height } = stage.windowSize
    stage.fit = width / height > DESIGN.width / DESIGN.height ? 'height' : 'width'
    mvc.send(EVT.WinSizeChanged)
  }

  private onPlatformShow(): void {
    this.onWindowResize()
    this.refitsLeft = REFITS
    this.lastSize = null
    this.scheduleOnce(this.refit, REFIT_SECONDS)
  }

  private readonly refit = (): void => {
    const before = this.lastSize
    const size = stage.windowSize
    this.lastSize = size
    this.onWindowResize()
    const isStable = before?.width === size.width && before.height === size.height
    if (!isStable && this.refitsLeft-- > 0) this.scheduleOnce(this.refit, REFIT_SECONDS)
  }

  private onKeyDown(key: string): void {
    if (BACK_KEYS.includes(key)) this.onBackPress()
  }

  private onBackPress(): void {
    if (goBack()) return
    if (this.gameState === GameStateCode.Replaying) logic.handle(CMD.ExitReplay)
    else AppManager.instance.askToExit()
  }

  private onUpdateAristocratInfo(info: EventPayloads['UpdateAristocratInfo']): void {
    if (info.schemeId !== AppConfigMgr.instance.getAppConfig().aristocratSchemeId) return
    openScreen('AristocratScoreComp', (banner) => banner.updateAristocratInfo(info), false, { gate: false })
    AppManager.instance.initRelief()
  }

  private onPlazaMessage(message: PlazaMessage): void {
    openScreen('AristocratTrumpetComp', (marquee) => marquee.handlePlazaMessage(message), false, { gate: false })
  }

  private onGetFloatMsg(message: PlazaMessage): void {
    if (this.gameState !== GameStateCode.Gaming && this.gameState !== GameStateCode.Replaying)
      PlazaMessageMgr.instance.insertPlazaMsg(message)
  }

  private onLoginOut(): void {
    ShareDataMgr.instance.lastLeftPlazaReason = ''
    ShareDataMgr.instance.hallExitTime = 0
    ShareDataMgr.instance.lastRoomData = null
    PlazaMessageMgr.instance.release()
    AlertComp.refuseWaiting()
  }

  /** The hall covers the background, so the background is hidden after a moment. */
  private onHallMainAttached(): void {
    this.hallStands = true
    if (this.gameState !== GameStateCode.Plaza) return
    logger.info('[MainEntryComponent] HallMainAttached，', clock.now())
    PlazaMessageMgr.instance.setHallReady(true)
    this.scheduleOnce(this.hideBackground, 500)
  }

  private readonly hideBackground = (): void => {
    if (this.gameState === GameStateCode.Plaza && this.background) this.background.visible = false
  }
}
