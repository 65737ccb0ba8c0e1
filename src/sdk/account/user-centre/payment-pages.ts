import type { UiList } from '../../../platform/ui/list'
import { sdk } from '../../core/ports'
import type { Fields } from '../../core/sdk-types'
import { failureText } from '../../http/failure-text'
import { paymentStatus } from '../../pay/payment-status'
import { UserNavigator } from './user-navigator'
import { UserPage } from './user-page'

/** Lists the player's payments. Only a doubtful payment, which is neither confirmed nor failed, can be tapped. */
abstract class PaymentPage extends UserPage {
  protected listPayments(list: string, recharge_status: string, onDoubtful: (orderNo: string) => void): void {
    const show = (payments: Fields[]) => {
      this.setPage('state', payments.length > 0 ? 'some' : 'none')
      for (const { recharge_time, deal_price, recharge_status_enum, order_no } of payments) {
        const row = this.getChild<UiList>(list)!.addItem()
        row.setText('recharge_time_txt', String(recharge_time ?? ''))
        row.setText('deal_price_txt', String(deal_price ?? ''))
        // The names of the statuses are pages of the row. A payment without a status is shown as closed.
        row.setPage('state', recharge_status_enum === undefined ? 'closed' : paymentStatus(recharge_status_enum))
        row.getChild('state_txt')?.onClick(() => onDoubtful(String(order_no ?? '')))
      }
    }
    this.setPage('state', 'asking')
    sdk.api.getOrderListInfo({
      recharge_status,
      success: this.reply((payments: Fields[]) => show(Array.isArray(payments) ? payments : [])),
      fail: this.reply((code: number, message: string) => {
        show([])
        // Code 200 isn't a failure: the server uses it to say that the list is empty.
        if (code !== 200) sdk.ui.showToast(failureText(code, message, '获取订单失败，请稍后再试。'))
      }),
    })
  }
}

export class ToviRechargeRecordComp extends PaymentPage {
  static override readonly PACK_URL = 'ui://tovi/RechargeRecordComp'

  protected override load(): void {
    const openDoubtful = () => UserNavigator.instance.open('rechargeDoubt')
    this.onPress('doubt_btn', openDoubtful)
    this.listPayments('record_list', '', openDoubtful)
  }
}

export class ToviRechargeDoubtComp extends PaymentPage {
  static override readonly PACK_URL = 'ui://tovi/RechargeDoubtComp'

  protected override load(): void {
    this.listPayments('doubt_list', '0', (orderNo) => this.copy(orderNo, '订单号已复制'))
  }
}
