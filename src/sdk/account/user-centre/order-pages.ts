import type { UiList } from '../../../platform/ui/list'
import { sdk } from '../../core/ports'
import type { Fields } from '../../core/sdk-types'
import { failureText } from '../../http/failure-text'
import { UserNavigator } from './user-navigator'
import { UserPage } from './user-page'

/** The status of an order that doesn't tell its own; a status is a page of its row's "state". */
const CLOSED = 3

/** Lists the player's orders. Only a doubtful one can be pressed. */
abstract class OrderPage extends UserPage {
  protected listOrders(list: string, recharge_status: string, onDoubtful: (orderNo: string) => void): void {
    const show = (orders: Fields[]) => {
      this.setPage('state', orders.length > 0 ? 'some' : 'none')
      for (const { recharge_time, deal_price, recharge_status_enum, order_no } of orders) {
        const row = this.getChild<UiList>(list)!.addItem()
        row.setText('recharge_time_txt', String(recharge_time ?? ''))
        row.setText('deal_price_txt', String(deal_price ?? ''))
        // A number without a page leaves the row as it is.
        row.setPage('state', 'unknown')
        row.setPage('state', Number(recharge_status_enum ?? CLOSED))
        row.getChild('state_txt')?.onClick(() => onDoubtful(String(order_no ?? '')))
      }
    }
    this.setPage('state', 'asking')
    sdk.api.getOrderListInfo({
      recharge_status,
      success: this.reply((orders: Fields[]) => show(Array.isArray(orders) ? orders : [])),
      fail: this.reply((code: number, message: string) => {
        show([])
        // So says the server that there is no list.
        if (code !== 200) sdk.ui.showToast(failureText(code, message, '获取订单失败，请稍后再试。'))
      }),
    })
  }
}

export class ToviRechargeRecordComp extends OrderPage {
  static override readonly PACK_URL = 'ui://tovi/RechargeRecordComp'

  protected override load(): void {
    const openDoubtful = () => UserNavigator.instance.open('rechargeDoubt')
    this.onPress('doubt_btn', openDoubtful)
    this.listOrders('record_list', '', openDoubtful)
  }
}

export class ToviRechargeDoubtComp extends OrderPage {
  static override readonly PACK_URL = 'ui://tovi/RechargeDoubtComp'

  protected override load(): void {
    this.listOrders('doubt_list', '0', (orderNo) => this.copy(orderNo, '订单号已复制'))
  }
}
