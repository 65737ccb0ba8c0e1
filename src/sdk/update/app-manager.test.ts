/*
 * Takes the shared `AppManager` through whole updates, with a fake native side, server and
 * screens. Callbacks, toasts and closing screens write to one `log`, so the tests check their
 * order as well. `press` holds what the manager wants done when the player presses a button of the
 * dialog.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeNative } from '../../platform/host/fake-native'
import { type HostFacts, host } from '../../platform/host/host'
import { installMemoryHost } from '../../platform/host/memory'
import { sdk } from '../core/ports'
import { ErrorCode } from '../core/sdk-defs'
import { AppManager } from './app-manager'
import { type UpdateData, updateScreens } from './screens'
import { sizeText } from './size-text'

const manager = AppManager.instance
const native = new FakeNative()

let answer: UpdateData | null
let log: unknown[][]
let press: { cancel(): void; update(): void }

/**
 * Makes a function that logs its name and arguments: `note('download failed')` called with 5 and
 * 'full' adds `['download failed', 5, 'full']`.
 */
const note =
  (name: string) =>
  (...args: unknown[]) =>
    void log.push([name, ...args])

const callbacks = {
  onCheckUpdateSuccess: note('checked'),
  onCheckUpdateFailed: note('check failed'),
  onCancel: note('cancel'),
  onComplete: note('complete'),
  onInstallStarted: note('install'),
  onDownloadFailed: note('download failed'),
}

beforeEach(async () => {
  await start('android', 'release')
  log = []
  native.told.length = 0
  updateScreens.UpdateInfoComp = {
    mountToRoot: async () => ({
      dispose: note('info closed'),
      setCancelCallback: (cancel) => Object.assign(press, { cancel }),
      setUpdateCallback: (update) => Object.assign(press, { update }),
    }),
  }
  updateScreens.AppDownloaderComp = {
    mountToRoot: async () => ({ dispose: note('downloader closed'), updateProgress: note('progress') }),
  }
  press = { cancel() {}, update() {} }
})

// The manager outlives each test, so a flow left open, for example by a forced update, is ended
// here. `beforeEach` then clears what this logs.
afterEach(() => manager.cancelUpdate())

async function start(platform: HostFacts['platform'], channel: string) {
  await installMemoryHost({ native, facts: { platform } })
  Object.assign(sdk, {
    ui: { showToast: note('toast') },
    core: { config: { channel } },
    api: {
      // A null `answer` stands for a refusal. Its code 200 doesn't reach the caller, because the
      // manager passes on its own error code.
      checkUpdate: ({ success, fail }: { success(data: unknown): void; fail(code: number, msg: string): void }) =>
        answer ? success(answer) : fail(200, 'none'),
    },
  })
}

/** Starts a check and waits for its dialog. The returned function tells whether the check is over. */
async function check(data: UpdateData | null) {
  answer = data
  let isOver = false
  manager.checkUpdate(callbacks).then(() => {
    isOver = true
  })
  // The fake server answers within the call, so the wait is short, but it lets `showInfo` mount
  // the dialog and set `press`. Empty `log` before a further check, or an old entry satisfies the
  // condition.
  await vi.waitFor(() => expect(log.length).toBeGreaterThan(0))
  return async () => {
    // `complete` settles the promise at once, but the `then` that sets `isOver` runs a microtask
    // later.
    await Promise.resolve()
    return isOver
  }
}

test('without an update there is nothing to decide', async () => {
  // Method 2 is neither optional (0) nor forced (1), so no dialog opens and the check ends.
  const isOver = await check({ install_method: 2 })
  expect([await isOver(), log]).toEqual([true, [['checked', 2]]])
  log = []
  await check(null)
  expect(log).toEqual([['check failed', ErrorCode.APP_MANAGER_CHECK_UPDATE_FAILED, 'none']])
})

test('an optional update can be refused', async () => {
  const isOver = await check({ install_method: 0, path: 'a.apk' })
  expect(await isOver()).toBe(false)
  press.cancel()
  // The callbacks run before the dialog closes, because `cancelUpdate` disposes of the screens
  // last.
  expect(log).toEqual([['checked', 0], ['cancel'], ['complete'], ['info closed']])
  expect(await isOver()).toBe(true)
})

// The ending is compared with case, so "a.APK" goes to `openUrl`. On Android, an ".apk" is
// downloaded in the channel 'release' and leads to the store in 'xiaomi'.
test.each([
  ['ios', 'appstore', 'https://host/a.apk', 'tovi_open_market'],
  ['android', 'release', 'https://host/a.APK', 'tovi_open_url'],
  ['android', 'xiaomi', 'https://host/a.apk', 'tovi_open_market'],
  ['android', 'release', 'https://host/a.apk', 'tovi_start_download_apk'],
] as const)('on %s, channel %s, %s goes by %s', async (platform, channel, path, message) => {
  await start(platform, channel)
  const isOver = await check({ install_method: 1, path })
  press.update()
  await vi.waitFor(() => expect(native.told.map(({ name }) => name)).toEqual([message]))
  // Method 1 is forced, so the check stays pending whichever way the update goes.
  expect(await isOver()).toBe(false)
})

test('a browser opens the address of the new build', async () => {
  await installMemoryHost({ facts: { platform: 'other', os: 'android' } })
  host.actions.openUrl = note('opened')
  const isOver = await check({ install_method: 0, path: 'https://host/a.apk' })
  press.update()
  // Outside a native app even an ".apk" is just opened. The update is optional, so the check ends
  // too.
  expect([log.at(-1), await isOver()]).toEqual([['opened', 'https://host/a.apk'], true])
})

// The first round fails and ends its flow; the second runs to the installation. Listeners added
// again for the second round would log its progress twice.
test('a download is shown and installed once, also after one that failed', async () => {
  for (const attempt of [1, 2]) {
    await check({ install_method: 1, path: 'a.apk' })
    press.update()
    await vi.waitFor(() => expect(native.told).toHaveLength(attempt))
    log = []
    if (attempt === 2) break
    native.say('tovi_download_failed', '{"code":5,"msg":"full"}')
    expect(log).toEqual([['download failed', 5, 'full'], ['toast', expect.any(String)], ['downloader closed']])
    log = []
  }
  native.say('tovi_download_progress', '{"percentage":50}')
  native.say('tovi_download_complete')
  expect(log).toEqual([['progress', { percentage: 50 }], ['install']])
  // The first two messages are the starts of the two downloads, so one installation must be all
  // that follows.
  expect(native.told.map(({ name }) => name).slice(2)).toEqual(['tovi_install_apk'])
})

// Units step by 1024: 1536 / 1024 is 1.5, and 5242880 / 1024 / 1024 is 5, shown with its decimal.
test.each([
  [1023, '1023B'],
  [1536, '1.5KB'],
  [5242880, '5.0MB'],
])('%i bytes read %s', (bytes, text) => expect(sizeText(bytes)).toBe(text))
