import type { UiComponent } from '../../platform/ui/component'
import type { UiList } from '../../platform/ui/list'
import type { UiText } from '../../platform/ui/text'
import { ToviScreen } from '../account/tovi-screen'
import { sdk } from '../core/ports'
import type { PayCallbacks, PayItem, PayMethod, PayWitness } from '../core/sdk-types'
import { cancelPayment, confirmPayment, firstChoice, payMethods } from './pay-flow'

/** Asks how the player wants to pay. */
export class ToviPayComp extends ToviScreen<PayCallbacks> {
  static override readonly PACK_URL = 'ui://tovi/PayComp'

  /**
   * The payment screen that was opened last. This screen closes when the next one opens, because only one payment can
   * go on at a time.
   */
  private static latest?: ToviPayComp

  private readonly rows = new Map<PayMethod, UiComponent>()
  private chosen?: PayMethod
  private attempt?: AbortController

  protected override open({ itemInfo, witness }: PayCallbacks): void {
    ToviPayComp.latest?.dispose()
    ToviPayComp.latest = this
    this.onPress('close_btn', () => {
      cancelPayment()
      this.dispose()
    })
    // If an earlier attempt turns out to be paid, close the screen, so that the player doesn't pay again.
    witness?.paid.then(
      sdk.api.forThisPayment(() => {
        sdk.api.notifyPaySuccess({})
        this.dispose()
      }),
    )
    if (!itemInfo) return
    this.describe(itemInfo)
    const methods = payMethods()
    this.setPage('methods', methods.length > 0 ? 0 : 1)
    for (const method of methods) this.addMethod(method)
    this.choose(firstChoice(methods))
    this.onPress('confirm_pay_btn', () => this.confirm(itemInfo, witness))
  }

  private confirm(itemInfo: PayItem, witness?: PayWitness): void {
    this.attempt?.abort()
    this.attempt = new AbortController()
    confirmPayment({ itemInfo, witness, meta: this.chosen, comp: this }, this.attempt)
  }

  protected override onDisposed(): void {
    super.onDisposed()
    this.attempt?.abort()
  }

  private describe({ amount = 0, item_name = '' }: PayItem): void {
    this.getChild<UiText>('item_des_comp.cost_txt')?.setVar('cost', amount)
    this.getChild<UiText>('item_des_comp.item_name_txt')?.setVar('name', item_name)
  }

  private addMethod(method: PayMethod): void {
    const row = this.getChild<UiList>('payment_list')!.addItem()
    row.icon = `ui://tovi/${method.icon}`
    row.setText('name', method.name)
    row.setPage('recommend', method.recommended ? 0 : 1)
    row.onClick(() => this.choose(method))
    this.rows.set(method, row)
  }

  private choose(chosen: PayMethod | undefined): void {
    this.chosen = chosen
    for (const [method, row] of this.rows) row.setPage('isSelect', method === chosen ? 1 : 0)
  }
}
