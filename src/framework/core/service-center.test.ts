/*
 * Checks the registry of `ServiceCenter` and the way it calls hooks, using centers of their own
 * instead of the shared instance. The second test drives the real `timer` and bus by hand, with
 * one service that throws, one without hooks and one that records what it gets.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { EVT } from './evt'
import { type Service, ServiceCenter } from './service-center'
import { timer } from './timer'

beforeEach(() => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
})

test('a later service takes the place of an earlier one of its name', () => {
  const center = new ServiceCenter()
  const later: Service = { name: 'ResService' }
  for (const service of [{ name: 'ResService' }, { name: 'MallService' }, later]) center.register(service)
  // The replacement keeps the place of the first 'ResService' in the order, as a `Map` does when a
  // key is set again.
  expect(center.listServiceNames()).toEqual(['ResService', 'MallService'])
  expect(center.getService('ResService')).toBe(later)
  expect([center.unregister('ResService'), center.unregister('ResService')]).toEqual([true, false])
})

test('gives every service its time and its user, whatever another one does', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const center = new ServiceCenter()
  const seen: unknown[] = []
  const broken = () => {
    throw new Error('broken')
  }
  center.register({ name: 'broken', onUpdate: broken, onLogin: broken })
  center.register({ name: 'idle' })
  center.register({ name: 'busy', onUpdate: (s) => seen.push(s), onLogin: (uid) => seen.push(uid) })
  center.start()
  center.start()
  // The second `start` only warns. Another interval would give `busy` its ticks twice.
  expect(warn).toHaveBeenCalledOnce()

  timer.update(9000)
  timer.update(9000)
  theMyself.setId(7)
  mvc.send(EVT.LoginSuccess)
  expect(seen).toEqual([0.5, 7])
  // One error comes from `onUpdate` of the broken service and one from its `onLogin`.
  expect(error).toHaveBeenCalledTimes(2)

  center.stop()
  timer.update(9000)
  timer.update(9000)
  expect(seen).toHaveLength(2)
})
