import { clock, type TimerId } from '../../../platform/base/clock'
import type { UiButton } from '../../../platform/ui/button'
import { sendEvent } from '../../core/fan-out'
import { sdk } from '../../core/ports'
import { failureText } from '../../http/failure-text'
import { outcome } from '../request-tracking'
import { withoutCountry } from '../screens/tovi-phone-login-comp'
import { UserNavigator } from './user-navigator'
import { UserPage } from './user-page'

const PHONE = 'phone_inputtxt_comp.phone_input_txt'
const CODE = 'sms_inputtxt_comp.sms_input_txt'
const SEND = 'sms_inputtxt_comp.send_sms_btn'
const COUNTDOWN_SECONDS = 60

/** Binds a phone number to the account. The player proves by an SMS code that the number is his. */
export class ToviBindMobileComp extends UserPage {
  static override readonly PACK_URL = 'ui://tovi/SecuritySafeBindMobileComp'

  private timer: TimerId = 0

  private get sendButton(): UiButton {
    return this.getChild<UiButton>(SEND)!
  }

  protected override load(): void {
    this.onPress(SEND, () => this.sendCode())
    this.getChild(PHONE)?.on('submit', () => this.sendCode())
    this.onPress('bind_btn', () => this.bind())
    this.getChild(CODE)?.on('submit', () => this.bind())
  }

  /**
   * The phone number in the input field. If the text is too short for a phone number, shows a message and returns "".
   */
  private phone(): string {
    const text = withoutCountry(this.getChild(PHONE)!.text)
    if (text.length >= 11) return text
    sdk.ui.showToast('请输入正确的手机号')
    return ''
  }

  private sendCode(): void {
    const phone_num = this.sendButton.enabled && this.phone()
    if (!phone_num) return
    this.sendButton.enabled = false
    sdk.api.verifyMobile({ phone_num }, ({ code, msg }) => {
      if (this.isDisposed) return
      sdk.ui.showToast(code === 200 ? '验证码已发送' : failureText(code, msg, '发送失败'))
      this.countDown(code === 200 ? COUNTDOWN_SECONDS : 0)
    })
  }

  private countDown(seconds: number): void {
    this.sendButton.title = seconds > 0 ? `${seconds}s` : '发送验证码'
    this.sendButton.enabled = seconds === 0
    if (seconds > 0) this.timer = clock.setTimeout(() => this.countDown(seconds - 1), 1000)
  }

  private bind(): void {
    const phone_num = !this.isWaiting && this.phone()
    if (!phone_num) return
    const sms_code = this.getChild(CODE)!.text
    if (!sms_code) {
      sdk.ui.showToast('请输入验证码')
      return
    }
    const end = this.reply((isBound: boolean, failure: string) => {
      sdk.ui.showToast(isBound ? '绑定成功' : failure)
      if (isBound) UserNavigator.instance.pop(true)
    })
    this.wait()
    sendEvent('tovi_send_bind_mobile_request')
    sdk.api.userBindMobile({ phone_num, sms_code }, (reply) => {
      sendEvent('tovi_receive_bind_mobile_request', outcome(reply))
      if (reply.code === 200) {
        end(true, '')
        return
      }
      // The phone may be bound in spite of the failure, because the answer to this attempt or to an earlier one may
      // have been lost. So ask which phone is bound.
      sdk.api.getUserBindMobile(({ code, data }) => {
        const otherwise = code === 200 ? '绑定失败' : '网络异常，请稍后重试'
        end(code === 200 && data === phone_num, failureText(reply.code, reply.msg, otherwise))
      })
    })
  }

  protected override onDisposed(): void {
    super.onDisposed()
    clock.clearTimeout(this.timer)
  }
}
