/*
 * Checks when values reach the device, when they end and who sees them. Each test gets a new
 * service, an empty store and a clock that it moves by hand. Where the difference matters, a test
 * looks at `device.keys()` for what is written and at `service.get` for what the service answers.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { memoryStore, type TextStore, useStorage } from '../../platform/engine/storage'
import { DataStorageService } from './data-storage-service'

let clock: HandClock
let device: TextStore
let service: DataStorageService

beforeEach(() => {
  clock = new HandClock()
  useClock(clock)
  device = memoryStore()
  useStorage(device)
  service = new DataStorageService()
  vi.spyOn(console, 'error')
    .mockReset()
    .mockImplementation(() => {})
})

/**
 * Two steps of 0.5 seconds reach the flush interval of 1 second.
 */
const flush = () => {
  service.onUpdate(0.5)
  service.onUpdate(0.5)
}

test('a value is there at once and written with the next flush, or at once when asked', () => {
  service.onLogin(123)
  service.set('a', [1])
  service.onUpdate(0.5)
  service.set('b', 2, 'app', 0, true)
  expect(device.keys()).toEqual(['lumbra_app_b'])
  expect(service.get('a')).toEqual([1])
  service.onUpdate(0.5)
  expect(device.keys()).toEqual(['lumbra_app_b', 'lumbra_user_123_a'])
  // The flush has taken the value out of the cache, so this one is read back from the device.
  expect(service.get('a')).toEqual([1])
})

test('a value ends with its time', () => {
  service.set('short', 1, 'app', 90.5)
  service.set('long', 1, 'app')
  // The 90.5 seconds are rounded down to 90.
  expect(['short', 'long', 'none'].map((key) => service.getRemainingExpireTime(key))).toEqual([90, 0, -1])
  flush()
  expect(service.getRemainingExpireTime('short')).toBe(90)
  clock.advance(91000)
  expect([service.get('short'), service.exists('short'), service.exists('long')]).toEqual([null, false, true])
  // Reading the expired value has only marked it as removed. This flush deletes it from the
  // device.
  flush()
  expect(device.keys()).toEqual(['lumbra_app_long'])
})

test('a removed value is gone at once, unless it is set again', () => {
  for (const key of ['a', 'b', 'c']) service.set(key, 1, 'app', 0, true)
  service.remove('a')
  service.remove('b')
  service.remove('c', true)
  service.set('b', 2, 'app')
  expect(['a', 'b', 'c'].map((key) => service.get(key))).toEqual([null, 2, null])
  // The record of "a" is still stored, although `get` already gives null. Setting "b" again has
  // cancelled its removal.
  expect(device.keys()).toEqual(['lumbra_app_a', 'lumbra_app_b'])
  flush()
  expect(device.keys()).toEqual(['lumbra_app_b'])
})

test('each user has his own values and sees those of the device', () => {
  service.set('a', 'device', 'app', 0, true)
  service.onLogin(3)
  service.set('a', 'three')
  // The login flushes before it changes the user, so "three" is stored for user 3 and not for user
  // 5.
  service.onLogin(5)
  expect(service.get('a')).toBe('device')
  service.onLogin(3)
  expect(service.get('a')).toBe('three')
  // This key has the service's prefix, but its text is no record, so `clear` leaves it alone.
  device.set('lumbra_foreign', 'no record')
  service.clear('user')
  expect(device.keys()).toEqual(['lumbra_app_a', 'lumbra_foreign'])
})

test('what can’t be written waits, what can’t be read counts as absent', () => {
  // Only writing fails here. The record stays in the cache after each failure, and the first flush
  // with the working store writes it.
  useStorage({
    ...device,
    set: () => {
      throw new Error('full')
    },
  })
  service.set('a', 1, 'app', 0, true)
  flush()
  useStorage(device)
  flush()
  expect(device.keys()).toEqual(['lumbra_app_a'])

  device.set('lumbra_app_a', '{"value":')
  expect([service.get('a'), service.exists('a'), service.getRemainingExpireTime('a')]).toEqual([null, false, -1])
})
