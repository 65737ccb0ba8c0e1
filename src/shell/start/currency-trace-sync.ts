import { GameStateCode } from '../../framework/core/enums'
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { mvc } from '../../net/core/mvc'
import { UpdateDefine } from '../../net/defs/update-define'
import { TOVI } from '../../sdk/core/service'
import { GoldBrickMigration } from '../common/gold-brick-migration'
import { UIEvents } from '../common/ui-events'

const { USER_FIELD_GOLD, USER_FIELD_HAPPYBEAN } = UpdateDefine

/** The bus event that a running game sends when the data of a player in the room has changed. */
const GAME_USER_UPDATE = 'GameUserUpdate'

const inRoom = () => roomCtrl.client !== null

let isListening = false
let premiumSent = -1
let coinsSent = -1

/** Keeps the player's balances up to date in the properties that all analytics events carry. */
export const CurrencyTraceSync = {
  init(): void {
    if (isListening) return
    isListening = true
    const sync = () => CurrencyTraceSync.syncBySource()
    const syncInRoom = () => {
      if (inRoom()) sync()
    }
    mvc.on(EVT.PlazaUserCreate, sync)
    mvc.on(UIEvents.HALL_CURRENCY_REFRESH_ALL, sync)
    // In a room, the room reports the player's balances; in the hall, the lobby does. So the balances are sent again
    // when the player returns to the hall.
    mvc.on(EVT.GameStateChange, ({ code }: { code: GameStateCode }) => {
      if (code === GameStateCode.Plaza) sync()
    })
    mvc.on(EVT.UpdatePlazaUser, (fields: number[]) => {
      if (!inRoom() && (fields.includes(USER_FIELD_GOLD) || fields.includes(USER_FIELD_HAPPYBEAN))) sync()
    })
    mvc.on(EVT.RoomInited, syncInRoom)
    mvc.on(GAME_USER_UPDATE, syncInRoom)
  },

  syncBySource(): void {
    const { client } = roomCtrl
    if (!client) {
      CurrencyTraceSync.sync(mySelf.zb, mySelf.happybean)
      return
    }
    const player = client.getMyself()
    if (player) CurrencyTraceSync.sync(player.getGold(), player.getHpBean())
  },

  sync(premium: number, coins: number): void {
    // While gold bricks are exchanged, the coins go up and down with every batch. So the analytics keep the number from
    // before the exchange.
    const current = GoldBrickMigration.running ? coinsSent : coins
    if (premium === premiumSent && current === coinsSent) return
    premiumSent = premium
    coinsSent = current
    logger.debug('[CurrencyTraceSync] 同步货币公共属性: ', premium, current)
    TOVI.Service.instance().setSharedProperties({ take_zcoin_num: premium, take_gcoin_num: current })
  },
}
