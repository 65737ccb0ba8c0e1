/*
 * Ties each of four buttons to a key of the configuration. The address is read when the button is
 * pressed, not when the page loads, so the configuration's value at that moment counts.
 */
import { sdk } from '../../core/ports'
import { UserPage } from './user-page'

const ADDRESSES = {
  user_agreement_btn: 'userAgreementUrl',
  privacy_btn: 'privacyPolicyUrl',
  parents_care_btn: 'parentalSupervisionAgreementUrl',
  child_privacy_btn: 'childrenPrivacyPolicyUrl',
} as const

/** Lists the agreements, so that the player can read them again. */
export class ToviPermissionComp extends UserPage {
  static override readonly PACK_URL = 'ui://tovi/PermissionComp'

  protected override load(): void {
    for (const [button, address] of Object.entries(ADDRESSES))
      this.onPress(button, () => sdk.ui.showWebScene({ url: sdk.core.config[address] }))
  }
}
