import type { UiComponent } from '../../../platform/ui/component'
import type { UiList } from '../../../platform/ui/list'
import { sendEvent } from '../../core/fan-out'
import { sdk } from '../../core/ports'
import type { UserRecord } from '../../core/sdk-types'
import { endsLogin } from '../../http/ending'
import type { Reply } from '../../http/transport'
import { LOGIN_TYPE } from '../login-types'
import { accountName, isOwnAccount, usableAccounts } from '../saved-accounts'
import { createSdkObject } from '../screen-mount'
import { ToviUser } from '../tovi-user'
import { LoginScreen, reportClick } from './login-screen'

/** Pages (states) of the controller "arrow", which opens and closes the list of accounts. */
const OPEN = 0
const CLOSED = 1

/**
 * Pages (states) of the controller "delete", which each row of the list has. A tap on a row chooses the account only in
 * the state CHOOSING. In the state EDITING, the row shows a button that deletes the account.
 */
const EDITING = 0
const CHOOSING = 1

/** The greatest height of the open list; a longer list scrolls. */
const HIGHEST = 270

const firstChoice = (): UserRecord | undefined => {
  const last = ToviUser.instance.getLoginUser()
  return last && isOwnAccount(last) ? last : usableAccounts()[0]
}

/** Lets the player choose an account that has logged in on this device before. */
export class ToviLoginComp extends LoginScreen {
  static override readonly PACK_URL = 'ui://tovi/LoginComp'

  private selectedId = ''
  private editing = false

  private get list(): UiList {
    return this.getChild<UiList>('account_list')!
  }

  protected override open(): void {
    super.open(undefined)
    // The player may have logged in in another browser tab meanwhile, so load the accounts and their tokens again.
    ToviUser.instance.loadUsers()
    this.setPage('arrow', CLOSED)
    this.select(firstChoice())
    for (const user of ToviUser.instance.getSortedUsers().filter(isOwnAccount)) this.addAccount(user)
    this.addFoot()
    this.fitList()

    this.onPress('quick_login_btn', () => this.logIn())
    this.onPress('other_login_btn', () => {
      reportClick('其他登录方式')
      this.moveOn(sdk.ui.showPhoneLogin())
    })
    this.onPress('current_account_comp', () =>
      this.setPage('arrow', this.getController('arrow')?.selectedIndex === OPEN ? CLOSED : OPEN),
    )
  }

  private select(user: UserRecord | undefined): void {
    const id = String(user?.user_id ?? '')
    const button = this.getChild('quick_login_btn')!
    if (id !== this.selectedId && !button.enabled) {
      // Ignore the answer to a login with the account that was selected before.
      sdk.api.nextAttempt()
      button.enabled = true
    }
    this.selectedId = id
    this.getChild<UiComponent>('current_account_comp')?.setText('account_txt', accountName(user))
  }

  private addAccount(user: UserRecord): void {
    const item = this.list.addItem()
    item.setText('account_txt', accountName(user))
    item.onClick(() => {
      if (this.editing) return
      this.select(user)
      this.setPage('arrow', CLOSED)
    })
    item.getChild('delete_btn')?.onClick((touch) => {
      touch.stopPropagation()
      this.deleteAccount(user, item)
    })
    this.showEditing(item)
  }

  private addFoot(): void {
    const foot = this.list.addChild(createSdkObject('AccountItemFootComp'))
    const onPress = (button: string, action: string, run: () => void) =>
      foot.getChild(button)?.onClick((touch) => {
        touch.stopPropagation()
        sendEvent('tovi_enter_account_manage_page', { tovi_action: action })
        run()
      })
    onPress('add_new_account_btn', '添加', () => this.moveOn(sdk.ui.showPhoneLogin()))
    onPress('delete_account_btn', '删除', () => {
      this.editing = !this.editing
      for (const item of this.list.items) this.showEditing(item)
    })
    this.showEditing(foot)
  }

  private fitList(): void {
    this.list.resizeToFit()
    this.list.height = Math.min(this.list.height, HIGHEST)
  }

  private showEditing(item: UiComponent): void {
    item.setPage('delete', this.editing ? EDITING : CHOOSING)
    const button = item.getChild('delete_btn')
    if (button) button.visible = this.editing
  }

  private deleteAccount({ user_id }: UserRecord, item: UiComponent): void {
    ToviUser.instance.deleteUser(user_id)
    this.list.removeItem(item)
    this.fitList()
    const [first] = usableAccounts()
    if (!first) this.moveOn(sdk.ui.showPhoneLogin())
    else if (this.selectedId === String(user_id)) this.select(first)
  }

  /** Logs in with the refresh token that the last login has stored. */
  private logIn(): void {
    reportClick('快速登录')
    const user = this.selectedId ? ToviUser.instance.getUser(this.selectedId) : undefined
    const refresh_token = user?.refresh_token
    if (!user || !refresh_token) {
      const missing = user ? '该账号无登录凭证，请使用其他方式登录' : this.selectedId ? '账号不存在' : '请先选择账号'
      sdk.ui.showToast(missing)
      return
    }
    // Disable the button until the answer comes. A second tap would send the same refresh token again, and the server
    // accepts a refresh token only once.
    const button = this.getChild('quick_login_btn')!
    button.enabled = false
    sdk.api.nextAttempt()
    sdk.api.refreshOAuthToken(
      { refresh_token },
      this.reply((answer: Reply) => {
        const { code, msg, data } = answer
        if (code === 200 && data) {
          sdk.api.notifyLoginSuccess({ ...user, ...(data as Partial<UserRecord>) }, LOGIN_TYPE.refresh)
          this.dispose()
          return
        }
        button.enabled = true
        if (endsLogin(answer)) sdk.ui.showToast('登录已过期，请使用其他方式登录')
        else this.tellFailure(code, msg)
      }),
    )
  }
}
