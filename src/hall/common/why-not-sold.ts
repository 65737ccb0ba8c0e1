import { mySelf } from '../../framework/managers/my-self'
import type { MallPrototype } from '../../framework/services/mall-prototype'
import type { MallService } from '../../framework/services/mall-service'
import { withWaiting } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { AppEvent } from '../../shell/common/app-event'
import { MallUtils } from '../../shell/common/mall-utils'

/** What decides an offer beside the item's own limits. */
export interface Terms {
  /** Items that end it when they are bought up. */
  rivals?: number[]
  /** Where more than that can end it: asks whether it still stands. Undefined when nobody answers. */
  checkOffer?(): Promise<boolean | undefined>
}

/**
 * What speaks against the sale, as the name of its text. Money is taken before the server looks at the offer, and the
 * window may be older than the last purchase: so all that decides the offer is asked for anew.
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
    // Who gives up waiting may press again at once.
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
 * Whether it is known how often each may still be bought, since unknown isn't "all left". Open windows hear when it has
 * changed.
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
