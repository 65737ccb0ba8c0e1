/*
 * Asks for consent in a dialog and opens the two documents it refers to. Whoever mounts the dialog
 * hands in a callback with `setAgreeCallback`; a press on agree, refuse or close goes through
 * `answer`, which passes the answer on and closes the dialog. Consent is neither stored nor
 * checked here, that is left to the callback.
 */
import { audio } from '../../framework/managers/audio'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../common/app-config-mgr'
import { type DocumentType, ProtocolTipComp } from './protocol-tip-comp'

export enum EProtocolAgreeStatus {
  Refuse = 0,
  Agree = 1,
}

type OnAnswer = (answer: EProtocolAgreeStatus) => void

/** Opens a document's web page, or the text that came with the app if the settings name no page. */
export function openDocument(type: DocumentType): void {
  const { userAgreementUrl, privacyPolicyUrl } = AppConfigMgr.instance.getAppConfig()
  const url = type === 'useragreement' ? userAgreementUrl : privacyPolicyUrl
  if (url) TOVI.Service.instance().openWebView(url)
  else ProtocolTipComp.openProtocol(type)
}

/** Asks whether the player agrees to the user agreement and the privacy policy. */
export class ProtocolComp extends FuiWinComp {
  static readonly PACKS = [
    'fui/base',
    { bundle: 'loadingApp', path: 'fui/loadingApp' },
    { bundle: 'hall', path: 'fui/common' },
  ]
  static readonly MAIN_PACK = 'loadingApp'
  static readonly MAIN_NAME = 'ProtocolCompt'

  private readonly ui = this.parts({
    comp_bg: UiComponent,
    btn_refuse: UiButton,
    btn_agree: UiButton,
    btn_agreement1: UiButton,
    btn_agreement2: UiButton,
    btn_privacy1: UiButton,
    btn_privacy2: UiButton,
  })
  /**
   * Null until `setAgreeCallback` is called. An answer given before that closes the dialog without
   * telling anyone.
   */
  private onAnswer: OnAnswer | null = null

  setAgreeCallback(callback: OnAnswer): void {
    this.onAnswer = callback
  }

  protected override registEvents(): void {
    const { ui } = this
    const refuse = () => this.answer(EProtocolAgreeStatus.Refuse)
    this.onPress(ui.btn_agree, () => this.answer(EProtocolAgreeStatus.Agree))
    this.onPress(ui.btn_refuse, refuse)
    // Closing the dialog counts as a refusal.
    this.onPress(ui.comp_bg.getChild('btn_close'), refuse)
    for (const link of [ui.btn_agreement1, ui.btn_agreement2]) this.onPress(link, () => openDocument('useragreement'))
    for (const link of [ui.btn_privacy1, ui.btn_privacy2]) this.onPress(link, () => openDocument('privacy'))
  }

  private onPress(button: UiButton | null, run: () => void): void {
    button?.onClick(() => {
      audio.playEffect('fui_click')
      run()
    }, this)
  }

  /**
   * A click beside the dialog gives no answer, so the player has to press one of the buttons.
   */
  protected override onMaskClick(): void {}

  private answer(answer: EProtocolAgreeStatus): void {
    // The callback runs while the dialog is still open. If it throws, the dialog isn't closed.
    this.onAnswer?.(answer)
    this.closeWin()
  }
}
