/*
 * Collects a real name and an ID number and has the server verify them. Input is checked locally
 * first, and a mistake costs only a toast. Success runs the callback given to `open` and closes
 * the screen, a refusal leaves the form open for another try, and cancelling ends the login as
 * failed.
 */
import { sdk } from '../../core/ports'
import { ErrorCode } from '../../core/sdk-defs'
import { failureText } from '../../http/failure-text'
import { LOGIN_TYPE } from '../login-types'
import { ToviScreen } from '../tovi-screen'

const NAME = 'account_input_comp.name_input_txt'
const ID = 'id_input_comp.id_input_txt'

/** The form of an ID number: district, birthday and serial number. The server checks the rest. */
const RESIDENT_ID = /^[1-9]\d{5}(19|20)\d\d(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/

/**
 * Returns the first mistake, or an empty string if there is none. The pattern limits month and day
 * separately: 19901301 fails as a birthday, but 19900231 passes.
 */
const mistakeIn = (name: string, id: string): string => {
  if (!name) return '请输入姓名'
  if (!id) return '请输入身份证号'
  return RESIDENT_ID.test(id) ? '' : '身份证号格式不正确'
}

/** Asks for the player's real name and ID number, as the law demands. */
export class ToviRealNameComp extends ToviScreen<() => void> {
  static override readonly PACK_URL = 'ui://tovi/RealNameComp'

  protected override open(onSuccess: () => void): void {
    this.onPress('cancel_exit_btn', () => {
      this.dispose()
      sdk.api.notifyLoginFail(ErrorCode.AUTH_REAL_NAME_FAILED, '登录失败，获取实名信息失败。', LOGIN_TYPE.realName)
    })
    const submit = () => this.submit(onSuccess)
    this.onPress('real_name_btn', submit)
    for (const field of [NAME, ID]) this.getChild(field)?.on('submit', submit)
  }

  private submit(onSuccess: () => void): void {
    const button = this.getChild('real_name_btn')!
    // The disabled button also serves as the lock for the submit key, which would otherwise send
    // the form twice.
    if (!button.enabled) return
    const name = this.getChild(NAME)!.text.trim()
    const id = this.getChild(ID)!.text.trim()
    const mistake = mistakeIn(name, id)
    if (mistake) {
      sdk.ui.showToast(mistake)
      return
    }
    button.enabled = false
    sdk.api.submitRealName(name, id, {
      success: this.reply(() => {
        sdk.ui.showToast('实名认证成功')
        onSuccess()
        this.dispose()
      }),
      fail: this.reply((code: number, message: string) => {
        // Only a failure unlocks the form, because success closes it.
        button.enabled = true
        sdk.ui.showToast(failureText(code, message, '实名认证失败，请重试'))
      }),
    })
  }
}
