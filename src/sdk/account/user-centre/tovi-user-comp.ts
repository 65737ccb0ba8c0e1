/*
 * Fills the page once, from the logged-in user and from the configuration's labels. Without a
 * user, the name, the id and the copy button are left alone, but the labels and the switch button
 * still work.
 */
import type { UiList } from '../../../platform/ui/list'
import type { UiText } from '../../../platform/ui/text'
import { sdk } from '../../core/ports'
import type { UserCenterLabel, UserRecord } from '../../core/sdk-types'
import { ToviUser } from '../tovi-user'
import { UserNavigator } from './user-navigator'
import { UserPage } from './user-page'

/** The first page of the user centre: the player's name and id, and the buttons that open the other pages. */
export class ToviUserComp extends UserPage {
  static override readonly PACK_URL = 'ui://tovi/UserComp'

  protected override load(): void {
    const user = ToviUser.instance.getLoginUser()
    if (user) this.introduce(user)
    for (const entry of sdk.core.config.tovi?.config?.userCenterLabels ?? []) this.addEntry(entry)
    this.onPress('user_info_comp.switch_account_btn', () => this.logOut())
  }

  private introduce({ user_id, nick_name, username }: UserRecord): void {
    this.setText('user_info_comp.nick_name_txt', nick_name ?? username ?? '')
    this.getChild<UiText>('user_info_comp.id_txt')?.setVar('id', user_id)
    this.onPress('user_info_comp.copy_id_btn', () => this.copy(String(user_id), '编号已复制'))
  }

  private addEntry({ icon, name, page }: UserCenterLabel): void {
    const item = this.getChild<UiList>('label_list')!.addItem()
    item.icon = `ui://tovi/${icon}`
    item.setText('name_txt', name)
    // The displayed name decides here, not the page key: a label whose name lacks these characters
    // doesn't get the real-name state.
    if (name.includes('实名')) {
      item.setPage('kind', 'realName')
      item.setPage('real_name', ToviUser.instance.isRealName() ? 'verified' : 'unverified')
    }
    // `service` is no page of the navigator, so it is handled first. A label without a page stays
    // in the list, but a click on it does nothing.
    item.onClick(() => {
      if (page === 'service') sdk.ui.showCustomerService()
      else if (page) UserNavigator.instance.open(page)
    })
  }
}
