/*
 * Runs the settings and the chat pause against a clock that the test moves by hand. The storage
 * service is registered midway, so the switch is read both without and with a store.
 */
import { expect, test, vi } from 'vitest'
import { ServiceCenter } from '../../framework/core/service-center'
import { DataStorageService } from '../../framework/services/data-storage-service'
import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { GameCustomDataManager } from './game-custom-data-manager'

test('the table shakes unless the player has turned it off, and he speaks every three seconds at most', () => {
  for (const method of ['debug', 'info'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  const clock = new HandClock()
  useClock(clock)
  const data = GameCustomDataManager.instance
  expect(data.getShakeEffectSwitch()).toBe(false)
  ServiceCenter.instance.register(new DataStorageService())
  expect(data.getShakeEffectSwitch()).toBe(true)
  data.setShakeEffectSwitch(false)
  expect(data.getShakeEffectSwitch()).toBe(false)

  const isSilent = [data.isChatTimeCD()]
  data.setChatSendTime()
  // The pause is 3000: after 2999 a message is still too early, and 1 more ends the wait.
  for (const ms of [2999, 1]) {
    clock.advance(ms)
    isSilent.push(data.isChatTimeCD())
  }
  expect(isSilent).toEqual([false, true, false])
})
