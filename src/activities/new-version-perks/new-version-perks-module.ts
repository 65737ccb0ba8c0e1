import { Severity } from '../../framework/core/enums'
import { logger } from '../../framework/core/logger'
import { serverNow } from '../../framework/core/server-time'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import { activeActivity } from '../../framework/services/activity-service'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { buyMallItem, mallItem, mallService } from '../../hall/common/purchase'
import { AppAds } from '../../shell/common/app-ads'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'
import { Utils } from '../../shell/common/utils'
import { CrashDef, CrashErrorCode } from '../../shell/report/crash-def'
import { reportFault } from '../../shell/report/report-fault'
import { CumulativeSignin } from '../shared/cumulative-signin'
import { MAX_DAY, matchWelfare, type UpdateLine, type Welfare } from './perks-rules'

export enum PerksState {
  NONE = 0,
  /** The app is getting the item that the player needs for the perks. */
  HAS_REWARD = 1,
  EFFECTED = 2,
  ENDED = 3,
}

interface Config {
  itemId?: number
  ruleContent?: string
  welfare?: Welfare[]
}

const config = () => configMgr.getConfig<Config>('newVersionPerks.newVersionPerksContent')

function onFault(step: string, reason: string): void {
  const [code, text] =
    step === '查询'
      ? [CrashErrorCode.NewVersionPerksRequestInfoFail, 'Request signin info']
      : [CrashErrorCode.NewVersionPerksDoSigninFail, 'Do signin']
  reportFault(CrashDef.xvNewVersionPerksFail, code, `[NewVersionPerks] ${text} failed: ${reason}`, Severity.Warning)
}

/**
 * The perks for this version of the app. They are chosen at the login and stay until the next login, even if the perks
 * expire meanwhile.
 */
let welfare: Welfare | undefined

/** Whether the mall has sold the item since the login. The lobby may send the item a little later. */
let isBought = false

export const NewVersionPerksModule = {
  signin: null as CumulativeSignin | null,

  init(): void {
    isBought = false
    if (!config()) logger.warn('[NewVersionPerks] Config not found!')
    const app = { version: AppConfigMgr.instance.getAppVersion(), channel: Utils.getChannel(), now: serverNow() }
    welfare = matchWelfare(config()?.welfare ?? [], app)
    if (!this.signin?.isCurrent || this.signin.classId !== welfare?.signId)
      this.signin = welfare?.signId ? new CumulativeSignin(welfare.signId, onFault) : null
    this.signin?.reload()
  },

  get itemId(): number {
    return config()?.itemId ?? 0
  },

  /**
   * Whether the player can use the perks. He needs an item for them. If he has never had this item, the app gets it for
   * him.
   */
  checkNewVersionPerks(): PerksState {
    const mall = mallService()
    if (!welfare || !mall || !mallItem(welfare.mallId)) return PerksState.NONE
    const { mallId } = welfare
    if (mySelf.getItem(this.itemId)?.isHold()[0]) return PerksState.EFFECTED
    // Without the mall's counters the app can't know whether the player has ever had the item. Until the counters
    // arrive, he has no perks.
    if (!mall.getMallDynData(mallId)) return PerksState.NONE
    if (!mall.getPurchasableTimes(mallId)[0]) return isBought ? PerksState.HAS_REWARD : PerksState.ENDED
    const scenes = { openScenes: '', buyScenes: '更新福利' }
    const order = { mallId, priceType: MallPriceType.Free, syncPkgFlag: true, scenes, silent: true }
    buyMallItem(order).then((bought) => {
      isBought ||= !!bought
    })
    return PerksState.HAS_REWARD
  },

  hasUnReceiveRewardsToday(): boolean {
    return !!this.signin && this.signin.total < MAX_DAY && !this.signin.isSignedToday
  },

  getRuleContent: (): string => config()?.ruleContent ?? '',

  getUpdateContent: (): UpdateLine[] =>
    (welfare?.updateContent ?? []).filter(
      ({ pluginName, isAd }) => (!pluginName || activeActivity(pluginName)) && (!isAd || AppAds.isSupportAd()),
    ),

  getTimeRange(): string {
    if (!this.itemId) return '不在活动期限内'
    return welfare?.endTime ? `活动截止: ${welfare.endTime}` : ''
  },
}
