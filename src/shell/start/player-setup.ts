import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import { monthCardMgr } from '../../framework/managers/month-card-mgr'
import { mySelf } from '../../framework/managers/my-self'
import { ActivityService } from '../../framework/services/activity-service'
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
  /** By VIP level, from 1 on. */
  aristocratRuleIdGroup?: number[]
}

/** Makes ready what belongs to the player, after each login to the lobby. */
export class PlayerSetup {
  private hasAskedMall = false

  run(): void {
    this.hasAskedMall = false
    this.initMall()
    this.initPopup()
    this.initActivities()
    mvc.on(EVT.UserAssetBankBalanceResponse, this.keepBankBalance, this)
    plazaCtrl.getAssetBankBalance()
    monthCardMgr.requestUserMonthCards().catch((error) => logger.warn('[App-AppManager] 月卡加载失败', error))
    CurrencyTraceSync.init()
    // Relief is decided by the game tree, at once.
    loadScreen('GameTreeHelper')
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
    await getService('MallService')?.initMallDynData()
    mvc.send(AppEvent.MallDynDataReady)
  }

  private async initPopup(): Promise<void> {
    const popups = getService('PopupService')
    popups?.loadFromAppContent()
    const loader = await loadScreen('PopupLoader')
    if (popups) loader.loadPopups(popups)
  }

  /** One for each configured name. Their classes come with their script, which is loaded once. */
  private async initActivities(): Promise<void> {
    const names = (AppConfigMgr.instance.getActivitiesConfig() ?? [])
      .map(({ pluginName }) => pluginName)
      .filter(Boolean)
    const isKnown = (name: string) => ActivityService.has(name)
    const player = mySelf.UID
    if (names.length > 0 && !names.some(isKnown)) {
      try {
        await getService('ResService')?.loadBundle('activitiesScript')
      } catch (error) {
        logger.warn('[App-AppManager] activitiesScript 加载失败', error)
      }
    }
    // Who has logged in meanwhile gets his own.
    if (mySelf.UID !== player) return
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

/** VIPs have rules of their own, by their level. */
export function reliefRule({ ruleId, aristocratRuleIdGroup = [] }: ReliefConfig, vipLevel: number): number {
  return aristocratRuleIdGroup[Math.min(vipLevel, aristocratRuleIdGroup.length) - 1] ?? ruleId
}

/** What relief is asked for and claimed by; null without its configuration. */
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
