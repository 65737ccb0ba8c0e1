/*
 * Keeps the last loss that was handed in and works out the offer afresh at each request, from the
 * configured ranges and then the pack of the gift found. A later loss replaces an earlier one. The
 * loss is tied to the UID of the player, so it brings no offer after a change of account.
 */
import { define } from '../../framework/core/define'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import type { RebateData } from '../../framework/ui/app-embed-module'
import { type Pack, packOf } from '../shared/packs'
import { giftFor, type RoomLevel } from './rebate-ranges'

export interface Rebate {
  pack: Pack
  loseScore: number
  roomId: number
}

/** The player's last heavy loss; null if he has had none, or has already been made an offer for the loss. */
let loss: (RebateData & { uid: number }) | null = null

export const GreatRebateModule = {
  initGameModule(data: RebateData): void {
    loss = { ...data, uid: mySelf.UID }
  },

  clear(): void {
    loss = null
  },

  getGiftInfo(): Rebate | null {
    // A loss of 0 brings no offer either; the window relies on this when it divides by the loss.
    if (loss?.uid !== mySelf.UID || !loss.loseScore) return null
    const { loseScore, roomMode, roomId, gameId } = loss
    // A loss without a game id is looked up under the current `define.GameId`. A game without a
    // table has no ranges and so no offer.
    const levels = configMgr.getConfig<RoomLevel[]>(`greatRebate.${gameId || define.GameId}`) ?? []
    const gift = giftFor(levels, roomMode, loseScore)
    const pack = gift && packOf(gift.id)
    // The price of the range replaces the pack's own, in a copy that leaves the object from
    // `packOf` unchanged.
    return pack ? { pack: { ...pack, price: gift.price }, loseScore, roomId } : null
  },
}
