import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import type { MallPrototype } from '../../framework/services/mall-prototype'
import type { ResConfigItem } from '../../framework/services/res-service'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { files } from '../../platform/engine/files'
import { host } from '../../platform/host/host'
import { CrashDef, CrashErrorCode } from '../report/crash-def'
import { reportFault } from '../report/report-fault'
import type { AppConfig, Award, DressupItem, HotUpdateTarget, RechargeItem } from './app-config-types'
import { AppSwitchTool, passes, type SwitchEntry } from './app-switch-tool'
import { Utils } from './utils'

export * from './app-config-types'
export { AppSwitchTool }

/**
 * The file with settings that the native app, or the web server of the app, provides. Each key in the file replaces the
 * same key of the packaged configuration. "@assets" means that hot updates can't change the file.
 */
const OVERRIDES = '@assets/config/appStatic.json'

const PLATFORMS: Record<string, string> = { ios: 'ios', android: 'android', openharmony: 'harmonyos-next' }

const configured = <T>(path: string): T | undefined => configMgr.getConfig<T>(path)

/** Gives access to all configuration: packaged settings, switches, versions and the game's own tables. */
export class AppConfigMgr {
  private static _instance: AppConfigMgr | undefined

  static get instance(): AppConfigMgr {
    AppConfigMgr._instance ??= new AppConfigMgr()
    return AppConfigMgr._instance
  }

  /** The contents of the folder "appconfig", by file name. */
  private readonly packaged = new Map<string, unknown>()
  private hotVersion = ''
  /**
   * The shop's items by category. `templates` is the mall's list from which `byCategory` was made. If the mall has
   * another list, `byCategory` is made again.
   */
  private shop: { templates: MallPrototype[]; byCategory: Map<string, MallPrototype[]> } | null = null

  async loadAppConfigs(): Promise<void> {
    const service = getService('ResService')
    for (const { name, json } of (await service?.loadDir('appconfig', 'json')) ?? [])
      this.packaged.set(name, json ?? {})
    this.applyOverrides()
  }

  // Replaces packaged settings by those in the file `OVERRIDES`. Logs only the names of these settings, because their
  // values may be secret.
  private applyOverrides(): void {
    try {
      const text = files.readText(OVERRIDES)
      if (text === null) {
        logger.info('[App-AppConfigMgr] 没有 appStatic.json，使用包内配置')
        return
      }
      const overrides: AppConfig = JSON.parse(text)
      this.packaged.set('appconfig', { ...this.getAppConfig(), ...overrides })
      logger.info('[App-AppConfigMgr] appStatic.json 覆盖配置项: ', Object.keys(overrides).join(', '))
    } catch (error) {
      // Reports only the name of the error, because its message may quote the file, which can contain secrets.
      const message = `[AppConfigMgr] Failed to load appStatic.json: ${(error as Error).name}`
      reportFault(CrashDef.xvAppManagerFail, CrashErrorCode.AppStaticJsonLoadFail, message)
    }
  }

  getAppConfig(): AppConfig {
    return this.asset('appconfig') ?? {}
  }
  /**
   * The analytics' names for the places from which the app can be opened. The keys are the scene codes that the host
   * reports.
   */
  getSpmConfig(): Record<string, string> {
    return this.asset('spmConfig') ?? {}
  }
  getResConfig(): ResConfigItem[] {
    return this.asset('resConfig') ?? []
  }
  getDressupConfig(): Record<string, DressupItem> {
    return this.asset<{ dressUp?: Record<string, DressupItem> }>('dressUp')?.dressUp ?? {}
  }

  private asset<T>(name: string): T | undefined {
    return this.packaged.get(name) as T | undefined
  }

  /**
   * Decides which switches are on. A switch turns a feature of the app on or off, under a condition. Must be called
   * when the channel is known, because conditions may depend on the channel.
   */
  initSwitch(): void {
    configMgr.appSwitch = AppSwitchTool.buildAppSwitch(this.asset<Record<string, SwitchEntry>>('appSwitch'))
    FuiComp.setGateEnabled(true)
  }

  /** Applies the operator's own values for the switches, which turn features of the app on and off. */
  dyncConfig(): void {
    const overrides = configMgr.getRemoteConfig<Record<string, unknown> | null>('app_verify', null)
    if (overrides) AppSwitchTool.overrideAppSwitch(configMgr.appSwitch, overrides)
  }

  getResVersion(): string {
    return this.getAppConfig().resVersion ?? ''
  }

  getAppVersion(): string {
    return host.facts.appVersion || this.getResVersion()
  }

  getBuiltinResVersion(): string {
    return this.getAppVersion()
  }

