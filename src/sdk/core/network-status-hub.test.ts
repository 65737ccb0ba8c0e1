/*
 * Checks the network hub through the service, once with a simulated Android app that sends
 * messages and once as a browser page. Together the tests cover when listeners are heard, how
 * messages are read and which network types come out.
 */
import { expect, test, vi } from 'vitest'
import { readNetworkStatus } from './network-status-hub'
import { sdkWorld } from './test-world'

test('the network is watched while somebody listens', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { service, native } = await sdkWorld({ isNative: true, facts: { platform: 'android' } })
  const change = (text: string) => native.say('bridge_event_platformNetChange', text)
  const broken = () => {
    throw new Error('broken')
  }
  const heard: unknown[] = []
  const listener = (status: unknown) => heard.push(status)
  service.onNetworkStatusChange(broken)
  service.onNetworkStatusChange(listener)
  // Registering the same listener twice has no effect, so the 4g message is heard once.
  service.onNetworkStatusChange(listener)
  change('{"isConnected":true,"networkType":"4g"}')
  // Unreadable JSON is skipped, whereas the empty message below counts as disconnected with an
  // unknown type.
  change('torn{')
  service.offNetworkStatusChange(listener)
  service.offNetworkStatusChange(broken)
  change('{}')
  service.onNetworkStatusChange(listener)
  change('')
  expect(heard).toEqual([
    { isConnected: true, networkType: '4g' },
    { isConnected: false, networkType: 'unknown' },
  ])
  expect(readNetworkStatus('{"isConnected":"true"}')).toEqual({ isConnected: false, networkType: 'unknown' })
})

test('in a browser it follows the page', async () => {
  const { service, host } = await sdkWorld()
  const heard: unknown[] = []
  service.onNetworkStatusChange((status) => heard.push(status.networkType, service.getNetworkType()))
  host.setNetwork('none')
  host.setNetwork('wifi')
  // Each change adds two entries. For wifi the hub's status says "unknown", while getNetworkType
  // gives "wifi".
  expect(heard).toEqual(['none', 'none', 'unknown', 'wifi'])
})
