/*
 * Opens the login by phone number and links it to the guest, password and channel logins. Actions
 * that start a login are wrapped by `ifAgreed`, which reads the consent box at the time of the
 * press. A valid number goes to `sendCode`, which stores it and moves on to the screen for the
 * code. The number and the consent are kept in storage, so both are filled in when the screen
 * opens again.
 */
import { storage } from '../../../platform/engine/storage'
import { host } from '../../../platform/host/host'
import type { UiButton } from '../../../platform/ui/button'
import type { UiComponent } from '../../../platform/ui/component'
import { sendEvent } from '../../core/fan-out'
import { storeValue } from '../../core/local-values'
import { sdk } from '../../core/ports'
import { usableAccounts } from '../saved-accounts'
import { canLogInBy, LoginScreen, reportClick } from './login-screen'

const APP_STORE = 'appstore'

const CHANNEL_LOGINS = { apple_login_btn: APP_STORE, wechat_little_btn: 'wechat', wechat_big_btn: 'wechat' }

export const NOT_SENT = '验证码发送失败，请稍后再试。'

/** Contacts and password managers write the country's code before a number. */
export const withoutCountry = (phone: string): string => phone.replace(/^86(?=1\d{10}$)/, '')

/**
 * Expects a number without the country's code: 8613800000000 has 13 characters and would fail, but
 * `withoutCountry` has made it 13800000000 before.
 */
const isPhoneNumber = (text: string): boolean => text.length === 11 && text.startsWith('1')

/** The login by phone number. Its buttons lead to all other ways to log in. */
export class ToviPhoneLoginComp extends LoginScreen<{ showBack?: boolean }> {
  static override readonly PACK_URL = 'ui://tovi/PhoneLoginComp'
  static readonly PROTOCOL_KEY = 'tovi_protocol_agreed'
  /**
   * The screen for the SMS code reads the number from this key when it logs in or requests another
   * code.
   */
  static readonly LAST_PHONE_KEY = 'tovi_last_phone'

  private get check(): UiButton {
    return this.getChild<UiButton>('protocol.check')!
  }

  protected override open(data: { showBack?: boolean }): void {
    super.open(data)
    // The back button leads to the saved accounts, so its page depends on whether a usable one
    // exists.
    this.setPage('back', usableAccounts().length > 0 ? 0 : 1)
    this.setPage('huaweiharmony', host.facts.platform === 'openharmony' ? 0 : 1)
    this.onPress('back_btn', () => this.moveOn(sdk.ui.showLoginMain()))

    const input = this.getChild('phone_num_input_comp.input_txt')!
    input.text = storage.get(ToviPhoneLoginComp.LAST_PHONE_KEY) ?? ''
    const next = this.ifAgreed(() => {
      reportClick('手机号登录下一步')
      this.sendCode(withoutCountry(input.text))
    })
    this.onPress('next_btn', next)
    input.on('submit', next)

    this.onPress(
      'guest_login_btn',
      this.ifAgreed(() => {
        reportClick('游客登录')
        // The trial prompt is only the fallback for when `startJVerifyLogin` returns a falsy
        // value.
        if (!sdk.api.startJVerifyLogin()) sdk.ui.showTrialPrompt()
      }),
    )
    this.onPress(
      'account_login_btn',
      this.ifAgreed(() => {
        reportClick('账号登录')
        this.moveOn(sdk.ui.showAccountLogin())
      }),
    )
    this.offerChannelLogins()
    this.offerAgreements()
  }

  private offerChannelLogins(): void {
    const channel = sdk.core.config.channel === APP_STORE ? 0 : 1
    this.getChild<UiComponent>('third_login_btn')?.setPage('channel', channel)
    // Page 1 needs at least one login to offer. The Apple login counts only on the channel
    // "appstore": if it is the sole login available, that channel gets page 1 and the others get
    // page 0.
    this.setPage('third', canLogInBy('wechat') || (channel === 0 && canLogInBy(APP_STORE)) ? 1 : 0)
    for (const [name, by] of Object.entries(CHANNEL_LOGINS)) {
      const button = this.getChild(`third_login_btn.${name}`)
      // A button that the UI package lacks is skipped.
      if (!button) continue
      button.visible = canLogInBy(by)
      button.onClick(this.ifAgreed(() => sdk.core.doThirdLogin(by)))
    }
  }

  private offerAgreements(): void {
    this.check.selected = storage.get(ToviPhoneLoginComp.PROTOCOL_KEY) === '1'
    this.check.on('changed', () => {
      this.agree(this.check.selected)
      sendEvent(this.check.selected ? 'c_agree_privacy_agreement' : 'c_disagree_privacy_agreement')
    })
    // An answer given on an agreement's own page sets the same box and the same stored value as a
    // tap on the box.
    const answers = { onAccept: () => this.agree(true), onRefuse: () => this.agree(false) }
    this.onPress('protocol.user_protocol_btn', () => sdk.ui.showUserAgreement(answers))
    this.onPress('protocol.privacy_btn', () => sdk.ui.showPrivacyPolicy(answers))
    this.onPress('protocol.child_privacy_btn', () => sdk.ui.showChildrenPrivacyPolicy(answers))
  }

  /**
   * Keeps the box and the stored consent in step. `offerAgreements` ticks the box only for a
   * stored '1'.
   */
  private agree(agreed: boolean): void {
    this.check.selected = agreed
    storeValue(ToviPhoneLoginComp.PROTOCOL_KEY, agreed ? '1' : undefined)
  }

  /** Wraps the action of a button, so that the action runs only if the player has agreed to the terms. */
  private ifAgreed(run: () => void): () => void {
    return () => {
      if (this.isWaiting) return
      if (this.check.selected) {
        // Starts a new attempt before the action runs, so the answer to an earlier login can't
        // interfere with the one chosen now.
        sdk.api.nextAttempt()
        run()
      } else sdk.ui.showToast('请您阅读并同意用户服务协议和隐私政策和儿童隐私政策后，再登录游戏。')
    }
  }

  private sendCode(phone: string): void {
    if (!isPhoneNumber(phone)) {
      sdk.ui.showToast(phone ? '手机号输入有误。' : '手机号不能为空。')
      return
    }
    // While this wait lasts, `ifAgreed` ignores further presses, so one request for an SMS runs at
    // a time.
    this.wait()
    sdk.api.sendMobileSMS(
      { phone_num: phone },
      this.reply(({ code, msg }: { code: number; msg: string }) => {
        if (code !== 200) {
          this.tellFailure(code, msg, NOT_SENT)
          return
        }
        // Must come before the next screen opens, since that screen takes the number from storage.
        // A failed request leaves the previously stored number as it was.
        storeValue(ToviPhoneLoginComp.LAST_PHONE_KEY, phone)
        this.moveOn(sdk.ui.showVerificationCode(phone))
      }),
    )
  }
}
