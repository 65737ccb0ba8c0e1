/*
 * Switches one window between three pages by the `tab` controller. `showInfoType` turns the
 * caller's key into a tab and decides whether the bank tab appears. Later tab changes arrive as
 * the controller's `changed` event and end in the same `showPage`. A page is created when it is
 * first shown and then kept, so going back to it only makes it visible again.
 */
import { mySelf } from '../../../framework/managers/my-self'
import type { FuiComp } from '../../../framework/ui/fui-comp'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { UiButton } from '../../../platform/ui/button'
import { UiObject } from '../../../platform/ui/object'
import { ShareDataMgr } from '../../../shell/common/share-data-mgr'
import { BASE_NUM } from './bank-split'
import { PROFILE_PACKS } from './packs'
import { UserInfoBankComp } from './user-info-bank-comp'
import { UserInfoDataComp } from './user-info-data-comp'
import { UserInfoPackageComp } from './user-info-package-comp'

/** The profile window, with a page each for the player's data, his backpack and his bank. */
export class UserInfoMainComp extends FuiWinComp {
  static readonly PACKS = PROFILE_PACKS
  static readonly MAIN_PACK = 'userInfo'
  static readonly MAIN_NAME = 'Main'

  private readonly ui = this.parts({ btn_close: UiButton, page: UiObject })
  private readonly pages = new Map<string, FuiComp>()

  protected override registEvents(): void {
    this.ui.btn_close.onClick(this.closeWin, this)
    this.getController('tab')?.on('changed', ({ selectedPage }) => this.showPage(selectedPage))
  }

  /** `key` is "package" for the backpack, "assetBank" or "bank" for the bank. Any other key opens the player's data. */
  showInfoType(key: string): void {
    const tab = key === 'package' ? key : key === 'assetBank' || key === 'bank' ? 'assetBank' : 'userCenter'
    const needsBank = mySelf.happybean > 2 * BASE_NUM || ShareDataMgr.instance.assetBankHbBalance > 0
    // A caller who asks for the bank gets its tab even if the player's coins and bank balance
    // wouldn't call for it.
    this.setPage('bank', needsBank || tab === 'assetBank' ? 'shown' : 'none')
    this.setPage('tab', tab)
    // Shows the page even if `setPage` raises no `changed` event. A second call does no harm,
    // because `pages` already holds the page.
    this.showPage(tab)
  }

  private showPage(tab: string): void {
    if (!this.pages.has(tab)) this.pages.set(tab, this.ui.page.addChild(this.createPage(tab)))
    for (const [name, page] of this.pages) page.visible = name === tab
  }

  private createPage(tab: string): FuiComp {
    if (tab === 'assetBank') return UserInfoBankComp.create({ onClose: () => this.closeWin() })
    return tab === 'package' ? UserInfoPackageComp.create() : UserInfoDataComp.create()
  }
}
