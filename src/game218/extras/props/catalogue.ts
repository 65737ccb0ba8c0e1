import { MallPriceType } from '../../../framework/services/mall-prototype'
import { mallItem } from '../../../hall/common/purchase'
import { GameDataManager, type GameItem } from '../../client/game-data-manager'
import { GameShare } from '../../client/global-def'
import { TABLE_PACKS } from '../../table/packs'

/** For screens of the table that show the pictures of items. */
export const ITEM_PACKS = [...TABLE_PACKS, { bundle: 'hall', path: 'fui/items' }]

export const BUY_SCENES = { openScenes: '游戏内', rechargeJumpReason: 'Z币不足', buyScenes: '道具' }

/** What players throw at each other, or what they use on themselves. */
export const gameItems = (kind: 'interactiveItem' | 'useItem'): GameItem[] =>
  GameDataManager.instance.getGameItem(GameShare.GAME_ID)?.[kind] ?? []

export const propOf = (itemId: number): GameItem | undefined =>
  gameItems('interactiveItem').find((prop) => prop.itemId === itemId)

/** 0 for what the mall doesn't know. */
export const beanPrice = (mallId: number): number => mallItem(mallId)?.getPrice(MallPriceType.Hpbean)[0] ?? 0
