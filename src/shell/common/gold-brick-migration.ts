import { EVT } from '../../framework/core/evt'
import { pause } from '../../framework/core/in-time'
import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import { MallPriceType } from '../../framework/services/mall-enums'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { mvc } from '../../net/core/mvc'
import { gDef } from '../../net/defs/g-def'
import { clock } from '../../platform/base/clock'
import { UIEvents } from './ui-events'

/** Coins for one gold brick. */
const BRICK_VALUE = 500000000
/** The highest balance of coins that the server can store. */
const INT32_MAX = 2147483647
const PAUSE = 100
const DEPOSIT_TIMEOUT = 15000

interface BrickConfig {
  goldBrickItemId?: number
  goldBrickMallId?: number
}

interface DepositAnswer {
  error: number
  msg?: string
}

/** Stops the migration if another player has logged in, because the bricks belong to the earlier player. */
function assertSame(player: number): void {
  if (mySelf.UID !== player) throw new Error('player changed')
}

/**
 * Exchanges the player's gold bricks (items that are worth 500 million coins each) for coins, and puts the coins into
 * his asset bank.
 */
export class GoldBrickMigration {
  /** While this is true, the balance of coins goes up and down and shouldn't be shown or reported. */
  static running = false

  static run(): void {
    const { goldBrickItemId, goldBrickMallId } = configMgr.getConfig<BrickConfig>('global') ?? {}
    if (GoldBrickMigration.running || !goldBrickItemId || !goldBrickMallId) return
    const count = mySelf.getItemNum(goldBrickItemId)
    if (count <= 0) return
    GoldBrickMigration.running = true
    GoldBrickMigration.migrateLoop(goldBrickMallId, count)
      .catch((error) => logger.warn('[GoldBrickMigration] 迁移异常中止', error))
      .then(() => {
        GoldBrickMigration.running = false
        mvc.send(UIEvents.HALL_CURRENCY_REFRESH_ALL)
        plazaCtrl.getAssetBankBalance(gDef.ASSET_TYPE_HAPPYBEAN)
      })
  }

  /**
   * Exchanges `count` gold bricks for coins, in batches. Each batch is so small that the player's balance doesn't
   * exceed `INT32_MAX`.
   */
  static async migrateLoop(mallId: number, count: number): Promise<void> {
    const mall = getService('MallService')
    if (!mall) throw new Error('MallService not available')
    const player = mySelf.UID
    let remaining = count
    while (remaining > 0) {
      const batch = Math.min(remaining, Math.floor((INT32_MAX - mySelf.happybean) / BRICK_VALUE))
      if (batch <= 0) {
        logger.info(`[GoldBrickMigration] 银蛋接近 int32 上限，剩余 ${remaining} 金砖留待下次迁移`)
        return
      }
      const order = { mallId, exchangeCount: batch, priceType: MallPriceType.Item, price: 1, syncPkgFlag: true }
      const { success, message = '' } = await mall.purchase(order)
      if (!success) throw new Error(`purchaseMall failed: ${message}`)
      assertSame(player)
      await GoldBrickMigration.depositToAssetBank(batch * BRICK_VALUE)
      remaining -= batch
      if (remaining > 0) await pause(PAUSE)
      assertSame(player)
    }
    logger.info('[GoldBrickMigration] 金砖迁移完成')
  }

  static depositToAssetBank(amount: number): Promise<void> {
    return new Promise((resolve, reject) => {
      const settle = (fault?: string) => {
        mvc.off(EVT.UserAssetBankDepositResponse, onAnswer)
        clock.clearTimeout(timeout)
        if (fault) reject(new Error(fault))
        else resolve()
      }
      const onAnswer = ({ error, msg }: DepositAnswer) =>
        settle(error === 0 ? undefined : `depositAssetBank failed: ${msg || error}`)
      const timeout = clock.setTimeout(() => settle('depositAssetBank response timeout'), DEPOSIT_TIMEOUT)
      mvc.on(EVT.UserAssetBankDepositResponse, onAnswer)
      plazaCtrl.depositAssetBank(gDef.ASSET_TYPE_HAPPYBEAN, amount)
    })
  }
}
