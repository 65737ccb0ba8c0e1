import { clock, type TimerId } from '../../../platform/base/clock'
import { storage } from '../../../platform/engine/storage'
import type { UiComponent } from '../../../platform/ui/component'
import type { UiInput } from '../../../platform/ui/input-field'
import { sendEvent } from '../../core/fan-out'
import { sdk } from '../../core/ports'
import { failureText } from '../../http/failure-text'
import { type MobileLogin, NO_ACCOUNT } from '../screens'
import { LoginScreen, reportClick } from './login-screen'
import { NOT_SENT, ToviPhoneLoginComp } from './tovi-phone-login-comp'

const LENGTH = 6

/**
 * Pages (states) of the controller "state", which the box of each digit has. The next digit goes into the box that is
 * CURRENT.
 */
const IDLE = 0
const CURRENT = 1
/** Pages (states) of the controller "resend". The player can request another code only in the state READY. */
const WAITING = 0
const READY = 1

/** Asks for the code that the player has got by SMS. */
export class ToviVerificationCodeComp extends LoginScreen<{ phone: string }> {
  static override readonly PACK_URL = 'ui://tovi/VerificationCodeComp'
  static readonly COUNTDOWN_SECONDS = 90

  private boxes: (UiComponent | null)[] = []
  private timer: TimerId = 0

  private get input(): UiInput {
    return this.getChild<UiInput>('n15')!
  }

  protected override open(data: { phone: string }): void {
    super.open(data)
    this.setText('phone_txt', data?.phone || 'xxxxxxxxxxx')
    this.boxes = Array.from({ length: LENGTH }, (_, index) => this.getChild<UiComponent>(`code${index + 1}`))
    this.countDown()

    const { input } = this
    const show = () => this.showCode()
    input.on('changed', () => {
      show()
      if (input.text.length === LENGTH && !this.isWaiting) this.logIn()
    })
    input.on('focusIn', show)
    input.on('focusOut', show)
    input.focus()

    const press = () => {
      if (this.isWaiting) return
      reportClick('验证码登录')
      if (input.text.length === LENGTH) this.logIn()
      else sdk.ui.showToast('请输入 6 位验证码。')
    }
    input.on('submit', press)
    this.onPress('login_btn', press)
    this.onPress('valid_btn', () => input.focus())
    this.onPress('reGet', () => this.sendAgain())
    this.onPress('back_btn', () => this.moveOn(sdk.ui.showPhoneLogin()))
  }

  private showCode(): void {
    const { text, focused } = this.input
    for (const [index, box] of this.boxes.entries()) {
      box?.setText('txt', text[index] ?? '')
      box?.setPage('state', focused && index === text.length ? CURRENT : IDLE)
    }
  }

  private countDown(seconds = ToviVerificationCodeComp.COUNTDOWN_SECONDS): void {
    const isOver = seconds <= 0
    this.setText('count_down_txt', isOver ? '重新获取' : `(${seconds}s)`)
    this.setPage('resend', isOver ? READY : WAITING)
    this.getChild('reGet')!.touchable = isOver
    clock.clearTimeout(this.timer)
    if (!isOver) this.timer = clock.setTimeout(() => this.countDown(seconds - 1), 1000)
  }

  /**
   * The phone number to which the code was sent. If the number isn't stored, opens the phone login and returns null.
   */
  private phone(): string | null {
    const phone = storage.get(ToviPhoneLoginComp.LAST_PHONE_KEY)
    if (phone) return phone
    sdk.ui.showToast('手机号信息丢失，请重新输入。')
    this.moveOn(sdk.ui.showPhoneLogin())
    return null
  }

  private logIn(): void {
    const phone = this.phone()
    if (!phone) return
    sendEvent('tovi_carrier_verification')
    sdk.api.nextAttempt()
    this.wait({ showCancel: true, onCancel: () => sdk.api.nextAttempt() })
    sdk.api.mobileLogin(phone, this.input.text, {
      success: this.reply((mobileLoginData: MobileLogin) => {
        if (mobileLoginData.users?.length) this.moveOn(sdk.ui.showAccountSelect({ mobileLoginData, phoneNum: phone }))
        else {
          this.clear()
          sdk.ui.showToast(NO_ACCOUNT)
        }
      }),
      fail: this.reply((code: number, message: string) => {
        this.clear()
        this.tellFailure(code, message)
      }),
    })
  }

  private clear(): void {
    this.input.text = ''
    this.showCode()
    this.input.focus()
  }

  private sendAgain(): void {
    const phone = this.phone()
    if (!phone) return
    // Start the countdown before the server answers. During the countdown the player can't request another SMS.
    this.countDown()
    sdk.api.sendMobileSMS({ phone_num: phone }, ({ code, msg }) => {
      if (code === 200 || this.isDisposed) return
      this.countDown(0)
      // Don't call `tellFailure` here: it may restart the app while the player is typing the code of an earlier SMS.
      sdk.ui.showToast(failureText(code, msg, NOT_SENT))
    })
  }

  protected override onDisposed(): void {
    super.onDisposed()
    clock.clearTimeout(this.timer)
  }
}
