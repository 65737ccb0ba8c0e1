/*
 * Takes the player from the start of the app to the login. `onUiLoad` starts the app check and the
 * content update side by side; the loaded configuration then starts the hot update, and after that
 * the ticker fills the bar. The login page opens when the bar is full and the quests are loaded,
 * whichever comes last, and from there the login starts by itself or by a press. Failed downloads
 * are recorded but don't stop this path. `ShareDataMgr` keeps `loadingLoaded` and `newerApp`
 * beyond the life of the screen, so a screen opened after a logout skips the loading.
 */
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { audio } from '../../framework/managers/audio'
import { configMgr } from '../../framework/managers/config-mgr'
import { logic } from '../../framework/states/logic'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { toast } from '../../framework/ui/tell'
import { wayWait } from '../../framework/ui/waits'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { storage } from '../../platform/engine/storage'
import { host } from '../../platform/host/host'
import { UiButton } from '../../platform/ui/button'
import { UiLoader } from '../../platform/ui/loader'
import { UiProgress } from '../../platform/ui/progress'
import { UiText } from '../../platform/ui/text'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../common/app-config-mgr'
import { tellFailedToOpen } from '../common/screens'
import { ShareDataMgr } from '../common/share-data-mgr'
import { UIEvents } from '../common/ui-events'
import { CrashDef, CrashErrorCode } from '../report/crash-def'
import { reportFault } from '../report/report-fault'
import { TraceLaunch } from '../report/trace-launch'
import type { AppManager } from '../start/app-manager'
import { showAgeNotice } from './age-notice'
import { offerRestart } from './config-failure'
import { hasConsent, keepAccount, keepConsent, lastAccount, mayLoginAlone, refuseAccount } from './consent'
import { EXTRACTED_VERSION_KEY, updateContent } from './content-update'
import { HotUpdateMgr } from './hot-update-mgr'
import { LoadingProgress, LoadingStep } from './loading-progress'
import { EProtocolAgreeStatus, openDocument, ProtocolComp } from './protocol-comp'
import { isFailure, VQHotUpdateInstanceEnum } from './vq-hot-update-defs'
import { vqHotUpdateManager } from './vq-hot-update-manager'

/**
 * `Logging` falls back to `None` when a login is reset or given up, while `Success` stays. The
 * automatic login starts only from `None`.
 */
enum LoginStep {
  None = 0,
  Logging = 1,
  Success = 2,
}

export interface LoadingData {
  app: Pick<AppManager, 'clearHotUpdateCache' | 'preloadRemoteRes' | 'loadConfig' | 'restartGame'>
}

/** Pages (states) of the controller "loading": the screen shows either the login button or the progress bar. */
const LOGIN_PAGE = 0
const LOADING_PAGE = 1

/**
 * Milliseconds between two moves of the bar. Each move is also tweened over this time, so the bar
 * glides without a pause.
 */
const TICK = 200
const FORCED = 1

/**
 * The screen between the start of the app and the login: a progress bar for updates and loading, then the login page.
 */
export class LoadingComp extends FuiComp<LoadingData> {
  static readonly PACKS = ['fui/base', { bundle: 'loadingApp', path: 'fui/loadingApp' }]
  static readonly MAIN_PACK = 'loadingApp'
  static readonly MAIN_NAME = 'Main'
  static readonly EXTRACTED_VERSION_KEY = EXTRACTED_VERSION_KEY

  private readonly ui = this.parts({
    btn_login: UiButton,
    progressbar: UiProgress,
    bg: UiLoader,
    txt_ver: UiText,
    txt_info: UiText,
    txt_loadingtip: UiText,
  })

  private readonly shared = ShareDataMgr.instance
  private readonly progress = new LoadingProgress()
  private ticker = ''
  private loginStep = LoginStep.None
  private isLoaded = false
  private hasQuests = false
  private hasDownloadError = false

