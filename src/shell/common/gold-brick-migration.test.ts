/*
 * Runs the brick migration against a fake shop, bank and player on a clock that the tests advance
 * by hand. The fakes change the same `player` that the mocked getters read, so each batch is
 * computed from the balance that the previous step left.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { EVT } from '../../framework/core/evt'
import { ServiceCenter } from '../../framework/core/service-center'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { mvc } from '../../net/core/mvc'
import { installMemoryHost, type MemoryHost } from '../../platform/host/memory'
import { GoldBrickMigration } from './gold-brick-migration'
import { UIEvents } from './ui-events'

const BRICK = 500000000

let host: MemoryHost
let player: { UID: number; bricks: number; happybean: number }
let bought: number[]
let banked: number[]
let bankAnswers: boolean
let refreshed: number
// Registered once for the whole run; the callback counts in the variable that `beforeEach` resets.
mvc.on(UIEvents.HALL_CURRENCY_REFRESH_ALL, () => refreshed++)

beforeEach(async () => {
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  host = await installMemoryHost()
  player = { UID: 1, bricks: 5, happybean: 0 }
  bought = []
  banked = []
  bankAnswers = true
  refreshed = 0
  vi.spyOn(mySelf, 'getItemNum').mockImplementation(() => player.bricks)
  vi.spyOn(mySelf, 'UID', 'get').mockImplementation(() => player.UID)
  vi.spyOn(mySelf, 'happybean', 'get').mockImplementation(() => player.happybean)
  vi.spyOn(configMgr, 'getConfig').mockReturnValue({ goldBrickItemId: 3, goldBrickMallId: 4 })
  Object.assign(plazaCtrl, {
    getAssetBankBalance() {},
    depositAssetBank(_type: number, amount: number) {
      // A silent bank keeps the coins and sends no answer, so the deposit stays pending until its
      // timeout.
      if (!bankAnswers) return
      banked.push(amount / BRICK)
      player.happybean -= amount
      mvc.send(EVT.UserAssetBankDepositResponse, { error: 0, msg: '' })
    },
  })
  ServiceCenter.instance.register({
    name: 'MallService',
    async purchase({ exchangeCount }: { exchangeCount: number }) {
      bought.push(exchangeCount)
      player.bricks -= exchangeCount
      player.happybean += exchangeCount * BRICK
      return { success: true }
    },
  } as never)
})

// An empty balance has room for floor(2147483647 / 500000000) = 4 bricks, so 5 bricks go as 4 and
// 1. The second `run` returns early because the first is still running, hence a single refresh.
test('bricks go to the bank in batches that the balance has room for', async () => {
  GoldBrickMigration.run()
  GoldBrickMigration.run()
  await host.clock.run(1000)
  expect([bought, banked, player.happybean, refreshed]).toEqual([[4, 1], [4, 1], 0, 1])
})

test('a full balance, a silent bank and another player end it', async () => {
  // Leaves room for 147483647 coins, less than one brick, so nothing is bought, yet the refresh is
  // still sent.
  player.happybean = 2000000000
  GoldBrickMigration.run()
  await host.clock.run(0)
  expect([bought, GoldBrickMigration.running, refreshed]).toEqual([[], false, 1])

  player.happybean = 0
  bankAnswers = false
  GoldBrickMigration.run()
  await host.clock.run(14999)
  expect([bought, GoldBrickMigration.running]).toEqual([[4], true])
  await host.clock.run(1)
  expect(GoldBrickMigration.running).toBe(false)

  bankAnswers = true
  Object.assign(player, { bricks: 9, happybean: 0 })
  GoldBrickMigration.run()
  await host.clock.run(50)
  // Changes the player during the 100 ms pause after the first batch, so the next check stops the
  // loop. The first 4 in `bought` comes from the silent bank's run.
  player.UID = 2
  await host.clock.run(1000)
  expect([bought, GoldBrickMigration.running]).toEqual([[4, 4], false])
})
