import { vi } from 'vitest'
import type { FakeNative } from '../../platform/host/fake-native'
import type { HostFacts } from '../../platform/host/host'
import type { MemoryDevice } from '../../platform/host/memory'
import type { ChildDef, ComponentDef } from '../../platform/ui/package'
import type { Fields, SdkConfig } from '../core/sdk-types'
import type { ScreenData } from './screens'

// Allow a minute for each test, because the first test of a file has to load all modules of the SDK.
vi.setConfig({ testTimeout: 60_000 })

const component = (children: ChildDef[], more: Partial<ComponentDef> = {}): ComponentDef => ({
  type: 'component',
  w: 1364,
  h: 768,
  children,
  ...more,
})
const box = (name: string, w = 100, h = 40, more: object = {}): ChildDef => ({
  kind: 'box',
  name,
  w,
  h,
  style: {},
  ...more,
})

const web = (...parts: string[]): ComponentDef =>
  component([{ kind: 'component', name: 'Canvas', src: component(parts.map((name) => box(name))) }])

/** The SDK's package and prefabs, with only what the code needs. */
export const toviAssets: Record<string, unknown> = {
  'tovi/fui/tovi.ts': {
    name: 'tovi',
    items: {
      LoadingComp: component([box('btnCancel')], { controllers: { showCancel: ['shown', 'hidden'] } }),
      Toast: component([
        box('bg', 200, 60, { x: 700, y: 300, pivot: [0.5, 0, true] }),
        { kind: 'text', name: 'txt', text: '', x: 700, y: 320, pivot: [0.5, 0, true] },
      ]),
      Screen: component([box('back', 1364, 768), box('panel', 400, 300, { x: 10, y: 20 })]),
    },
  },
  'tovi/prefab/WebScene.ts': web('WebView', 'Close', 'Sprite'),
  'tovi/prefab/WebBox.ts': web('bg', 'WebView', 'Close', 'Accept', 'Refuse', 'Sprite-005'),
}

interface Request {
  path: string
  /** The fields of the request's query and body together. */
  fields: Fields
}

type Answer = { code: number; msg?: string; data?: unknown } | string | undefined

interface Options {
  config?: SdkConfig
  facts?: Partial<HostFacts>
  device?: MemoryDevice
  native?: FakeNative
}

/** Loads the account part of the SDK afresh, with a server in memory that answers from a table. */
export async function accountWorld({ config, facts, device, native }: Options = {}) {
  vi.resetModules()
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { installMemoryHost } = await import('../../platform/host/memory')
  const { stage } = await import('../../platform/engine/stage')
  const { quillo } = await import('../http/quillo')
  const { sdk } = await import('../core/ports')
  const { pluginStarted } = await import('../core/plugins')
  const { uiRoot } = await import('../../platform/ui/root')
  const { ToviApi } = await import('./tovi-api')
  const { ToviScreen } = await import('./tovi-screen')
  const { ToviUI } = await import('./tovi-ui')
  const { ToviUser } = await import('./tovi-user')
  const { accountScreens } = await import('./screens')

  const memory = await installMemoryHost({ assets: { ...toviAssets }, facts, device, native })
  Object.assign(quillo, { stage: 'prod', domain: 'server' })
  Object.assign(sdk, { core: { config: { channel: 'release', ...config } }, ui: ToviUI })
  Object.defineProperty(sdk, 'api', { configurable: true, get: () => ToviApi.instance })
  const loaded = ToviUser.instance.loadFromStorage()
  // The fake native app never sends a device id. So wait until the request for the device id has timed out.
  await memory.clock.run(native ? 3000 : 0)
  await loaded

  const events: [name: string, fields: Fields][] = []
  pluginStarted('analytics', {
    init() {},
    login() {},
    logEventWithJsonString: (name: string, json: string) => void events.push([name, JSON.parse(json)]),
  } as never)

  /**
   * The answers to requests, by the last part of the request's path. Each request gets the next answer in the list; the
   * last answer is repeated.
   */
  const answers: Record<string, Answer[]> = {}
  const requests: Request[] = []
  memory.network.serve('https://server', ({ url, body }) => {
    const { pathname, searchParams } = new URL(url)
    requests.push({ path: pathname, fields: { ...Object.fromEntries(searchParams), ...(body && JSON.parse(body)) } })
    const own = Object.entries(answers).find(([end]) => pathname.endsWith(end))?.[1] ?? []
    return { body: (own.length > 1 ? own.shift() : own[0]) ?? { code: 404, msg: 'none' } }
  })

  /** The data with which each stand-in for a screen was opened, by the name of the screen. */
  const opened: Partial<ScreenData> = {}
  const open = <Name extends keyof ScreenData>(name: Name) => {
    class Screen extends ToviScreen<ScreenData[Name]> {
      static override readonly PACK_URL = 'ui://tovi/Screen'
      override name = name
      override open(data: ScreenData[Name]) {
        opened[name] = data
      }
    }
    Object.assign(accountScreens, { [name]: Screen })
  }
  for (const name of [
    'ToviLoginComp',
    'ToviPhoneLoginComp',
    'ToviAccountLoginComp',
    'ToviVerificationCodeComp',
    'ToviTrialPromptComp',
    'ToviAccountSelectComp',
    'ToviRealNameComp',
    'ToviFriendlyReminderComp',
  ] as const)
    open(name)

  /** The results of the logins: ["in", user id] after a success, [code, message] after a failure. */
  const ends: unknown[][] = []
  const startLogin = () =>
    sdk.api.setLoginCallback({
      success: ({ user_id }) => void ends.push(['in', user_id]),
      fail: (code, message) => void ends.push([code, message]),
    })

  return {
    ...memory,
    stage,
    quillo,
    sdk,
    ToviUI,
    ToviUser,
    screens: accountScreens,
    answers,
    requests,
    opened,
    events,
    errors,
    ends,
    startLogin,
    users: ToviUser.instance,
    /** The names of the objects on the screen. An object covers those before it in the list. */
    shown: () => (uiRoot()?.children ?? []).map(({ name }) => name),
    root: uiRoot,
  }
}

export type AccountWorld = Awaited<ReturnType<typeof accountWorld>>

export const record = (user_id: number, more: object = {}) => ({
  user_id,
  nick_name: `玩家${user_id}`,
  oauth_token: `access-${user_id}`,
  oauth_token_expire: '2030-01-01 00:00:00',
  refresh_token: `renew-${user_id}`,
  ...more,
})
