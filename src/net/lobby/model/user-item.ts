import { serverNow } from '../../core/server-clock'
import { theObjectMgr } from './object-mgr'
import { ItemCountType } from './prototypes'

/** Items that can be used only from `availableTime` to `timeExpired`, in seconds. */
export interface ItemBatch {
  count: number
  timeExpired: number
  bundleId: number
  availableTime: number
}

/** How many of an item a user holds, and until when. */
export class UserItem {
  // The user has some number of the item, without a time limit.
  static readonly PROP_COUNT: number = 0
  // The user has the item until `timeExpired`.
  static readonly PROP_TIME: number = 1
  // The user has batches of the item, each with its own times.
  static readonly PROP_SINGLE_TIME: number = 2

  constructor(
    public itemId: number,
    public count: number,
    public timeExpired: number,
    public data?: ItemBatch[],
  ) {}

  getItemProp(): number {
    const template = theObjectMgr.findItemPrototype(this.itemId)
    if (template) {
      const { countType } = template
      if (countType < ItemCountType.TIME) return UserItem.PROP_COUNT
      const byBatches = ItemCountType.TIME < countType && countType < ItemCountType.SUM_DAY
      return byBatches ? UserItem.PROP_SINGLE_TIME : UserItem.PROP_TIME
    }
    if (this.data?.length) return UserItem.PROP_SINGLE_TIME
    return this.timeExpired > 0 ? UserItem.PROP_TIME : UserItem.PROP_COUNT
  }

  isTimedItem(): boolean {
    return this.getItemProp() !== UserItem.PROP_COUNT
  }

  isSingleTimedItem(): boolean {
    return this.getItemProp() === UserItem.PROP_SINGLE_TIME
  }

  isHold(): [held: boolean, count: number, expiry: number | null] {
    const now = Math.floor(serverNow() / 1000)
    switch (this.getItemProp()) {
      case UserItem.PROP_SINGLE_TIME: {
        const valid = (this.data ?? []).filter((batch) => batch.availableTime <= now && now <= batch.timeExpired)
        const count = valid.reduce((sum, batch) => sum + batch.count, 0)
        return [count > 0, count, valid.length ? Math.max(...valid.map((batch) => batch.timeExpired)) : null]
      }
      case UserItem.PROP_TIME:
        return [this.timeExpired > now, 1, this.timeExpired]
      default:
        return [this.count > 0, this.count, null]
    }
  }
}