  protected override registEvents(): void {
    this.listen(EVT.GameConfigLoaded, this.onConfigLoaded)
    // The step stays at `ContentUpdate` after this failure, so the bar stops at 30 and the login
    // page stays closed.
    this.listen(EVT.GameConfigLoadFail, () => offerRestart(this.createData.app))
    this.listen(EVT.QuestTmplLoaded, this.onQuestsLoaded)
    this.listen(EVT.PlazaInited, this.onLoggedIn)
    this.listen(EVT.LoginReset, this.resetLogin)
    this.listen(EVT.LoginError, refuseAccount)

    this.onPress('btn_login', this.pressLogin)
    // The button has already changed when this runs, so `selected` is the player's new choice.
    this.onPress('btn_check', () => keepConsent(this.agreement?.selected === true))
    this.onPress('btn_service', () => AppEmbedModule.instance.openCustomerService())
    this.onPress('btn_repair', () => this.createData.app.clearHotUpdateCache(false))
    this.onPress('btn_age', () => showAgeNotice(channelName() === 'xiaomi' ? 16 : 18, '[LoadingComp]'))
    this.onPress('btn_agree', () => openDocument('useragreement'))
    this.onPress('btn_privacy', () => openDocument('privacy'))
  }

  /**
   * Skips a button that the layout doesn't have. `run.call(this)` is needed because methods such
   * as `pressLogin` are passed unbound.
   */
  private onPress(name: string, run: () => void): void {
    this.getChild(name)?.onClick(() => {
      audio.playEffect('fui_click')
      run.call(this)
    }, this)
  }

  private get agreement(): UiButton | null {
    return this.getChild('btn_check')
  }

  protected override onUiLoad(): void {
    const { shared } = this
    this.showStill()
    this.showFacts()
    this.setPage('loading', LOADING_PAGE)
    // Set the package with the button sounds again, because `audio.init` has reset it at the start of the app or after
    // a logout.
    audio.setAudioPackage('base', 'fui/base')
    // The page opens here without `openLoginPage`, so it doesn't wait for the quests and no
    // automatic login is scheduled.
    if (shared.loadingLoaded) {
      this.isLoaded = true
      this.setPage('loading', LOGIN_PAGE)
      logger.info('[LoadingComp] 切换账号，不自动登录')
      return
    }
    this.progress.enter(LoadingStep.Check)
    TraceLaunch.logDownloadStart()
    this.checkApp()
    this.ticker = this.schedule(TICK, () => this.tick())
    // Enters `ContentUpdate` before its first await, so the bar already stands at 5, the end of
    // `Check`, when the ticker first runs.
    this.updateContent()
    this.createData.app.preloadRemoteRes()
    setCrashUser()
  }

  /**
   * On OpenHarmony the background is a still picture. On other platforms a video or the scene's picture is seen through
   * the transparent screen.
   */
  private showStill(): void {
    const isStill = host.facts.platform === 'openharmony'
    this.ui.bg.visible = isStill
    if (!isStill) mvc.send(UIEvents.START_VIDEO)
  }

  private showService(): void {
    const service = this.getChild('btn_service')
    if (service) service.visible = Boolean(configMgr.appSwitch.customservice)
  }

  private showFacts(): void {
    const configs = AppConfigMgr.instance
    const channel = channelName()
    this.ui.progressbar.value = 0
    if (this.agreement) this.agreement.selected = hasConsent()
    this.showService()
    this.setPage('channel', 0)
    this.setPage('channel', channel)
    if (channel === 'xiaomi') this.ui.txt_info.setVar('age', '16')
    this.ui.txt_ver.setVars({
      AppVersion: configs.getAppVersion(),
      ResVersion: configs.getResVersion(),
      Patch: `(${configs.getHotVersionShort()})`,
      ConfigVersion: configs.getContentVersion(),
    })
  }

  /**
   * `isFull` is checked after the move and holds only in `LoadRes`. That step starts at 90 and
   * goes 92, 94, 96, 98, 100, so it takes five ticks, about a second.
   */
  private tick(): void {
    const { progress, ui } = this
    progress.tick()
    ui.progressbar.tweenTo(progress.current, TICK / 1000)
    ui.txt_loadingtip.text = progress.tip
    if (progress.isFull) this.finishLoading()
  }

