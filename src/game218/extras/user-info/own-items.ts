import { mySelf } from '../../../framework/managers/my-self'
import { MallPriceType } from '../../../framework/services/mall-prototype'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { toast } from '../../../framework/ui/tell'
import { buyMallItem } from '../../../hall/common/purchase'
import { ItemDef } from '../../../net/defs/item-def'
import { clock } from '../../../platform/base/clock'
import { currentClient } from '../../client/current-client'
import type { GameItem } from '../../client/game-data-manager'
import { ViewId } from '../../client/global-def'
import { BUY_SCENES, beanPrice } from '../props/catalogue'
import { stockOf } from './item-cell'

/** Milliseconds after using or buying an item in which another tap is ignored. */
const USE_PAUSE = 500
const BUY_PAUSE = 800

const FAILED = '道具购买失败'

/** The items that set a negative score or charm to 0. */
const CLEARERS: Record<number, { figure: 'score' | 'charm'; needless: string }> = {
  [ItemDef.ITEM_ID_CLEAR_NEG_SCORE]: { figure: 'score', needless: '积分为负时才能使用清负分道具哦' },
  [ItemDef.ITEM_ID_CLEAR_NEG_CHARM]: { figure: 'charm', needless: '魅力为负时才能使用清负魅力道具哦' },
}

/**
 * Whether the item would have no effect, because the player's score or charm isn't negative. If so, this also tells the
 * player.
 */
export function isNeedless(itemId: number): boolean {
  const clearer = CLEARERS[itemId]
  if (!clearer || (currentClient()?.getPlayerWithPos(ViewId.ME)?.[clearer.figure] ?? 0) < 0) return false
  toast(clearer.needless)
  return true
}

/** Handles taps on the items in the player's own info card. An item that he doesn't have is bought. */
export class OwnItems {
  private nextUse = 0
  private nextPurchase = 0
  /**
   * The id of an item that was bought to clear a negative score or charm, but isn't in the player's bag yet; 0 if there
   * is none.
   */
  private awaited = 0

  take(item: GameItem): void {
    if (roomCtrl.box && item.itemId === currentClient()?.jipaiqiId) toast('好友房不能使用记牌器')
    else if (stockOf(item.sourceId ?? item.itemId).count > 0) this.use(item.itemId)
    else this.buy(item)
  }

  /**
   * Uses the bought item as soon as it is in the player's bag. Called both when the bag changes and after the purchase,
   * because either can come first.
   */
  useArrived(): void {
    const { awaited } = this
    if (!awaited || mySelf.getItemNum(awaited) === 0) return
    this.awaited = 0
    this.use(awaited)
  }

  private use(itemId: number): void {
    const client = currentClient()
    if (clock.now() < this.nextUse || isNeedless(itemId)) return
    this.nextUse = clock.now() + USE_PAUSE
    if (CLEARERS[itemId]) roomCtrl.sendUseItem(itemId)
    if (itemId === client?.jipaiqiId) client.sendUseTool(itemId, 1)
  }

  private async buy({ itemId, mallId }: GameItem): Promise<void> {
    if (mySelf.happybean - beanPrice(mallId) < roomCtrl.scoreMin) return toast('游戏中请保留足够的财富！')
    if (isNeedless(itemId) || clock.now() < this.nextPurchase || itemId === this.awaited) return
    this.nextPurchase = Number.POSITIVE_INFINITY
    const texts = { missing: FAILED, refused: FAILED, failed: FAILED }
    const bought = await buyMallItem({
      mallId,
      priceType: MallPriceType.Hpbean,
      syncPkgFlag: true,
      scenes: BUY_SCENES,
      texts,
    })
    this.nextPurchase = bought ? clock.now() + BUY_PAUSE : 0
    if (!bought || !CLEARERS[itemId]) return
    this.awaited = itemId
    this.useArrived()
  }
}
