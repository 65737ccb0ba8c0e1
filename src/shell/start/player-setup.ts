import { ResServiceEvent } from '../../framework/core/enums'
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import { monthCardMgr } from '../../framework/managers/month-card-mgr'
import { mySelf } from '../../framework/managers/my-self'
import { ActivityService } from '../../framework/services/activity-service'
import { Lifetime } from '../../framework/session/lifetime'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { mvc } from '../../net/core/mvc'
import { guarded } from '../../platform/base/errors'
import { AppConfigMgr } from '../common/app-config-mgr'
import { AppEvent } from '../common/app-event'
import { loadScreen } from '../common/screens'
import { ShareDataMgr } from '../common/share-data-mgr'
import { UIEvents } from '../common/ui-events'
import { CurrencyTraceSync } from './currency-trace-sync'

interface ReliefConfig {
  schemeId: number
  ruleId: number
  /** The rules for relief (free coins for a player who has hardly any) by VIP level, from level 1 on. */
  aristocratRuleIdGroup?: number[]
}

/** Prepares everything that belongs to the player, after each login to the lobby. */
export class PlayerSetup {
  private hasAskedMall = false
  /** Ends when the player logs out or logs in again. Code that is still loading at that moment isn't used. */
  private life = new Lifetime()

  run(): void {
    this.life.end()
    this.life = new Lifetime()
    this.life.on(EVT.LoginOut, () => this.life.end())
    this.hasAskedMall = false
    this.initMall()
    this.initPopup()
    this.initActivities()
    mvc.on(EVT.UserAssetBankBalanceResponse, this.keepBankBalance, this)
    plazaCtrl.getAssetBankBalance()
    monthCardMgr.requestUserMonthCards().catch((error) => logger.warn('[App-AppManager] 月卡加载失败', error))
    CurrencyTraceSync.init()
    // Loaded now, because `showRelief` reads the game tree without waiting.
    this.download('GameTreeHelper', () => loadScreen('GameTreeHelper'))
  }

  /** Loads code. If that fails, tries again as soon as another download succeeds or the hall opens. */
  private download<Code>(name: string, load: () => Promise<Code>, use: (code: Code) => void = () => {}): void {
    const { life } = this
    const again = () => this.download(name, load, use)
    load().then(life.guard(use), (error) => {
      logger.warn(`[App-AppManager] ${name} 加载失败`, error)
      life.first({ [ResServiceEvent.ResLoadSuccessd]: again, [UIEvents.HALL_MAIN_ATTACHED]: again })
    })
  }

  private initMall(): void {
    getService('MallService')?.initRecharges(AppConfigMgr.instance.getAllRecharges())
    const hasContent = !!getService('AppContentService')?.getMallInstances().length
    if (hasContent) this.askMall()
    else mvc.on(EVT.GameConfigLoaded, this.askMall, this)
  }

  private async askMall(): Promise<void> {
    if (this.hasAskedMall) return
    this.hasAskedMall = true
    const announce = () => mvc.send(AppEvent.MallDynDataReady)
    await getService('MallService')?.initMallDynData(announce)
    announce()
  }

  private initPopup(): void {
    const popups = getService('PopupService')
    popups?.loadFromAppContent()
    this.download(
      'PopupLoader',
      () => loadScreen('PopupLoader'),
      (loader) => popups && loader.loadPopups(popups),
    )
  }

  /**
   * Creates the activities that the configuration names. If their classes aren't loaded yet, first loads the script
   * that contains the classes of all activities.
   */
  private initActivities(): void {
    const names = (AppConfigMgr.instance.getActivitiesConfig() ?? [])
      .map(({ pluginName }) => pluginName)
      .filter(Boolean)
    const loadScript = async () => getService('ResService')?.loadBundle('activitiesScript')
    if (names.length === 0 || names.some((name) => ActivityService.has(name))) this.addActivities(names)
    else this.download('activitiesScript', loadScript, () => this.addActivities(names))
  }

  private addActivities(names: string[]): void {
    const unknown = names.filter((name) => !this.addActivity(name))
    if (unknown.length > 0) logger.warn('[App-AppManager] 未注册活动: ', unknown.join(', '))
    mvc.send(UIEvents.ACTIVITY_ENTRY_REFRESH, '')
  }

  private addActivity(name: string): boolean {
    const activity = ActivityService.has(name) ? ActivityService.createActivity(name) : null
    if (!activity) return false
    getService('ActivityService')?.addActivity(activity)
    guarded(`activity ${name}`, () => activity.preload(mySelf.UID))
    getService('PopupService')?.registerPopup(name, activity)
    return true
  }

  private keepBankBalance({ error, data }: { error: number; data: number }): void {
    if (error === 0) ShareDataMgr.instance.assetBankHbBalance = data
  }
}

/**
 * The rule for relief (free coins for a player who has hardly any) at a VIP level. At level 0, without VIP, the usual
 * rule holds.
 */
export function reliefRule({ ruleId, aristocratRuleIdGroup = [] }: ReliefConfig, vipLevel: number): number {
  return aristocratRuleIdGroup[Math.min(vipLevel, aristocratRuleIdGroup.length) - 1] ?? ruleId
}

/** The values for requesting relief, free coins for a player who has hardly any. Null if relief isn't configured. */
export function reliefTerms(): [schemeId: number, ruleId: number, aristocratSchemeId: number] | null {
  const config = configMgr.getConfig<ReliefConfig>('appRelief')
  if (!config) return null
  const { aristocratSchemeId = 0 } = AppConfigMgr.instance.getAppConfig()
  const vip = mySelf.getAristocratInfoById(aristocratSchemeId)
  return [config.schemeId, reliefRule(config, vip && !vip.isFrozen ? vip.level : 0), aristocratSchemeId]
}

export async function initRelief(): Promise<void> {
  const terms = reliefTerms()
  if (terms) await getService('ReliefService')?.initReliefInfo(...terms)
  else logger.warn('[App-AppManager] appRelief 配置缺失，跳过救济金初始化')
}
