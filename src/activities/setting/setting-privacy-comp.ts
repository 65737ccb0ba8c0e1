/*
 * Fills the page once when it loads: three buttons each open a document in the platform's web
 * view, and two texts show the versions. The addresses come from the app's configuration at that
 * moment, so a later change to it doesn't reach the buttons.
 */
import { FuiComp } from '../../framework/ui/fui-comp'
import { UiButton } from '../../platform/ui/button'
import { UiText } from '../../platform/ui/text'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'

/** The second page of the settings: the operator's documents and the version of the app. */
export class SettingPrivacyComp extends FuiComp {
  private readonly ui = this.parts({
    user_agree_btn: UiButton,
    privacy_clause_btn: UiButton,
    parent_custody_btn: UiButton,
    txt_app_ver: UiText,
    text_hotupdate: UiText,
  })

  protected override onUiLoad(): void {
    const { ui } = this
    const configs = AppConfigMgr.instance
    const { userAgreementUrl, privacyPolicyUrl, childrenPrivacyPolicyUrl } = configs.getAppConfig()
    // An address that the configuration lacks is passed on as ''.
    const opens = (button: UiButton, url = '') => button.onClick(() => TOVI.Service.instance().openWebView(url))
    opens(ui.user_agree_btn, userAgreementUrl)
    opens(ui.privacy_clause_btn, privacyPolicyUrl)
    opens(ui.parent_custody_btn, childrenPrivacyPolicyUrl)
    ui.txt_app_ver.text = `App版本: ${configs.getAppVersion()}`
    ui.text_hotupdate.text = `热更新版本: ${configs.getResVersion()} # ${configs.getContentVersion()}`
  }
}
