/*
 * Runs a `SigninModel` against a fake API and a content service whose replies come from `info` and
 * `definition`. The API handlers read `info` on each request, while the model reads `definition`
 * once in its constructor, so a test that changes `definition` must do so before `newModel`. Time
 * moves only when a test runs the world's clock, which starts each test on Monday, 5 January 2026,
 * at 09:00. Expiry of the cache, change of day and end of the activity are therefore reached by
 * exact steps.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { files } from '../../platform/engine/files'
import type { MemoryHost } from '../../platform/host/memory'
import { timeOf as at } from '../../sdk/http/calendar'
import { ServiceCenter } from '../core/service-center'
import { apiWorld } from '../managers/test-api'
import { AppEmbedModule } from '../ui/app-embed-module'
import { contentPath } from './app-content-loader'
import { SigninModel, SignPeriodType, SignTriggerType } from './signin-model'

const reward = (id: number, day: number) => ({
  reward_id: id,
  trigger_type: SignTriggerType.ADD_UP_SIGN_IN,
  trigger_param1: day,
  givepkg: [{ item_type: 9, item_param1: 100 * day, item_param2: 0 }],
})

let world: MemoryHost & { asked: string[] }
let info: object
const showToast = vi.fn()
let definition: object | null

beforeEach(async () => {
  for (const method of ['debug', 'info'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  world = await apiWorld({
    'GET /activity/signin/5': () => ({ code: 200, data: info }),
    'POST /activity/signin/5': () => ({ code: 200, data: { flag: '1021' } }),
    'PUT /activity/signin/award': () => ({ code: 200, data: {} }),
  })
  await world.clock.run(at('2026-01-05T09:00') - world.clock.now())
  // The start is in seconds and the end in milliseconds, since the model takes both. Their hours
  // must not matter: 18:00 is still ahead when a test starts, yet the activity is already open.
  // The rewards are listed out of order to show that the model sorts them by day.
  definition = {
    begin_time: at('2026-01-05T18:00') / 1000,
    end_time: at('2026-01-07T01:00'),
    period_type: SignPeriodType.WEEK,
    signin_rewards: [reward(3, 3), reward(1, 1)],
  }
  ServiceCenter.instance.register({ name: 'AppContentService', getSigninByClassId: () => definition } as never)
  AppEmbedModule.instance.registAdapter({
    showToast,
    // Hands the items back unchanged, so that a test sees exactly what the model has passed in.
    convertGivepkgToRewards: (items: unknown) => items,
  } as never)
})

const newModel = () => new SigninModel(5, { mainTriggerType: SignTriggerType.ADD_UP_SIGN_IN })

/** Waits for the answer. Gives the result of `work`, or the code of its error. */
async function settle<T>(work: Promise<T>): Promise<T | number> {
  // The error is caught before the clock runs, because a request that fails meanwhile would
  // otherwise count as an unhandled rejection.
  const result = work.catch((error) => error.code as number)
  await world.clock.run(10)
  return result
}

test('signs in and claims', async () => {
  // Reward 3 is in the content and takes only its state from here. Reward 8 isn't, so the model
  // has to build it from this description.
  info = {
    user_signin_data_dto: { total_signin_times: 2, signin_flags: '102x', last_signin_time: '2026-01-05 08:00:00' },
    award_info_volist: [
      { signin_reward_id: 3, cumulative_rewarded: 0, day_index: 30 },
      {
        signin_reward_id: 8,
        trigger_param1: 2,
        cumulative_rewarded: 2,
        givepkg_info_vo: { givepkg_items: [{ give_item_type: 1, give_item_param1: 5, give_item_param2: 6 }] },
      },
    ],
  }
  const model = newModel()
  await settle(model.requestSignInfo())
  expect([model.getSigninFlags(), model.getTotalSigninDay(), model.isTodaySignined()]).toEqual([[1, 0, 2, 0], 2, true])
  expect(model.getSignRewards().map((each) => [each.rewardId, each.cumulativeRewarded, each.dayIndex])).toEqual([
    [1, undefined, undefined],
    [8, 2, undefined],
    [3, 0, 30],
  ])
  // The server's item has no count, which becomes 0.
  expect(model.getSigninReward(2)!.rewards).toMatchObject([{ item_type: 1, item_param1: 5, item_count: 0 }])

  // A day later the last check-in is no longer today's, so the next one is number 2 + 1 = 3. The
  // reply's flags `1021` then give a total of 3, with day 2 still missed.
  await world.clock.run(86400000)
  expect(model.getCurrentSigninDayNo()).toBe(3)
  await settle(model.requestDoSignin())
  expect([model.getTotalSigninDay(), model.isTodaySignined(), model.isDaySignined(2)]).toEqual([3, true, false])
  expect(model.getSigninReward(3)!.cumulativeRewarded).toBe(1)
  await settle(model.requestSignReward(3, 30))
  expect(model.getSigninReward(3)!.cumulativeRewarded).toBe(2)
})

