import { define, normalizeServerList, server } from '../../framework/core/define'
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { getService, ServiceCenter } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import { ActivityService } from '../../framework/services/activity-service'
import { AppContentProvider } from '../../framework/services/app-content-provider'
import { AppContentService } from '../../framework/services/app-content-service'
import { CloudKVService } from '../../framework/services/cloud-kv-service'
import { DataStorageService } from '../../framework/services/data-storage-service'
import { MallService } from '../../framework/services/mall-service'
import { PopupService } from '../../framework/services/popup-service'
import { ReliefService } from '../../framework/services/relief-service'
import { ReplayService } from '../../framework/services/replay-service'
import { ResService } from '../../framework/services/res-service'
import { SessionStateService } from '../../framework/services/session-state-service'
import type { Question } from '../../framework/session/ask-player'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { app } from '../../framework/states/app'
import { logic } from '../../framework/states/logic'
import { type AlertOptions, AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiPackageManager } from '../../framework/ui/fui-package-manager'
import { askThen, toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { files } from '../../platform/engine/files'
import { stage } from '../../platform/engine/stage'
import { storage } from '../../platform/engine/storage'
import { isNative } from '../../platform/host/bridge'
import { HOST_EVENT, type HostFacts, host } from '../../platform/host/host'
import { BRIDGE_EVENT_PLATFORM_INIT_FAIL, BRIDGE_EVENT_PLATFORM_INIT_SUCCESS } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { setHost } from '../../sdk/http'
import { AppConfigMgr } from '../common/app-config-mgr'
import { AppEvent } from '../common/app-event'
import { ShareDataMgr } from '../common/share-data-mgr'
import { keepConsent } from '../loading/consent'
import { contentUpdater } from '../loading/content-update'
import { vqHotUpdateManager } from '../loading/vq-hot-update-manager'
import { CrashDef, CrashErrorCode } from '../report/crash-def'
import { CrashReportController } from '../report/crash-report-controller'
import { reportFault } from '../report/report-fault'
import { AppContentAdapter } from './app-content-adapter'
import { AppEmbedAdapter } from './app-embed-adapter'
import { checkGame, type GameCheckCallback } from './bundle-check'
import { initResolvers } from './condition-resolvers'
import { initFuiGateHint } from './gate-hint'
import { initRelief, PlayerSetup } from './player-setup'
import { checkUrlAccessible, preloadRemoteRes } from './remote-res'

/** The keys of the values that the shell keeps in the cloud for each player. */
export const CLOUD_KV_KEYS = { actCurrencyUpdateSkip: 'act_currency_update_skip' } as const
export const CLOUD_KV_CONFIG = { keys: Object.values(CLOUD_KV_KEYS) }

/** Starts the app, and handles failed logins, updates, restarts and the exit. */
export class AppManager {
  private static _instance: AppManager | undefined

  static get instance(): AppManager {
    AppManager._instance ??= new AppManager()
    return AppManager._instance
  }

  private readonly player = new PlayerSetup()
  private withdrawRefusal = () => {}

  /** Starts the app. The start continues after `init` has returned, and events on the bus report its steps. */
  init(): void {
    define.Config = ''
    define.AppContent = `${files.writablePath}appcontent`
    define.GameIds = ['0', '202', '230', '218', '232', '233']
    stage.frameRate = firstFrameRate(host.facts)
    for (const Each of [
      AppContentService,
      ResService,
      ActivityService,
      MallService,
      ReliefService,
      PopupService,
      DataStorageService,
      SessionStateService,
      ReplayService,
      CloudKVService,
    ])
      ServiceCenter.instance.register(new Each())
    this.doInit().catch((error) => {
      logger.error('[AppManager] doInit failed', error)
      const message = `[AppManager] doInit failed: ${(error as Error).message}`
      reportFault(CrashDef.xvAppManagerFail, CrashErrorCode.AppManagerInitFail, message)
    })
    this.hearScriptErrors()
    this.offerHeldPages()
  }

  private hearScriptErrors(): void {
    const reports = new CrashReportController()
    host.on(HOST_EVENT.error, (location: string, message: string, stack: string) =>
      reports.handleError({ location, message, stack, errorType: 'js', timestamp: clock.date() }),
    )
  }

  /** Asks for the tap without which the browser doesn't open a page, such as the page for a payment by link. */
  private offerHeldPages(): void {
    let withdraw = () => {}
    host.on(HOST_EVENT.pageHeld, (open: () => void) => {
      withdraw()
      const options: Question = { showCloseBtn: true, confirmButtonText: '打开' }
      withdraw = logic.life.ask('页面已准备好，请点击“打开”继续', options, (agreed) => agreed && open())
    })
    mvc.on(AppEvent.PaymentForgone, () => withdraw(), this)
  }

  private async doInit(): Promise<void> {
    await this.initBaseConfig()
    getService('CloudKVService')?.init(CLOUD_KV_CONFIG)
    AppEmbedModule.instance.registAdapter(new AppEmbedAdapter((silent) => this.clearHotUpdateCache(silent)))
    AppContentProvider.instance.registAdapter(new AppContentAdapter())
    initResolvers()
    AppConfigMgr.instance.initSwitch()
    initFuiGateHint()
    app.init()
    logic.init()
    mvc.on(BRIDGE_EVENT_PLATFORM_INIT_SUCCESS, this.onPlatformInitSuccess, this)
    mvc.on(BRIDGE_EVENT_PLATFORM_INIT_FAIL, this.onPlatformInitFail, this)
    mvc.on(EVT.LoginError, this.onLoginError, this)
    mvc.on(EVT.LoginSuccess, this.onLoginSuccess, this)
    mvc.on(EVT.PlazaInited, this.initRelief, this)
    // On a phone the SDK reads its settings itself, from the native app.
    await TOVI.Service.instance().init(isNative() ? undefined : AppConfigMgr.instance.getAppConfig())
  }

  private async initBaseConfig(): Promise<void> {
    const configs = AppConfigMgr.instance
    await configs.loadAppConfigs()
    const config = configs.getAppConfig()
    Object.assign(define, {
      AppId: config.appId ?? 0,
      GameId: config.gameId ?? 0,
      GameName: config.gameName ?? '',
      Version: configs.getAppVersion(),
      ConfigBundle: 'config',
      AppContentUrl: config.AppContentUrl ?? '',
      customFaceUrl: config.customFaceUrl ?? '',
    })
    const { secret = '' } = config
    Object.assign(server, {
      connect: normalizeServerList(config.server?.connect),
      gaming: normalizeServerList(config.server?.gaming),
      stage: config.stage ?? '',
      tree: config.tree ?? '',
      secret: { test: secret, prod: secret },
    })
    setHost(config.mshost ?? '')
    const resources = getService('ResService')
    resources?.addResConfigs(configs.getResConfig())
    resources?.setRemoteActive(isNative())
    resources?.setRemoteResUrlPrefix(`${configs.getHotUpdateUrl()}/assets`)
  }

  private onPlatformInitSuccess(): void {
    const service = TOVI.Service.instance()
    const { scene } = service.getLaunchOptions()
    const position = scene === undefined ? undefined : AppConfigMgr.instance.getSpmConfig()[scene]
    if (position) service.setSpm(position)
    service.setSharedProperties({ app_version: define.Version })
    this.start()
  }

  private onPlatformInitFail(): void {
    const options: AlertOptions = { buttonMod: 1, showCloseBtn: false, confirmButtonText: '重试' }
    AppEmbedModule.instance.showAlert('启动失败，请检查网络后重试', options, () => stage.restart())
  }

  start(): void {
    app.start()
    logic.start()
    ServiceCenter.instance.start()
    // `PlayerSetup` must handle each login after the services, because it asks the services for the player's data.
    mvc.on(EVT.LoginSuccess, this.player.run, this.player)
    FuiPackageManager.addWhitelist(['base', 'common'])
  }

  private onLoginSuccess(): void {
    this.withdrawRefusal()
    ShareDataMgr.instance.wasRefused = false
  }

  /**
   * Tells the player why his login has failed. He can try again or write to the customer service. If he writes, the app
   * goes back to the login page, because the hall is empty without the lobby's data.
   */
  private onLoginError(message = ''): void {
    const service = TOVI.Service.instance()
    const id = service.getUserInfo()?.user_id
    const text = /id/i.test(message) || !id ? message : `${message} ID: ${id}`
    const options: Question = {
      buttonMod: 2,
      textAlignMod: 1,
      refuseButtonText: '重试',
      confirmButtonText: '联系客服',
      notWhile: () => roomCtrl.isInGame,
    }
    this.withdrawRefusal()
    this.withdrawRefusal = logic.life.ask(text, options, (agreed) => {
      if (!agreed) return plazaCtrl.reLogin()
      ShareDataMgr.instance.wasRefused = true
      logic.logout()
      service.openService()
    })
  }

  /**
   * Asks the server for the player's relief, free coins for players who have hardly any. Called again when the player's
   * VIP level changes, because the rule for relief depends on the level.
   */
  initRelief(): void {
    initRelief()
  }

  /** Reads the configuration that the operator publishes. Its values replace the packaged ones. */
  loadConfig(): Promise<void> {
    return configMgr.loadConfigNative()
  }

  /**
   * Updates a game if needed. Returns true if an update has begun. Calls `callback` when the update ends, or at once if
   * the game is up to date. For a game that this build lacks, or that is being updated already, only tells the player.
   */
  checkGame(gameId: number, callback?: GameCheckCallback): boolean {
    return checkGame(gameId, callback)
  }

  checkUrlAccessible(url: string, timeoutMs?: number): Promise<boolean> {
    return checkUrlAccessible(url, timeoutMs)
  }

  preloadRemoteRes(): Promise<void> {
    return preloadRemoteRes()
  }

  /**
   * Deletes all hot updates and restarts the app with its packaged files. Unless `silent` is set, asks the player
   * first.
   */
  clearHotUpdateCache(silent = true): void {
    if (silent) {
      this.forgetUpdates()
      this.restartGame()
      return
    }
    const question = '确定要清除热更新缓存吗？清除后游戏将重启。'
    AppEmbedModule.instance.showAlert(question, { buttonMod: 2 }, (_alert, agreed) => {
      if (!agreed) return
      this.forgetUpdates()
      clock.setTimeout(() => toast('缓存已清除, 即将重启'), 50)
      clock.setTimeout(() => this.restartGame(), 500)
    })
  }

  private forgetUpdates(): void {
    storage.remove('HotUpdateVersion')
    files.removeDir(`${files.writablePath}hotupdate`)
    vqHotUpdateManager.clear()
    contentUpdater().forgetPlace()
  }

  /** Ends the app. The player is asked first, except on channels that let the app end its own process. */
  askToExit(): void {
    const service = TOVI.Service.instance()
    if (service.canKillAppProcess()) service.exit()
    else askThen('确定要退出游戏吗?', () => service.exit())
  }

  restartGame(): void {
    this.logout(false)
    vqHotUpdateManager.restartGame()
  }

  /**
   * With `full`, the player goes back to the login page. Without `full`, the app only tells the lobby that the player
   * logs out.
   */
  logout(full = true): void {
    keepConsent(false)
    if (full) logic.logout()
    else plazaCtrl.logout()
  }
}

/** The frame rate until `app.init` sets it to 60: 30 on old phones and on macOS, otherwise 60. */
function firstFrameRate({ platform, osVersion }: HostFacts): number {
  const version = Number.parseFloat(osVersion) || 0
  const isFast = {
    android: Math.floor(version) >= 8,
    ios: version >= 9,
    openharmony: true,
    macos: false,
    other: true,
  }[platform]
  return isFast ? 60 : 30
}
