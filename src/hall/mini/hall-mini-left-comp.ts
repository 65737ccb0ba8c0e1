import { getService } from '../../framework/core/service-center'
import { UserInfoSyncHelper } from '../../framework/ui/user-info-sync-helper'
import { UiList } from '../../platform/ui/list'
import { HallLeftComp } from '../main/bars/hall-left-comp'
import { ROWS } from '../main/bars/slots'
import { ReferralMgr } from '../services/referral/referral-mgr'

/** Milliseconds for which a banner shows. */
const BANNER_TIME = 3000

/**
 * The hall's left column in the mini-game build of this app. It shows one banner after the other. The last banners
 * advertise other mini-games.
 */
export class HallMiniLeftComp extends HallLeftComp {
  private readonly own = this.parts({ listBannerIdx: UiList })

  protected override bindUi(): void {
    this.ui.listBanner.on('scrollEnd', () => this.scheduleNextBanner())
  }

  protected override get stack(): UiList[] {
    return [this.ui.listBanner, this.own.listBannerIdx, this.ui.list]
  }

  protected override loadBanners(): void {
    super.loadBanners()
    // Only a mini-game host can open other mini-games.
    if (UserInfoSyncHelper.isSupported()) this.addReferrals()
    const pages = this.ui.listBanner.numItems
    this.own.listBannerIdx.numItems = pages > 1 ? pages : 0
    this.scheduleNextBanner()
  }

  private addReferrals(): void {
    const all = getService('AppContentService')?.getReferrals()
    for (const referral of ReferralMgr.filterVisibleReferrals(all, true).sort(
      (a, b) => (a.sort ?? 0) - (b.sort ?? 0),
    )) {
      const banner = this.ui.listBanner.addItem()
      banner.icon = referral.banner_url ?? ''
      banner.onClick(() => ReferralMgr.instance.navigateTo(referral, ROWS.left.scene))
    }
  }

  private scheduleNextBanner(): void {
    const banners = this.ui.listBanner
    const dots = this.own.listBannerIdx.items
    for (const [page, dot] of dots.entries()) dot.setPage('cState', page === banners.page ? 0 : 1)
    this.cancelAllSchedules()
    if (dots.length > 0)
      this.scheduleOnce(BANNER_TIME, () => banners.scrollToPage((banners.page + 1) % dots.length, true))
  }
}
