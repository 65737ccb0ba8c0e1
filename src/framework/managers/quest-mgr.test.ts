/*
 * Runs `QuestManager` against a server and a clock in memory. `beforeEach` puts quest 9 into the
 * operator's content, lets a new manager read it, and gives the player a matching `state`. The
 * tests then change `state`, the room's data or the server's `code`, and look at the `Quest` view,
 * the events sent and the times of the requests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { UpdateDefine } from '../../net/defs/update-define'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { Quest as QuestState } from '../../net/lobby/model/quest'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { ServiceCenter } from '../core/service-center'
import { timer } from '../core/timer'
import { AppEmbedModule } from '../ui/app-embed-module'
import { QuestManager } from './quest-mgr'
import { apiWorld } from './test-api'

const record = {
  quest_id: 9,
  display_title: '打三局',
  max_repeat_times: 3,
  givepkg: [{ item_type: 9, item_param1: 100, item_param2: 0 }],
  req_event_count1: 3,
  object_text2: '二',
}
let world: Awaited<ReturnType<typeof apiWorld>>
let questMgr: QuestManager
let state: QuestState
/**
 * Read at each request, so a test must set it before it claims a reward.
 */
let code: number
let times: number[]
const rewarded = vi.fn()
const completeQuest = vi.fn()

beforeEach(async () => {
  for (const method of ['debug', 'info', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  // `rewarded` and `completeQuest` are shared by the tests, so the calls of an earlier test would
  // be counted too.
  vi.clearAllMocks()
  times = []
  world = await apiWorld({
    'PUT /quest/9': () => {
      times.push(world.clock.now())
      return { code, msg: '还没完成', data: { n: 1 } }
    },
  })
  ServiceCenter.instance.register({ name: 'AppContentService', getAllQuests: () => ({ 218: [record] }) } as never)
  Object.assign(laterSingletons, { roomCtrl: { self: null }, plazaCtrl: { completeQuest } })
  mvc.on(EVT.QuestGetRewardSuc, rewarded)
  timer.start()
  questMgr = new QuestManager()
  // Needs the content service registered above, and creates the prototype of quest 9 that
  // `state.reset` is given below.
  questMgr.init()
  state = new QuestState(9)
  state.reset(theObjectMgr.findQuestPrototype(9))
  theMyself.addQuest(state)
})

afterEach(() => {
  timer.shutdown()
  mvc.offAll(questMgr)
})

test('a quest shows what the content says and how far the player is', () => {
  state.setStatus(UpdateDefine.QUEST_STATUS_ACCEPT)
  state.setEventCount(0, 1)
  // The unfinished run is counted here, so 2 - 1 = 1 run is done and 3 - 1 = 2 are left. For the
  // events, 3 - 1 = 2.
  state.acceptCount = 2
  const quest = questMgr.getQuest(9)
  expect(quest).toMatchObject({
    valid: true,
    title: '打三局',
    givePkgItems: [{ giveItemType: 9, param1: 100, param2: 0 }],
    leftEventCount: 2,
    leftTimes: 2,
    rewardable: false,
  })
  expect(questMgr.getQuest(9)).toBe(quest)
  expect(questMgr.getQuest(8)).toMatchObject({ valid: false, title: '', leftTimes: 1 })
})

test('at the table the room counts, and the lobby says what is over', () => {
  const atTable = new QuestState(9)
  atTable.setStatus(UpdateDefine.QUEST_STATUS_ACCEPT)
  Object.assign(laterSingletons, { roomCtrl: { self: { findQuest: () => atTable } } })
  state.setStatus(UpdateDefine.QUEST_STATUS_ACCEPT)
  state.setEventCount(0, 1)
  // Must come after the lobby's change, because the room's data wins only with the higher
  // `messageNumber`.
  atTable.setEventCount(0, 2)
  expect(questMgr.getQuest(9).eventCount).toBe(2)

  state.setStatus(UpdateDefine.QUEST_STATUS_SUCCESS)
  expect(questMgr.getQuest(9).rewardable).toBe(true)
  state.setRewarded(true)
  // The table is now changed last, but the lobby's complete data still wins, so `finished` sees
  // the reward.
  atTable.setStatus(UpdateDefine.QUEST_STATUS_SUCCESS)
  atTable.setEventCount(0, 3)
  expect(questMgr.getQuest(9).finished).toBe(true)

  // On a new day the quest begins again.
  state.setStatus(UpdateDefine.QUEST_STATUS_ACCEPT)
  // The lobby is no longer complete but is newer, so its 0 counts and not the table's 3.
  state.setEventCount(0, 0)
  expect(questMgr.getQuest(9)).toMatchObject({ completed: false, eventCount: 0 })
})

test('a reward that is wanted early is taken when the quest is complete', async () => {
  code = 200
  state.setStatus(UpdateDefine.QUEST_STATUS_ACCEPT)
  questMgr.getQuestReward(9)
  mvc.send(EVT.QuestUpdated, 9)
  expect(completeQuest).toHaveBeenCalledExactlyOnceWith(9)
  state.setStatus(UpdateDefine.QUEST_STATUS_SUCCESS)
  mvc.send(EVT.QuestUpdated, 9)
  // The first update after completion removed 9 from `wanted`, so this one must not claim again.
  mvc.send(EVT.QuestUpdated, 9)
  await world.clock.run(100)
  expect(rewarded.mock.calls).toEqual([[{ quest_id: 9, success: true, data: { n: 1 } }]])
})

test('the server is asked again three times, each later than before', async () => {
  const toast = vi.spyOn(AppEmbedModule.instance, 'showToast')
  code = 2006008
  for (let claim = 0; claim < 2; claim++) {
    times = []
    questMgr.requestReward(9)
    await world.clock.run(5000)
    // Gaps between requests in tenths of a second: 400 ms times 1, 2 and 3 gives 4, 8 and 12.
    // Together that is 2.4 seconds, well within the 5 seconds run above.
    const waits = times.slice(1).map((time, index) => Math.round((time - times[index]!) / 100))
    expect(waits).toEqual([4, 8, 12])
  }
  // One message per claim, after its last retry.
  expect(toast.mock.calls).toEqual([['还没完成'], ['还没完成']])
  expect(rewarded).not.toHaveBeenCalled()
})

test('remembers what the player gave up', () => {
  questMgr.addGivenUp(1)
  questMgr.addGivenUp(2)
  questMgr.delGivenUp(1)
  expect([questMgr.isGivenUp(1), questMgr.givenUpQuests]).toEqual([false, [2]])
})
