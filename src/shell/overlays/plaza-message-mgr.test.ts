/*
 * Checks how the lobby's messages are filtered, held back until the hall opens, and played by the
 * marquee. The tests share the manager singleton, the `vip` record and the list `heard`, which
 * collects the texts in the order in which the manager sends them. Time passes only through
 * `clock.run`, so the delay after the opening of the hall can be tested on both sides.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import common from '../../../assets/hall/fui/common'
import { mySelf } from '../../framework/managers/my-self'
import { mvc } from '../../net/core/mvc'
import { installMemoryHost } from '../../platform/host/memory'
import type { UiList } from '../../platform/ui/list'
import { AppConfigMgr } from '../common/app-config-mgr'
import { UIEvents } from '../common/ui-events'
import { type PlazaMessage, PlazaMessageMgr } from './plaza-message-mgr'
import { TrumpetComp } from './trumpet-comp'

const { clock } = await installMemoryHost({ assets: { 'hall/fui/common.ts': common } })

const manager = PlazaMessageMgr.instance
const vip = { level: 5, isFrozen: false }
let heard: string[] = []

mvc.on(UIEvents.EVENT_PLAZA_MESSAGE, ({ strMsg }: PlazaMessage) => heard.push(strMsg), {})

const system = (strMsg: string, flag = 4): PlazaMessage => ({ msgType: 0, flag, strMsg })
const login = (userId: number): PlazaMessage => ({ msgType: 8, flag: 4, strMsg: JSON.stringify({ userId }) })
/**
 * It is compared as a string, so the keys must stand in the order in which `ownLogin` writes them.
 */
const own = JSON.stringify({ userId: 7, level: 5, nickname: 'Ada' })

beforeEach(() => {
  heard = []
  // Stops a timer left by the previous test and makes the next opening of the hall count as the
  // first again.
  manager.release()
  vi.spyOn(mySelf, 'UID', 'get').mockReturnValue(7)
  Object.assign(mySelf, { name: 'Ada', getAristocratInfoById: () => vip })
  vi.spyOn(AppConfigMgr.instance, 'getAppConfig').mockReturnValue({ aristocratSchemeId: 2 })
  // Level 5 has no entry and level 4 no `Marquee`, so `getMarqueeCfg(5)` steps down to level 3.
  // Without that entry the own login would not be announced.
  vi.spyOn(AppConfigMgr.instance, 'getAristocratConfig').mockReturnValue({ 3: { Marquee: { type: 2 } }, 4: {} })
})

// Bit 4 is needed, and bit 1 beside it keeps the message out: 6 is 4 + 2 and runs, 5 is 4 + 1 and
// doesn't.
test.each([
  [4, true],
  [5, false],
  [6, true],
  [7, false],
  [2, false],
])('flag %i runs through the marquee: %s', (flag, runs) => {
  manager.setHallReady(true)
  manager.insertPlazaMsg(system('公告', flag))
  expect(manager.getSystemMessageCount()).toBe(runs ? 1 : 0)
})

test('the first hall begins with the own login and what came before', async () => {
  manager.insertPlazaMsg(system('公告'))
  manager.insertPlazaMsg(login(7))
  manager.insertPlazaMsg(login(8))
  manager.setHallReady(true)
  // 900 ms is still within the delay of 1000 ms; the next 200 ms pass it.
  await clock.run(900)
  expect(heard).toEqual([])
  await clock.run(200)
  expect(heard).toEqual([own, '公告', login(8).strMsg])

  // After a game nothing is announced again, and messages that came during the game are dropped as outdated.
  manager.setHallReady(false)
  // This waits in `pending`, not in a queue, and the second opening returns early without reading
  // `pending`. The count in `heard` therefore stays at 3.
  manager.insertPlazaMsg(system('过时'))
  manager.setHallReady(true)
  await clock.run(2000)
  expect([heard.length, manager.hasMessages()]).toEqual([3, false])
})

test('a frozen VIP is not announced, but messages still come', async () => {
  vip.isFrozen = true
  manager.insertPlazaMsg(system('公告'))
  manager.setHallReady(true)
  await clock.run(1100)
  // The record is shared, so it is restored before the assertion, which could end the test early.
  vip.isFrozen = false
  expect(heard).toEqual(['公告'])
})

test('the marquee runs all messages that wait and then tells so', async () => {
  const marquee = await TrumpetComp.createAsync()
  const texts = () => marquee.getChild<UiList>('content_list')!.items.map((item) => item.text)
  const onDone = vi.fn()
  manager.setHallReady(true)
  // The marquee takes its text from the manager and not from the argument, so each message must be
  // inserted first. The second call finds the marquee playing and does nothing.
  for (const text of ['第一条', '第二条']) {
    manager.insertPlazaMsg(system(text))
    marquee.addTrumpet(text, onDone)
  }
  await clock.run(1000)
  expect(texts()).toEqual(['第一条'])
  await clock.run(4000)
  expect(texts()).toEqual(['第二条'])
  expect(onDone).not.toHaveBeenCalled()
  await clock.run(5000)
  expect([texts(), onDone.mock.calls.length]).toEqual([[], 1])
})
