import type { UiComponent } from '../../../platform/ui/component'
import type { UiList } from '../../../platform/ui/list'
import { type Tween, tween } from '../../../platform/ui/tween'
import { storeValue } from '../../core/local-values'
import { sdk } from '../../core/ports'
import { COMPLIANCE_AGREED } from '../../core/sdk-defs'
import type { PermissionRow } from '../../core/sdk-types'
import { ToviScreen } from '../tovi-screen'
import { ToviExitTipComp } from './tovi-exit-tip-comp'

/**
 * The consent line shakes if the player hasn't ticked the box. The line then moves to these offsets from its place, in
 * pixels.
 */
const SHAKE = [-10, 10, -5, 5, 0]
/** Seconds that the shaking consent line takes from one offset to the next. */
const SHAKE_SECONDS = 0.06

/** The first screen that a new player sees. It lists what the app uses, and asks for his consent. */
export class ToviComplianceComp extends ToviScreen<{ permissions?: PermissionRow[] }> {
  static override readonly PACK_URL = 'ui://tovi/ComplianceComp'

  /**
   * On the channel "xiaomi", the player must tick a box before he can agree. On other channels he only presses the
   * button.
   */
  private readonly needsTick = (sdk.core.config.channel ?? '').toLowerCase() === 'xiaomi'
  private ticked = !this.needsTick
  private agreed = () => {}
  private shakes: Tween[] = []

  private get consent(): UiComponent {
    return this.getChild<UiComponent>('permission_check_comp')!
  }

  addComplianceAgreedListener(agreed: () => void): void {
    this.agreed = agreed
  }

  protected override open({ permissions = [] }: { permissions?: PermissionRow[] }): void {
    const { consent } = this
    consent.setPage('channel', this.needsTick ? 1 : 0)
    this.tick(this.ticked)
    consent.onClick(() => this.tick(!this.ticked))
    this.list(permissions)
    this.onPress('agree_btn', () => this.agree())
    this.onPress('disagree_btn', () => {
      if (!this.isShaking) ToviExitTipComp.mountToRoot(true, undefined)
    })
    const pages = {
      user_agreement_btn: sdk.ui.showUserAgreement,
      privacy_btn: sdk.ui.showPrivacyPolicy,
      child_privacy_btn: sdk.ui.showChildrenPrivacyPolicy,
    }
    for (const [name, show] of Object.entries(pages))
      consent.getChild(name)?.onClick((touch) => {
        touch.stopPropagation()
        show({ onAccept: () => this.tick(true), onRefuse: () => this.tick(false) })
      })
  }

  private get isShaking(): boolean {
    return this.shakes.some(({ done }) => !done)
  }

  private tick(ticked: boolean): void {
    if (this.needsTick) this.ticked = ticked
    const picture = this.consent.getChild('check_img')
    if (picture) picture.visible = this.needsTick && ticked
  }

  private list(permissions: PermissionRow[]): void {
    const list = this.getChild<UiList>('permission_item_list')!
    for (const [index, { name, title, desc }] of permissions.entries()) {
      const item = list.addItem()
      const picture = item.getChild('img')
      if (picture) picture.icon = `ui://tovi/${name}`
      if (title) item.setText('title', title)
      item.setText('description', desc)
      item.setPage('separator', index === permissions.length - 1 ? 1 : 0)
    }
  }

  private agree(): void {
    if (this.isShaking) return
    if (!this.ticked) {
      sdk.ui.showToast('请先阅读并勾选同意相关协议政策。')
      this.shake()
      return
    }
    storeValue(COMPLIANCE_AGREED, 'true')
    this.agreed()
    this.dispose()
  }

  private shake(): void {
    const { consent } = this
    const rest = consent.x
    this.shakes = SHAKE.map((by, index) =>
      tween(
        consent,
        SHAKE_SECONDS,
        { x: rest + by },
        { delay: index * SHAKE_SECONDS, onEnd: by === 0 ? () => consent.play('click') : undefined },
      ),
    )
  }
}
