import { MallPriceType } from '../../../framework/services/mall-prototype'
import { mallItem } from '../../../hall/common/purchase'
import { GameDataManager, type GameItem } from '../../client/game-data-manager'
import { GameShare } from '../../client/global-def'
import { TABLE_PACKS } from '../../table/packs'

/** The UI packages of the table's screens that show pictures of items. */
export const ITEM_PACKS = [...TABLE_PACKS, { bundle: 'hall', path: 'fui/items' }]

export const BUY_SCENES = { openScenes: '游戏内', rechargeJumpReason: 'Z币不足', buyScenes: '道具' }

/**
 * The items that players throw at each other (`interactiveItem`), or the items that they use for themselves
 * (`useItem`).
 */
export const gameItems = (kind: 'interactiveItem' | 'useItem'): GameItem[] =>
  GameDataManager.instance.getGameItem(GameShare.GAME_ID)?.[kind] ?? []

export const propOf = (itemId: number): GameItem | undefined =>
  gameItems('interactiveItem').find((prop) => prop.itemId === itemId)

/** The price of an item in coins; 0 if the mall doesn't know the item. */
export const beanPrice = (mallId: number): number => mallItem(mallId)?.getPrice(MallPriceType.Hpbean)[0] ?? 0
