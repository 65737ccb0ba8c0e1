import { type Mock, vi } from 'vitest'
import type { FakeNative } from '../../platform/host/fake-native'
import type { HostFacts } from '../../platform/host/host'
import type { MemoryDevice } from '../../platform/host/memory'
import type { Fields, PluginEntry, SdkConfig } from './sdk-types'

// Allow a minute for each test, because the first test of a file has to load all modules of the SDK.
vi.setConfig({ testTimeout: 60_000 })

type Stub<Name extends string> = Record<Name, Mock>

type ApiName =
  | 'appLogin'
  | 'appPay'
  | 'forThisLogin'
  | 'forThisPayment'
  | 'getDeviceId'
  | 'getOsName'
  | 'getPlatform'
  | 'notifyLoginFail'
  | 'notifyLoginSuccess'
  | 'notifyPayFail'
  | 'notifyPaySuccess'
  | 'refreshOAuthToken'
  | 'setLoginCallback'
type UiName = 'closeLoginUI' | 'isLoginUIShowing' | 'showLogin' | 'showPay' | 'showToast'

/** An object that has a mock function under every name. */
const stub = <Name extends string>(): Stub<Name> =>
  new Proxy({} as Record<string, Mock>, {
    get(known, name: string) {
      known[name] ??= vi.fn()
      return known[name]
    },
  }) as Stub<Name>

const recorder: PluginEntry = { name: 'recorder', modules: ['analytics'] }

interface Options {
  config?: SdkConfig
  facts?: Partial<HostFacts>
  device?: MemoryDevice
  assets?: Record<string, unknown>
  /** Whether a native app runs around ours. */
  isNative?: boolean
}

/** The SDK's core loaded afresh on a host in memory, with stand-ins for its screens and its account service. */
export async function sdkWorld({ config, facts, device, assets, isNative }: Options = {}) {
  vi.resetModules()
  vi.spyOn(console, 'info').mockImplementation(() => {})
  const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { FakeNative } = await import('../../platform/host/fake-native')
  const { installMemoryHost } = await import('../../platform/host/memory')
  const { host } = await import('../../platform/host/host')
  const { mvc } = await import('../../net/core/mvc')
  const { sdk } = await import('./ports')
  const { pluginModules } = await import('./plugins')
  const { ToviComponent } = await import('./tovi-component')
  const { TOVI } = await import('./service')

  const native: FakeNative = new FakeNative()
  const memory = await installMemoryHost({ facts, device, assets, native: isNative ? native : undefined })
  const api = stub<ApiName>()
  const ui = stub<UiName>()
  let login = 0
  api.setLoginCallback.mockImplementation(() => void login++)
  api.forThisLogin.mockImplementation((run) => {
    const own = login
    return (...args: unknown[]) => own === login && run(...args)
  })
  api.forThisPayment.mockImplementation((run) => run)
  memory.device.texts.set('tovi_device_id', 'D1')
  Object.assign(sdk, { api, ui, core: ToviComponent, compliance: stub() })

  /** What reached the analytics, in order. */
  const events: [name: string, fields: Fields][] = []
  pluginModules.set('recorder', {
    analytics: class {
      init() {}
      login() {}
      setShareProperties() {}
      setUserProperties() {}
      getDistinctId = () => 'distinct'
      logEventWithJsonString(name: string, json: string) {
        events.push([name, JSON.parse(json)])
      }
    },
  })
  /** What was sent on the bus, in order. */
  const bus: [name: string, data?: unknown][] = []
  vi.spyOn(mvc, 'send').mockImplementation((...event) => void bus.push(event))

  const service = TOVI.Service.instance()
  const world = { ...memory, memory, host, native, sdk, api, ui, events, bus, service, warnings, pluginModules }
  if (!config) return world

  const plugins = [recorder, ...(config.tovi?.plugins ?? [])]
  memory.device.texts.set('tovi_compliance_agreed', 'true')
  await service.init({ ...config, tovi: { ...config.tovi, plugins } })
  await memory.clock.run(5000)
  events.length = 0
  bus.length = 0
  return world
}

export type SdkWorld = Awaited<ReturnType<typeof sdkWorld>>
