/*
 * Drives one `ReliefService` against an in-memory server that answers with whatever `reply` holds
 * at that moment. The steps build on each other: a full answer, a granted claim, then a refusal
 * that must leave the data alone.
 */
import { expect, test, vi } from 'vitest'
import { installMemoryHost } from '../../platform/host/memory'
import { quillo } from '../../sdk/http'
import { ReliefService } from './relief-service'

test('knows what the server last told, and keeps it through a failure', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { clock, network } = await installMemoryHost()
  Object.assign(quillo, { stage: 'prev', domain: 'api.test', tokenExpireTime: Number.POSITIVE_INFINITY })
  const service = new ReliefService()
  // Gives a rejection's reason like a value, so that a refused claim can be compared in the same
  // way as a granted one.
  const answered = async <T>(asked: Promise<T>): Promise<T | undefined> => {
    let answer: T | undefined
    asked.then(
      (value) => (answer = value),
      (reason) => (answer = reason),
    )
    await clock.run(10)
    return answer
  }
  let reply: unknown = {
    code: 200,
    data: {
      daily_relieve_times: 3,
      today_relieve_times: 1,
      assets_relief_cond: 900,
      givepkg: { givepkg_items: [{ give_item_param1: 5000 }] },
    },
  }
  network.serve('http://api.test/activity/relief/4', () => ({ body: reply }))

  await answered(service.initReliefInfo(4, 1, 2))
  expect(service.getReliefInfo()).toMatchObject({ totalCount: 3, currentCount: 2, reliefCount: 5000, reliefLimit: 900 })

  // This answer has neither coins nor limit, so 5000 and 900 are kept from before, and 3 - 2
  // leaves one claim.
  reply = { code: 200, msg: '', data: { daily_relieve_times: 3, today_relieve_times: 2 } }
  expect(await answered(service.getReliefRewards(4, 1, 2))).toEqual(reply)
  const info = { totalCount: 3, currentCount: 1, reliefCount: 5000, reliefLimit: 900 }
  expect(service.getReliefInfo()).toMatchObject(info)

  reply = { code: 80001, msg: '请先取出保险箱的金币' }
  expect(await answered(service.getReliefRewards(4, 1, 2))).toMatchObject(reply as object)
  // The query now gets the refusal too, and `take` returns before it changes anything.
  await answered(service.initReliefInfo(4, 1, 2))
  expect(service.getReliefInfo()).toMatchObject(info)
})
