/*
 * Runs CurrencyTraceSync through one long sequence of bus events and checks which pairs of
 * balances reach the analytics. Each step changes the faked lobby or table, sends one event and
 * compares the pairs sent since the step began. The steps build on each other, because the module
 * remembers the last pair it sent and skips an equal one, so moving a step changes what later
 * steps expect.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { GameStateCode } from '../../framework/core/enums'
import { EVT } from '../../framework/core/evt'
import { mySelf } from '../../framework/managers/my-self'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { type BusEvent, mvc } from '../../net/core/mvc'
import { UpdateDefine } from '../../net/defs/update-define'
import { TOVI } from '../../sdk/core/service'
import { GoldBrickMigration } from '../common/gold-brick-migration'
import { CurrencyTraceSync } from './currency-trace-sync'

const { USER_FIELD_GOLD, USER_FIELD_WEALTH } = UpdateDefine

const lobby = { zb: 0, happybean: 0 }
/**
 * A null `client` means that the player is in the hall, so the balances come from `lobby`. Once
 * `sit` has set a client, they come from the table.
 */
const table = { client: null as object | null }
let sent: unknown[] = []

const sit = (gold: number, hpBean: number) => {
  table.client = { getMyself: () => ({ getGold: () => gold, getHpBean: () => hpBean }) }
}

beforeEach(() => {
  vi.spyOn(console, 'debug').mockImplementation(() => {})
  vi.spyOn(TOVI.Service.instance(), 'setSharedProperties').mockImplementation((properties) => {
    sent.push([properties.take_zcoin_num, properties.take_gcoin_num])
  })
  // The getters read the fakes at every access, so a step can change the balances after the spies
  // are in place.
  vi.spyOn(mySelf, 'zb', 'get').mockImplementation(() => lobby.zb)
  vi.spyOn(mySelf, 'happybean', 'get').mockImplementation(() => lobby.happybean)
  vi.spyOn(roomCtrl, 'client', 'get').mockImplementation(() => table.client as never)
})

test('the analytics know the balances of the place where the player is', () => {
  CurrencyTraceSync.init()
  // The second call returns at once, because the first one has set the module's listening flag.
  CurrencyTraceSync.init()
  // An empty list means that the event must send nothing. The wealth update, for example, leaves
  // the new 6 unsent until the gold update sends [6, 100]. In the room, the hall's gold update is
  // ignored, and 800 goes out only with GameUserUpdate. While the migration runs, the coins stay
  // at the last sent 100 although the lobby says 7, so only the change of `zb` to 8 leads to [8,
  // 100].
  const steps: [name: BusEvent, data: unknown, change: () => unknown, expected: unknown[]][] = [
    [EVT.PlazaUserCreate, undefined, () => Object.assign(lobby, { zb: 5, happybean: 100 }), [[5, 100]]],
    [EVT.PlazaUserCreate, undefined, () => {}, []],
    [EVT.UpdatePlazaUser, [USER_FIELD_WEALTH], () => Object.assign(lobby, { zb: 6 }), []],
    [EVT.UpdatePlazaUser, [USER_FIELD_GOLD], () => {}, [[6, 100]]],
    [EVT.RoomInited, true, () => sit(6, 900), [[6, 900]]],
    [EVT.UpdatePlazaUser, [USER_FIELD_GOLD], () => sit(6, 800), []],
    ['GameUserUpdate', {}, () => {}, [[6, 800]]],
    [EVT.GameStateChange, { code: GameStateCode.Plaza }, () => Object.assign(table, { client: null }), [[6, 100]]],
    [EVT.PlazaUserCreate, undefined, () => Object.assign(GoldBrickMigration, { running: true }), []],
    [EVT.PlazaUserCreate, undefined, () => Object.assign(lobby, { happybean: 7 }), []],
    [EVT.PlazaUserCreate, undefined, () => Object.assign(lobby, { zb: 8 }), [[8, 100]]],
  ]
  for (const [name, data, change, expected] of steps) {
    sent = []
    // The change comes before the event, because the listeners read the balances while the event
    // is being sent.
    change()
    mvc.send(name, data)
    // The event's name is on both sides only so that a failure shows which step it belongs to.
    expect([name, sent]).toEqual([name, expected])
  }
  GoldBrickMigration.running = false
})