  /** The version of the last hot update, "0" if there was none. */
  getHotVersion(): string {
    const manifest = () => files.readText(`${files.writablePath}vq-hot-update/build-in.project.manifest`) ?? ''
    this.hotVersion ||= /"version"\s*:\s*"([^"]*)"/.exec(manifest())?.[1] || '0'
    return this.hotVersion
  }

  getHotVersionShort(): string {
    return this.getHotVersion().slice(0, 4)
  }

  getContentVersion(): string {
    try {
      return JSON.parse(files.readText(`${files.writablePath}appcontent/project.manifest`) ?? '{}').version ?? '0'
    } catch {
      return '0'
    }
  }

  /**
   * The web address of the updated files for `version`, which is by default the version that the operator wants the app
   * to have.
   */
  getHotUpdateUrl(version = this.getHotupdateTarget().version): string {
    return (this.getAppConfig().HotUpdateUrlPrefix ?? '')
      .replace('$platform$', PLATFORMS[host.facts.platform] ?? 'web')
      .replace('$version$', () => version)
  }

  /**
   * The first version in the operator's list that is meant for this app and isn't older than the app's packaged
   * resources.
   */
  getHotupdateTarget(): HotUpdateTarget {
    const builtin = this.getBuiltinResVersion()
    const targets = configMgr.getRemoteConfig<unknown>('app_hotupdate', null)
    for (const target of Array.isArray(targets) ? targets : []) {
      if (!passes(target?.condition)) continue
      const { version, restart = false } = target
      if (Utils.compareVersion(String(version), builtin) >= 0) return { version: String(version), restart }
      logger.warn(`[App-AppConfigMgr] 热更目标版本 ${version} 低于内置版本 ${builtin}，跳过`)
    }
    return { version: this.getResVersion(), restart: false }
  }

  get shopMallInstantId(): number | undefined {
    return configured('global.shopInstId')
  }
  getGlobalConfig<T = Record<string, unknown>>(): T | undefined {
    return configured('global')
  }
  getActivitiesConfig(): { pluginName: string; pluginId: number }[] | undefined {
    return configured('pluginName')
  }
  getPluginConfig<T>(name: string): T | undefined {
    return configured(`pluginlistEx.${name}`)
  }
  /** The configuration of the VIP levels, by level. */
  getAristocratConfig<T = Record<string, unknown>>(): T | undefined {
    return configured('aristocrat')
  }
  getNoviceConfig<T = Record<string, unknown>>(): T | undefined {
    return configured('noviceGlobal')
  }
  getRewards(): Award[] | undefined {
    return configured('rewards')
  }

  getShopMallItems(category: string): MallPrototype[] {
    const content = getService('AppContentService')
    if (!content) logger.warn('[App-AppConfigMgr] AppContentService 未注册')
    const templates = content?.getMallPrototypesByInstId(this.shopMallInstantId ?? 0) ?? []
    if (templates.length === 0) return []
    if (this.shop?.templates !== templates) this.shop = { templates, byCategory: categories(templates) }
    return this.shop.byCategory.get(category) ?? []
  }

  getRecharges(): RechargeItem[] {
    return sellable(configured('recharges.shopRecharges'))
  }

  /** All recharges, also those that the shop doesn't show. */
  getAllRecharges(): RechargeItem[] {
    const hidden = configured<RechargeItem[]>('recharges.hideRecharge') ?? []
    return sellable([...hidden, ...(configured<RechargeItem[]>('recharges.shopRecharges') ?? [])])
  }

  getRewardsById(awardId: number): Award | undefined {
    const awards = this.getRewards() ?? []
    if (awards.length === 0) logger.warn('[App-AppConfigMgr] rewards 配置为空')
    const award = awards.find((each) => each.awardId === awardId)
    if (!award && awards.length > 0) logger.warn('[App-AppConfigMgr] 未找到指定 rewardId 的奖励', awardId)
    return award
  }

  /** Sets the names and icons of `rewards` to those that the configuration lists for the award `awardId`. */
  fixCommonRewards(awardId: number, rewards: RewardRecord[]): void {
    if (rewards.length === 0) return
    const content = this.getRewardsById(awardId)?.content ?? []
    if (content.length === 0) logger.warn('[App-AppConfigMgr] 奖励内容为空', awardId)
    for (const reward of rewards) {
      const own = content.findLast((item) => item.item_type === reward.itemType && item.item_id === reward.itemId)
      if (!own) continue
      reward.itemName = own.item_name
      reward.icon = own.pop_icon ? `ui://rewards/${own.pop_icon}` : Utils.getRewardIconImg(own.item_type, own.item_id)
    }
  }
}

function categories(templates: MallPrototype[]): Map<string, MallPrototype[]> {
  const byCategory = new Map<string, MallPrototype[]>()
  for (const template of [...templates].sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0))) {
    for (const category of template.taxonomy ?? []) {
      if (typeof category !== 'string' || !category) continue
      byCategory.set(category, [...(byCategory.get(category) ?? []), template])
    }
  }
  return byCategory
}

/** The recharges that the app's channel may sell, smallest amount first. */
function sellable(items: RechargeItem[] = []): RechargeItem[] {
  const channel = Utils.getChannel()
  return items.filter((item) => Utils.isChannelAllowed(channel, item.channels)).sort((a, b) => a.zbCount - b.zbCount)
}
