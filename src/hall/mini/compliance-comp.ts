/*
 * Shows the window that asks for consent and passes the answer to one callback. Opening it reports
 * an event and preloads the protocol texts, which the two link buttons open while the window
 * stays. Both answer buttons end in `answer`, which reports, closes the window and then calls
 * back.
 */
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { UiButton } from '../../platform/ui/button'
import { TOVI } from '../../sdk/core/service'
import { EProtocolAgreeStatus } from '../../shell/loading/protocol-comp'
import { ProtocolTipComp } from '../../shell/loading/protocol-tip-comp'
import { MINI_PACK } from './pack'

type OnAnswer = (answer: EProtocolAgreeStatus) => void

const report = (event: string) => TOVI.Service.instance().dataEvent(event, {})

/**
 * Asks the player to accept the user agreement and the privacy policy. The window stays open until he accepts or
 * refuses.
 */
export class ComplianceComp extends FuiWinComp {
  static readonly PACKS = ['fui/base', MINI_PACK]
  static readonly MAIN_PACK = 'miniHall'
  static readonly MAIN_NAME = 'ComplianceComp'

  private readonly ui = this.parts({
    user_agreement_btn: UiButton,
    pricacy_btn: UiButton,
    agree_btn: UiButton,
    refuse_btn: UiButton,
  })
  private onAnswer: OnAnswer | null = null

  /**
   * Keeps one callback, so a second call replaces the first. Set it before the player can answer,
   * since an answer without a callback is only reported.
   */
  setAgreeCallback(callback: OnAnswer): void {
    this.onAnswer = callback
  }

  protected override bindUi(): void {
    const { ui } = this
    ui.user_agreement_btn.onClick(() => ProtocolTipComp.openProtocol('useragreement'))
    ui.pricacy_btn.onClick(() => ProtocolTipComp.openProtocol('privacy'))
    ui.agree_btn.onClick(() => this.answer(EProtocolAgreeStatus.Agree, 'c_agree_privacy_agreement'))
    ui.refuse_btn.onClick(() => this.answer(EProtocolAgreeStatus.Refuse, 'c_disagree_privacy_agreement'))
  }

  protected override onUiLoad(): void {
    report('tovi_popup_privacy_dialog')
    ProtocolTipComp.preloadProtocolTexts()
  }

  /**
   * Empty, so that a click on the mask beside the window doesn't count as an answer.
   */
  protected override onMaskClick(): void {}

  private answer(answer: EProtocolAgreeStatus, event: string): void {
    report(event)
    // Closes before calling back, so the callback runs after the window has been told to close.
    this.closeWin()
    this.onAnswer?.(answer)
  }
}
