import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import { type Bought, buyMallItem, CLAIM_TEXTS, mallItem, mallService, timesLeft } from '../../hall/common/purchase'
import { MallUtils } from '../../shell/common/mall-utils'
import { CLOUD_KV_KEYS } from '../../shell/start/app-manager'

const SCENE = '货币升级'

const config = () => configMgr.getConfig<{ mallId?: number; cdTime?: number }>('currencyUpdate')
const mallId = () => config()?.mallId ?? 0
const cloud = () => getService('CloudKVService')

export const CurrencyUpdateModule = {
  /** True from the start of the animation until the window with the notice has closed. */
  isShowing: false,

  /** New players never see the notice, because they don't know the coins' old name. */
  initModule(): void {
    if (!config()) logger.warn('[CurrencyUpdate] 配置 currencyUpdate 未加载')
    if (mySelf.firstLogin) cloud()?.setValue(CLOUD_KV_KEYS.actCurrencyUpdateSkip, true)
  },

  /** False until the cloud has answered whether the player may see the notice. */
  isActive(): boolean {
    const key = CLOUD_KV_KEYS.actCurrencyUpdateSkip
    return mallId() > 0 && !!cloud()?.hasAnswer(key) && !cloud()?.getValue(key, false)
  },

  /** Whether the player has the gift. Null until the mall's counters have arrived. */
  isClaimed: (): boolean | null => (mallService()?.getMallDynData(mallId()) ? timesLeft(mallId()) <= 0 : null),

  /** Seconds until the button can be pressed, so that the player reads the notice. */
  getCdTime: (): number => config()?.cdTime ?? 5,

  getGoldCount(): number {
    const item = mallItem(mallId())
    return item ? MallUtils.getMainRewardCount(item) : 0
  },

  buy: (): Promise<Bought | null> =>
    buyMallItem({
      mallId: mallId(),
      syncPkgFlag: true,
      scenes: { openScenes: SCENE, rechargeJumpReason: '主动发起', buyScenes: SCENE },
      showRewards: { isFreeRewards: true, fromScene: SCENE },
      texts: { ...CLAIM_TEXTS, missing: '奖励配置异常', soldOut: '已达领取上限' },
    }),
}