  /**
   * Checks for a newer version of the app, without waiting for the answer. If the newer version is optional, the player
   * isn't logged in automatically. If the newer version is required, the player can't log in with this one.
   */
  private checkApp(): void {
    // Remembers whether the update was already known to be required, so that asking again from
    // `pressLogin` doesn't log the player out once more.
    const mustUpdate = this.shared.newerApp === 'forced'
    TOVI.Service.instance().checkUpdate({
      onCheckUpdateSuccess: (method) => {
        // Null or undefined leaves `newerApp` as it was, 0 gives 'offered' and 1 gives 'forced'.
        if (method != null) this.shared.newerApp = method === FORCED ? 'forced' : 'offered'
        // The player may already be logged in, or be logging in, when this answer comes. Logs him out, because he must
        // install the update first.
        if (method === FORCED && this.isLoaded && !mustUpdate) logic.logout()
      },
      onCheckUpdateFailed: (code, message) => logger.warn('[LoadingComp] 检查应用更新失败: ', code, message),
      // An optional update that the player declines no longer blocks the automatic login. A
      // required one stays 'forced'.
      onCancel: () => {
        if (this.shared.newerApp === 'offered') this.shared.newerApp = 'none'
      },
    })
  }

  private async updateContent(): Promise<void> {
    this.progress.enter(LoadingStep.ContentUpdate)
    try {
      await updateContent(TraceLaunch.logCheckRemoteAssets, (message, assetId, percent) =>
        this.recordError('content_update', assetId, message, percent),
      )
    } catch (error) {
      logger.error('[LoadingComp] 内容更新失败', error)
    }
    if (this.isAlive) await this.createData.app.loadConfig()
  }

  private onConfigLoaded(): void {
    // Lets the event start the hot update only once, because `updateApp` moves to the next step
    // before its first await.
    if (this.progress.step !== LoadingStep.ContentUpdate) return
    AppConfigMgr.instance.dyncConfig()
    this.showService()
    this.updateApp()
  }

  private async updateApp(): Promise<void> {
    const name = VQHotUpdateInstanceEnum.BuildIn
    // The last known share goes into error reports as a whole percentage, 0.456 as 45.
    let share = 0
    const fail = (message: string) => this.recordError('hotupdate', name, message, Math.trunc(share * 100))
    this.progress.enter(LoadingStep.Hotupdate)
    TraceLaunch.logCheckRemoteAssets()
    try {
      const options = { timeoutMs: 10000, autoUpdate: true }
      const { updated, state } = await HotUpdateMgr.instance.checkBundle(name, options, (progress) => {
        // A download may still report progress after the timeout. Without this check, a share of
        // 0.5 would pull the bar back to 60 during `LoadRes`.
        if (this.progress.step !== LoadingStep.Hotupdate) return
        share = progress.progress
        this.progress.hotUpdate(share, progress.downloadedBytes, progress.totalBytes)
      })
      // Returns before `LoadRes`, so the bar can't fill and no login starts shortly before the
      // restart. The await stands inside the `try`, so errors from there are handled below as
      // well.
      if (updated && (await this.restartsWithUpdate())) return
      if (state === 'Timeout' || isFailure(state)) fail(state)
    } catch (error) {
      const message = `[LoadingComp] Hot update failed: ${(error as Error).message}`
      reportFault(CrashDef.xvRemoteFetchFail, CrashErrorCode.LoadingHotUpdateFail, message)
      fail(message)
    }
    this.progress.enter(LoadingStep.LoadRes)
    HotUpdateMgr.instance.preCheckBundles(['game202'])
  }

