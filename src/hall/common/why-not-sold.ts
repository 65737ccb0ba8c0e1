import { mySelf } from '../../framework/managers/my-self'
import type { MallPrototype } from '../../framework/services/mall-prototype'
import type { MallService } from '../../framework/services/mall-service'
import { withWaiting } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { AppEvent } from '../../shell/common/app-event'
import { MallUtils } from '../../shell/common/mall-utils'

/** What can end an offer apart from the item's own limit. */
export interface Terms {
  /** Ids of other items. If the player can no longer buy one of these items, this offer ends too. */
  rivals?: number[]
  /**
   * Asks the server whether the offer still stands. Left out if only limits of purchases can end the offer. Gives
   * undefined if the server doesn't answer.
   */
  checkOffer?(): Promise<boolean | undefined>
}

/**
 * Why the item can't be sold now; null if it can be sold. 'left' means that the player has cancelled the waiting. The
 * other values are keys of `TEXTS` in `purchase.ts`. `total` is the price in premium coin, or 0 for another currency.
 *
 * Before a payment the app always asks the server for new counters, and calls `checkOffer`. Without these checks the
 * player could pay for an item that he can't get any more, because the server checks the offer only after the payment.
 */
export async function whyNotSold(
  mall: MallService,
  item: MallPrototype,
  { rivals = [], checkOffer }: Terms,
  total: number,
): Promise<'unknown' | 'soldOut' | 'ended' | 'left' | null> {
  const others = rivals.flatMap((id) => MallUtils.getMallPrototypeBuilt(id) ?? [])
  if (total > 0) {
    const isPaid = total > mySelf.zb
    const stands = isPaid && checkOffer ? checkOffer() : true
    const news = Promise.all([refreshCounters(mall, [item, ...others], isPaid), stands])
    // Stops waiting for the servers as soon as the player cancels, so that he can press the button again.
    const told = await new Promise<Awaited<typeof news> | null>((resolve, reject) => {
      withWaiting(news, () => resolve(null)).then(resolve, reject)
    })
    if (!told) return 'left'
    const [isKnown, isStanding] = told
    if (!isKnown || isStanding === undefined) return 'unknown'
    if (!isStanding) return 'ended'
  }
  const isSoldOut = (each: MallPrototype) => !each.getPurchasableTimes(mall.getMallDynData(each.itemId))[0]
  return isSoldOut(item) ? 'soldOut' : others.some(isSoldOut) ? 'ended' : null
}

/**
 * Makes sure that the app knows the counters of these items, which say how often the player may still buy each item.
 * Asks the server if a counter is missing or if `isFreshNeeded`. Returns whether all counters are known: an item with
 * an unknown counter must not be sold. Open windows are told of changed counters.
 */
export async function refreshCounters(
  mall: MallService,
  items: MallPrototype[],
  isFreshNeeded: boolean,
): Promise<boolean> {
  const ids = items.filter(({ isCounted }) => isCounted).map(({ itemId }) => itemId)
  const isKnown = (id: number) => !!mall.getMallDynData(id)
  if (ids.length === 0 || (!isFreshNeeded && ids.every(isKnown))) return true
  const stock = () => ids.map((id) => isKnown(id) && mall.stockOf(id)).join()
  const before = stock()
  const isTold = await mall.askCounters(ids)
  if (stock() !== before) mvc.send(AppEvent.MallDynDataReady)
  return items.every((item) => item.getPurchasableTimes()[2] === 0 || (isTold && isKnown(item.itemId)))
}
