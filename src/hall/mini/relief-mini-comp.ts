import { configMgr } from '../../framework/managers/config-mgr'
import { toast } from '../../framework/ui/tell'
import { AppAds } from '../../shell/common/app-ads'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'
import { MallUtils } from '../../shell/common/mall-utils'
import { ShareDataMgr } from '../../shell/common/share-data-mgr'
import { mallItem, timesLeft } from '../common/purchase'
import { claimAdItem, watchVideo } from '../common/rewarded-video'
import { popupLoader } from '../services/relief/popup-loader'
import { RELIEF_SCENE, ReliefBaseComp } from '../services/relief/relief-base-comp'
import { isShortOfCoins } from '../services/relief/standing'

/** The two looks of the button that claims the coins: for free, or for a video. */
const BUY_TYPE_FREE = 0
const BUY_TYPE_VIDEO = 1

const USED_UP = '今日救济金领取次数已达上限'
const VIDEO = { adScene: RELIEF_SCENE, closedText: '广告未完成，未获得奖励', errorText: '视频拉取失败，请稍后重试' }

const configuredId = (key: string) => configMgr.getConfig<number>(`miniRelief.${key}`) ?? 0

/**
 * The relief window in the mini-game build of this app. It gives coins to a player who has hardly any. The coins come
 * from two mall items, one for free and one for a video. Each item can be claimed a limited number of times a day.
 */
export class ReliefMiniComp extends ReliefBaseComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/miniRelief' }]
  static readonly MAIN_PACK = 'miniRelief'
  static readonly MAIN_NAME = 'Main'

  static getMallIds(): { free: number; video: number } {
    return AppAds.isSupportAd()
      ? { free: configuredId('adChannelFreeMallId'), video: configuredId('adChannelAdMallId') }
      : { free: configuredId('h5ChannelFreeMallId'), video: 0 }
  }

  static getAvailableCount(): number {
    const { free, video } = ReliefMiniComp.getMallIds()
    return timesLeft(free) + timesLeft(video)
  }

  /** The item that the player can claim next: the free one first, then the one for a video. */
  private get offer(): { mallId: number; isFree: boolean } {
    const { free, video } = ReliefMiniComp.getMallIds()
    const isFree = timesLeft(free) > 0
    return { mallId: isFree ? free : video, isFree }
  }

  protected checkReliefAvailable(): boolean {
    return isShortOfCoins()
  }

  protected initData(): void {
    this._reliefCgf = configMgr.getConfig('miniRelief.reliefGrade') ?? {}
    this._reliefDownGradeCgf = configMgr.getConfig('miniRelief.reliefDownGrade') ?? {}
    this._mallPrototypeAry = AppConfigMgr.instance.getShopMallItems('hpbean2')
  }

  protected override showFreeClaim(): void {
    super.showFreeClaim()
    this._btnReliefBuy.setPage('type', this.offer.isFree ? BUY_TYPE_FREE : BUY_TYPE_VIDEO)
  }

  protected getReliefRewardCount(): number {
    const item = mallItem(this.offer.mallId)
    return item ? MallUtils.getMainRewardCount(item) : 0
  }

  protected getTipText(): string {
    return `今日剩余${ReliefMiniComp.getAvailableCount()}次`
  }

  protected onBtnReliefBuyClick(): void {
    if (ShareDataMgr.instance.assetBankHbBalance > 0) {
      this.offerBank('保险箱有可用金币，不满足救济金领取条件。是否前往查看保险箱？', 'assetBank')
      return
    }
    const { mallId, isFree } = this.offer
    this.logClick('领取')
    // If the player has enough coins by now, the window closes. He may have got the coins from an earlier claim whose
    // answer was lost.
    if (!this.checkReliefAvailable()) this.closeRewarded()
    else if (mallId && !mallItem(mallId)) toast('救济金配置未就绪，请稍后再试')
    // The number of claims is checked before the video, so that the player doesn't watch one for nothing.
    else if (timesLeft(mallId) > 0) this.claim(mallId, isFree)
    else toast(USED_UP)
  }

  private async claim(mallId: number, isFree: boolean): Promise<void> {
    if (!isFree && !(await watchVideo(VIDEO))) return
    const bought = await claimAdItem({
      mallId,
      scenes: { openScenes: this._fromScene, rechargeJumpReason: '主动发起', buyScenes: RELIEF_SCENE },
      texts: { soldOut: USED_UP, refused: '领取失败，请重试' },
      onLate: () => this.closeRewarded(),
    })
    const kind = isFree ? { isFreeRewards: true } : { isAds: true }
    if (bought) this.showRewards(bought.rewards, { ...kind, fromScene: RELIEF_SCENE })
  }
}

export const MiniPopupLoader = popupLoader(ReliefMiniComp.getAvailableCount)
