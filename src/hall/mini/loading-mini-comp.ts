/*
 * Takes the player from an empty progress bar to a finished login. Opening the screen starts two
 * things side by side: a timer that moves the bar, and the download of content followed by the
 * configuration. The result of the configuration comes back as an event, not as a return value.
 * Success stops the timer and schedules the login, while failure offers a restart. A reset or a
 * login that takes too long leads back to another login, and `isLoggingIn` keeps two attempts from
 * overlapping.
 */
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { audio } from '../../framework/managers/audio'
import { configMgr } from '../../framework/managers/config-mgr'
import { logic } from '../../framework/states/logic'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { wayWait } from '../../framework/ui/waits'
import { UiButton } from '../../platform/ui/button'
import { UiProgress } from '../../platform/ui/progress'
import { UiText } from '../../platform/ui/text'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'
import { ShareDataMgr } from '../../shell/common/share-data-mgr'
import { showAgeNotice } from '../../shell/loading/age-notice'
import { offerRestart } from '../../shell/loading/config-failure'
import { updateContent } from '../../shell/loading/content-update'
import { AppManager } from '../../shell/start/app-manager'

const TAG = '[LoadingMiniComp]'
const TICK = 100
/** Percentages between which the progress bar moves while the configuration loads. */
const [FIRST, LAST] = [20, 80]
const AGE = 16

const forgetCrashUser = () => TOVI.Service.instance().setCrashUser({ id: 'unknown' })

/**
 * The loading screen in the mini-game build of this app. It loads the configuration and logs the player in, and tries
 * again until both succeed.
 */
export class LoadingMiniComp extends FuiComp {
  static readonly PACKS = [
    'fui/base',
    { bundle: 'loadingApp', path: 'fui/loadingApp' },
    { bundle: 'loadingMini', path: 'fui/loadingMini' },
  ]
  static readonly MAIN_PACK = 'loadingMini'
  static readonly MAIN_NAME = 'Main'

  private readonly ui = this.parts({
    progressbar: UiProgress,
    txt_ver: UiText,
    txt_info: UiText,
    txt_loadingtip: UiText,
    btn_service: UiButton,
    btn_repair: UiButton,
    btn_age: UiButton,
  })
  private percent = FIRST
  private isLoggingIn = false
  /**
   * Is never set back, so that repeated failure events offer the restart only once while this
   * screen lives.
   */
  private hasToldFailure = false

  protected override bindUi(): void {
    this.ui.btn_service.onClick(() => AppEmbedModule.instance.openCustomerService())
    this.ui.btn_repair.onClick(() => AppManager.instance.clearHotUpdateCache(false))
    this.ui.btn_age.onClick(() => showAgeNotice(AGE, TAG))
  }

  protected override registEvents(): void {
    this.listen(EVT.GameConfigLoaded, this.onConfigLoaded)
    this.listen(EVT.GameConfigLoadFail, this.onConfigFailed)
    this.listen(EVT.LoginReset, this.tryAgain)
    this.listen(EVT.PlazaInited, () => {
      this.isLoggingIn = false
      forgetCrashUser()
    })
  }

  protected override onUiLoad(): void {
    this.setPage('loading', 'loading')
    this.ui.progressbar.value = 0
    this.ui.txt_loadingtip.text = '正在加载资源...'
    this.ui.txt_info.setVar('age', String(AGE))
    this.showFacts()
    audio.setAudioPackage('base', 'fui/base')
    forgetCrashUser()
    AppManager.instance.preloadRemoteRes()
    this.schedule(TICK, this.tick)
    this.loadConfig()
  }

  private showFacts(): void {
    const configs = AppConfigMgr.instance
    this.ui.btn_service.visible = Boolean(configMgr.appSwitch.customservice)
    this.ui.txt_ver.setVars({ AppVersion: configs.getAppVersion(), ConfigVersion: configs.getContentVersion() })
  }

  /**
   * Covers about 30 percent of the remaining way at each tick, but at least 2 points, and never
   * goes past LAST. From 20 the bar moves by 18 to 38, then by 13 to 51, then by 9 to 60. At 80
   * nothing is left, so it stands still until the configuration has arrived. Each tween lasts
   * exactly one tick, so that the moves join up.
   */
  private tick(): void {
    const left = LAST - this.percent
    this.percent += Math.min(left, Math.max(2, Math.ceil(0.3 * left)))
    this.ui.progressbar.tweenTo(this.percent, TICK / 1000)
  }

  /**
   * Downloads the operator's files with items, prices and settings, because in a browser no mini-game host provides
   * them.
   */
  private async loadConfig(): Promise<void> {
    const warn = (problem: unknown) => logger.warn(`${TAG} 内容更新失败`, problem)
    // A failed update is only logged, and the configuration is loaded all the same. The screen may
    // have closed during the wait, hence the check after it.
    await updateContent(() => {}, warn).catch(warn)
    if (this.isAlive) await AppManager.instance.loadConfig()
  }

  private onConfigLoaded(): void {
    AppConfigMgr.instance.dyncConfig()
    // The version and the customer service switch were first shown before the configuration was
    // loaded, so they are read again.
    this.showFacts()
    // Must come before the tween, or the next tick would pull the bar back to 80 or less. It must
    // also come before the login is scheduled, because it would cancel that too.
    this.cancelAllSchedules()
    this.ui.progressbar.tweenTo(100, TICK / 1000)
    this.ui.txt_loadingtip.text = '正在登录...'
    this.scheduleOnce(0, this.login)
  }

  private onConfigFailed(): void {
    if (this.hasToldFailure) return
    this.hasToldFailure = true
    offerRestart(AppManager.instance)
  }

  private login(): void {
    // Several triggers can schedule a login, for example a reset just after the wait was given up.
    // The first one to run sets the flag, and the others end here.
    if (this.isLoggingIn) return
    this.isLoggingIn = true
    wayWait.begin({ patience: 8000, onGivenUp: () => this.tryAgain() })
    logic.login(!ShareDataMgr.instance.wasRefused)
  }

  /** Logs in again by itself, because the loading screen has no button with which the player could do so. */
  private tryAgain(): void {
    // A reset can arrive while the configuration is still loading. Nothing is lost by ignoring it,
    // because `onConfigLoaded` schedules the login anyway.
    if (!configMgr.configReady) return
    this.isLoggingIn = false
    this.scheduleOnce(0, this.login)
  }
}
