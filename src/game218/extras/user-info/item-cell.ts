import { serverNow } from '../../../framework/core/server-time'
import { mySelf } from '../../../framework/managers/my-self'
import { theObjectMgr } from '../../../net/lobby/model/object-mgr'
import type { UiComponent } from '../../../platform/ui/component'
import type { GameItem } from '../../client/game-data-manager'
import { Utils } from '../../client/utils'
import { beanPrice } from '../props/catalogue'
import { timeLeftText } from './time-left'

/**
 * How many of an item the player has, and for how many more seconds the item is valid. An item without a time limit can
 * have any date, so `seconds` doesn't say whether the player has such an item.
 */
export function stockOf(itemId: number): { count: number; seconds: number } {
  const item = mySelf.getItem(itemId)
  const [isHeld, count = 0] = item?.isHold() ?? []
  return { count: isHeld ? count : 0, seconds: Math.max(0, (item?.timeExpired ?? 0) - serverNow() / 1000) }
}

export function fillCell(cell: UiComponent, { itemId, sourceId = itemId, mallId, name, charm = 0 }: GameItem): void {
  const template = theObjectMgr.findItemPrototype(itemId)
  const { count, seconds } = stockOf(sourceId)
  const [state, words] =
    seconds > 0
      ? ['time', timeLeftText(seconds)]
      : count > 0
        ? ['held', `${count}个`]
        : ['price', Utils.formatMoney(beanPrice(mallId))]
  cell.setPage('state', state)
  cell.setText('txt_item_price', words)
  cell.setPage('charm', charm < 0 ? 'loss' : 'gain')
  cell.setText('txt_charm', charm ? `魅力${charm > 0 ? '+' : ''}${charm}` : '')
  cell.setText('txt_item_name', template?.name ?? name)
  cell.icon = (template ?? theObjectMgr.findItemPrototype(sourceId))?.imagePath ?? ''
}
