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

/** Of the game's client: a player in the room has changed. */
const GAME_USER_UPDATE = 'GameUserUpdate'

const inRoom = () => roomCtrl.client !== null

let isListening = false
let premiumSent = -1
let goldSent = -1

/** Keeps the player's balances among what every event of the analytics carries. */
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
    // The lobby's word counts again.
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

  sync(premium: number, gold: number): void {
    // Meanwhile the gold goes up and down with every batch.
    const current = GoldBrickMigration.running ? goldSent : gold
    if (premium === premiumSent && current === goldSent) return
    premiumSent = premium
    goldSent = current
    logger.debug('[CurrencyTraceSync] 同步货币公共属性: ', premium, current)
    TOVI.Service.instance().setSharedProperties({ take_zcoin_num: premium, take_gcoin_num: current })
  },
}