  /**
   * Restarts the app if the update demands a restart, and returns whether the app restarts. Without a restart, the app
   * uses the new files from its next start on.
   */
  private async restartsWithUpdate(): Promise<boolean> {
    const { version, restart } = AppConfigMgr.instance.getHotupdateTarget()
    storage.set('HotUpdateVersion', version)
    const { publishedVersion } = vqHotUpdateManager.getInstance(VQHotUpdateInstanceEnum.BuildIn)
    // `mayRestartFor` is asked only if the update demands a restart. The key joins both versions,
    // so that the same update, found again after the restart, doesn't restart the app over and
    // over.
    if (!restart || !(await vqHotUpdateManager.mayRestartFor(`${version} ${publishedVersion}`))) return false
    // `finishLoading` isn't reached on this path, so the end of the download is traced here.
    TraceLaunch.logDownloadEnd(true)
    clock.setTimeout(() => toast('更新完成,即将重启.'), 10)
    clock.setTimeout(() => vqHotUpdateManager.restartGame(), 600)
    return true
  }

  private recordError(stage: string, assetId: string, errorMessage: string, percentByBit: number): void {
    this.hasDownloadError = true
    TraceLaunch.logDownloadError(stage, { assetId, errorMessage, percentByBit })
  }

  /**
   * The ticker stops first, so that the next tick doesn't finish the loading a second time.
   */
  private finishLoading(): void {
    this.cancelSchedule(this.ticker)
    this.shared.loadingLoaded = true
    this.isLoaded = true
    TraceLaunch.logDownloadEnd(!this.hasDownloadError)
    this.openLoginPage()
  }

  private onQuestsLoaded(): void {
    this.hasQuests = true
    this.openLoginPage()
  }

  private openLoginPage(): void {
    // Of the two calls, one from the full bar and one from the quests, the earlier returns here.
    if (!this.isLoaded || !this.hasQuests) return
    this.setPage('loading', LOGIN_PAGE)
    if (this.shared.newerApp !== 'none') logger.info('[LoadingComp] 有新版本，不自动登录: ', this.shared.newerApp)
    else if (mayLoginAlone())
      this.scheduleOnce(300, () => {
        // During the 300 ms the player may have pressed the login button himself.
        if (this.loginStep === LoginStep.None) this.login(true)
      })
  }

  private pressLogin(): void {
    if (this.shared.newerApp === 'forced') {
      toast('应用版本过低，请先更新后再登录')
      // Offers the newer app again, because the player hasn't installed it.
      this.checkApp()
    } else if (hasConsent()) this.login(false)
    else this.askConsent()
  }

  private login(isAutomatic: boolean): void {
    // A required update may become known after the automatic login was scheduled, so this is
    // checked again.
    if (this.shared.newerApp === 'forced') return
    this.loginStep = LoginStep.Logging
    // Runs when the wait is given up: logs out at the service and lets `loginStep` go back to
    // `None`.
    const cancel = () => {
      TOVI.Service.instance().logout()
      this.resetLogin()
    }
    wayWait.begin({ patience: 8000, onGivenUp: cancel })
    logic.login(isAutomatic)
  }

  private resetLogin(): void {
    if (this.loginStep === LoginStep.Logging) this.loginStep = LoginStep.None
  }

  private onLoggedIn(): void {
    this.loginStep = LoginStep.Success
    // The account is kept first, because `setCrashUser` reads the last account.
    keepAccount()
    setCrashUser()
  }

  /**
   * `pressLogin` doesn't await this, so errors are handled here. Until the player agrees, no
   * consent is stored and no login starts.
   */
  private async askConsent(): Promise<void> {
    try {
      const dialog = await ProtocolComp.mountToRoot(false, { isModal: true, onlyOne: true })
      dialog.setAgreeCallback((answer) => {
        if (answer === EProtocolAgreeStatus.Agree) this.agree()
        else toast('请同意用户协议和隐私政策以继续使用')
      })
    } catch (error) {
      tellFailedToOpen('ProtocolComp', error, '[LoadingComp]')
    }
  }

  private agree(): void {
    keepConsent(true)
    if (this.agreement) this.agreement.selected = true
    this.login(false)
  }
}

/**
 * Lower case for the comparisons above; empty if the settings name no channel.
 */
const channelName = () => (AppConfigMgr.instance.getAppConfig().channel ?? '').toLowerCase()

function setCrashUser(): void {
  TOVI.Service.instance().setCrashUser({ id: lastAccount()?.uid ?? 'unknown' })
}
