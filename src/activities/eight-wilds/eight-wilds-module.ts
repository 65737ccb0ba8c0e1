import { define } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { roomModeFor } from '../../framework/core/room-mode'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { toast } from '../../framework/ui/tell'
import { buyMallItem, mallItem, mallService } from '../../hall/common/purchase'
import { getRawRoomInfo, PlayMethod, roomTypeOf } from '../../hall/rooms/node-props'
import { countsCoins } from '../../hall/rooms/purse'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { UrlJumper } from '../../shell/start/url-jumper'
import { type EntryDecision, entryDecision } from './gate'

/** The bus event after the player has got wild card items. */
export const EVT_UPDATE = 'eight_wilds_data_update'
/**
 * The bus event that closes the windows which offer wild card items. It is sent when the player goes into a room with
 * his new wild card items.
 */
export const EVT_BUY_SUCCESS = 'eight_wilds_buy_success'

declare module '../../net/core/mvc' {
  interface BusEvents extends Record<typeof EVT_UPDATE | typeof EVT_BUY_SUCCESS, undefined> {}
}

export const DEFAULT_ROOM_MIN_SCORE = 100000

/** The name in the analytics for the windows that offer wild card items. */
export const WILDS_SCENE = '八红桃福卡'

export const wildsScenes = (buyScenes: string) => ({
  openScenes: WILDS_SCENE,
  rechargeJumpReason: '主动发起',
  buyScenes,
})

export const bahongtaoUrl = (fromScene: string): string =>
  `qzgame://goto_game?gameid=main&playMethod=${PlayMethod.BHTTamblo}&fromScene=${fromScene}`

type Setting =
  'wildCardItemId' | 'freeGetWildCardMallId' | 'voItemMallId' | 'videoGetMallId' | 'pkgBuyMallId' | 'pkgDiscount'

export const getCfg = (key: Setting): number => configMgr.getConfig<number>(`eightWildsGlobal.${key}`) ?? 0

const stateOf = (uid: number) => ({
  uid,
  pendingConsume: 0,
  roomMinScore: DEFAULT_ROOM_MIN_SCORE,
  hasTriedClaim: false,
})

let state = stateOf(0)

function roomOf(node: GameTreeNode | null) {
  const listed = getRawRoomInfo(node ?? roomCtrl.roomNode)
  const room = listed ?? roomCtrl.info
  if (!room) return null
  const minScore = room.getMinScore()
  if (!listed) logger.warn('[EightWilds] 游戏树节点缺失，回退 session 房间信息 minScore=', minScore)
  return { countsCoins: countsCoins(room), minScore }
}

async function changeRoom(): Promise<void> {
  const { roomId, roomNode } = roomCtrl
  const mode = roomModeFor(Number(PlayMethod.BHTTamblo), roomNode ? roomTypeOf(roomNode) : 1)
  try {
    const found = await AppEmbedModule.instance.exchangeGameRoom(mode, define.GameId, roomId)
    if (roomCtrl.roomId !== roomId) return
    if (found) roomCtrl.changeRoom(found)
    else toast('没有找到合适的房间，请稍后再试！')
  } catch (error) {
    logger.warn('[EightWilds] 换房失败', error)
    toast('换房失败，请稍后再试！')
  }
}

export const EightWildsModule = {
  /**
   * Called at each login. Forgets what `state` holds about the last player, unless the same player has only
   * reconnected.
   */
  welcome(uid: number): void {
    if (state.uid !== uid) state = stateOf(uid)
  },

  heldCards: (): number => mySelf.getItemNum(getCfg('wildCardItemId')),

  /** The price of one wild card item, in coins; 0 if the mall doesn't sell any. */
  getWildCardUnitPrice: (): number => mallItem(getCfg('voItemMallId'))?.getPrice(MallPriceType.Hpbean)[0] ?? 0,

  /** 1 if the player uses a wild card item in his next hand of the game's variant "eight hearts", otherwise 0. */
  getPendingConsume: (): number => state.pendingConsume,
  setPendingConsume(): void {
    state.pendingConsume = 1
  },
  clearPendingConsume(): void {
    state.pendingConsume = 0
  },

  /**
   * The lowest number of coins for the room that the player wanted to enter when he was last offered a wild card item.
   * When he buys such an item, he must keep this many coins, so that he can still enter the room.
   */
  getRoomMinScore: (): number => state.roomMinScore,

  /**
   * What happens when the player wants to enter the room of `node`. If `node` is null, he wants to play on in his
   * present room.
   */
  decideEntry(node: GameTreeNode | null): EntryDecision {
    const room = roomOf(node)
    const decision = entryDecision({
      cardId: getCfg('wildCardItemId'),
      cards: EightWildsModule.heldCards(),
      coins: mySelf.happybean,
      unitPrice: EightWildsModule.getWildCardUnitPrice(),
      room,
    })
    if (decision === 'enterWithConsume') EightWildsModule.setPendingConsume()
    if (decision === 'showBuy' && room) state.roomMinScore = room.minScore
    return decision
  },

  jumpToBahongtaoRoom(): void {
    if (roomCtrl.roomId > 0) changeRoom()
    else UrlJumper.jump(bahongtaoUrl(WILDS_SCENE))
  },

  /** Gives each player his first wild card item for free, without telling him. */
  claimSilently(): void {
    const mallId = getCfg('freeGetWildCardMallId')
    if (state.hasTriedClaim) return
    const [canBuy, , limit] = mallService()?.getPurchasableTimes(mallId) ?? []
    if (!mallId) logger.warn('[EightWilds] 静默领取跳过：freeGetWildCardMallId 未配置')
    else if (!mallItem(mallId)) logger.warn('[EightWilds] 静默领取跳过：商城项缺失 mallId=', mallId)
    else if (!limit) logger.warn('[EightWilds] 静默领取中止：商城项无终身限购配置 mallId=', mallId)
    else if (canBuy) {
      state.hasTriedClaim = true
      const scenes = wildsScenes('红桃福卡-免费领取')
      buyMallItem({ mallId, priceType: MallPriceType.Free, syncPkgFlag: true, silent: true, scenes })
    }
  },
}
