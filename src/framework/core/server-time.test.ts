/*
 * Runs the server time and the network readiness on a clock that the tests move by hand. `load`
 * builds a fresh set of modules for each test, because `server-time` starts its tick and its
 * listeners as soon as it is imported. The tests then play the lobby's part: they send its events
 * on the bus and switch `plazaCtrl.working`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { HandClock } from '../../platform/base/hand-clock'

let clock: HandClock
/** Milliseconds by which the host runs each time-out late. */
let lateness = 0

async function load() {
  vi.resetModules()
  const { useClock } = await import('../../platform/base/clock')
  clock = new HandClock()
  const onTime = clock.setTimeout.bind(clock)
  clock.setTimeout = (run, ms) => onTime(run, ms + lateness)
  // The hand clock must be in place before `server-time` is imported, or its first tick would be
  // set on another clock.
  useClock(clock)
  const { mvc } = await import('../../net/core/mvc')
  const { EVT } = await import('./evt')
  const { laterSingletons } = await import('./later-singletons')
  const { timer } = await import('./timer')
  const time = await import('./server-time')
  const plazaCtrl = { working: false, querySystemTime: vi.fn() }
  laterSingletons.plazaCtrl = plazaCtrl as never
  timer.start()
  return { mvc, EVT, plazaCtrl, time }
}

beforeEach(() => {
  lateness = 0
  vi.spyOn(console, 'debug').mockImplementation(() => {})
})

test('follows the server, and loses nothing to late ticks', async () => {
  lateness = 4
  const { mvc, EVT, time } = await load()
  const start = time.serverTime
  clock.advance(251000)
  // Ticks come every 1004 ms, so 250 of them fill the 251 seconds. Counting one second per tick
  // would give 250.
  expect(time.serverTime - start).toBe(251)

  lateness = 0
  clock.advance(2000)
  mvc.send(EVT.SyncSystemTime, 5000)
  clock.advance(10500)
  expect(time.serverTime).toBe(5010)
})

test('the network is ready from the lobby’s initialisation until the lobby is lost or left', async () => {
  const { mvc, EVT, plazaCtrl, time } = await load()
  const answers: unknown[] = []
  const wait = () => time.waitNetworkReady().then((ready) => answers.push([ready, time.isNetworkReady()]))
  plazaCtrl.working = true

  wait()
  await clock.run(2900)
  // `working` alone isn't enough: without `PlazaInited` the wait ends at its limit of 3000 ms.
  expect(answers).toEqual([])
  await clock.run(200)
  expect(answers).toEqual([[false, false]])

  wait()
  await clock.run(1000)
  mvc.send(EVT.PlazaInited)
  expect(plazaCtrl.querySystemTime).toHaveBeenCalledOnce()
  await clock.run(0)
  expect(answers[1]).toEqual([true, true])
  clock.skip(3600000)
  await clock.run(1000)
  expect(plazaCtrl.querySystemTime, 'after a leap of the time').toHaveBeenCalledTimes(2)

  plazaCtrl.working = false
  // Long enough for the 500 ms poll to notice the lost lobby. After that, `working` alone doesn't
  // restore readiness, and a new `PlazaInited` is needed.
  await clock.run(600)
  plazaCtrl.working = true
  expect(time.isNetworkReady()).toBe(false)
  mvc.send(EVT.PlazaInited)
  expect(time.isNetworkReady()).toBe(true)
  mvc.send(EVT.LoginOut)
  expect(time.isNetworkReady()).toBe(false)
})