test('last week counts for nothing', async () => {
  // 4 January is the Sunday before the current week, so the record is emptied and the claimed
  // state 2 falls back to 0.
  info = {
    user_signin_data_dto: { total_signin_times: 2, signin_flags: '11', last_signin_time: '2026-01-04 08:00' },
    award_info_volist: [{ signin_reward_id: 1, cumulative_rewarded: 2, day_index: 1 }],
  }
  const model = newModel()
  await settle(model.requestSignInfo())
  expect([model.isNewPeriod(), model.getTotalSigninDay(), model.getSigninReward(1)]).toMatchObject([
    true,
    0,
    { cumulativeRewarded: 0, dayIndex: undefined },
  ])
})

test('asks the server only when it must, and only on its days', async () => {
  info = {}
  const model = newModel()
  const uid = vi.spyOn(theMyself, 'getId').mockReturnValue(7)
  // Both calls start before any answer, so the second is refused with 1015 while the first goes
  // on.
  const [first, second] = [model.requestSignInfo(), model.requestSignInfo()]
  expect(await settle(second)).toBe(1015)
  const reply = await first
  // Still within the 1200000 milliseconds of the cache; the 20000 further down go past them.
  await world.clock.run(1190000)
  expect([await settle(model.requestSignInfo()), world.asked.length]).toEqual([reply, 1])

  const asks = async () => {
    const before = world.asked.length
    await settle(model.requestSignInfo())
    return world.asked.length - before
  }
  await world.clock.run(20000)
  expect([await asks(), await asks()]).toEqual([1, 0])
  uid.mockReturnValue(8)
  expect(await asks()).toBe(1)
  // A granted claim drops the cached answer, so the next call asks again.
  await settle(model.requestSignReward(1, 1))
  expect(await asks()).toBe(1)
  await world.clock.run(at('2026-01-05T23:59') - world.clock.now())
  // The elements are evaluated in order, so the clock passes midnight between the two calls. The
  // second asks although the answer is only two minutes old, because it is of another day.
  expect([await asks(), await world.clock.run(120000), await asks()]).toEqual([1, undefined, 1])

  // The activity ends at 01:00 on this day, but the whole day counts. One minute later it is
  // closed.
  await world.clock.run(at('2026-01-07T23:59') - world.clock.now())
  expect(model.getCurrentDayNo()).toBe(3)
  await world.clock.run(60000)
  expect([model.getCurrentDayNo(), await settle(model.requestSignInfo())]).toEqual([0, 1014])
})

test('a sign-in that the content does not have is closed', async () => {
  definition = null
  const model = newModel()
  expect([model.getCurrentDayNo(), await settle(model.requestSignInfo())]).toEqual([0, 1014])
  // Without any content, the missing sign-in is only logged.
  expect(showToast).not.toHaveBeenCalled()
  // With a content file on the device, the same missing sign-in is shown to the player.
  files.writeText(contentPath('mall/config/mall_instances.json'), '[]')
  newModel()
  expect(showToast).toHaveBeenCalledWith('[SigninModel] Signin [classId: 5] not found!', 2)
})
