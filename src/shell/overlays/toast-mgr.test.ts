/*
 * Checks how long toasts stay, which of them are dropped or merged, and when a new one replaces
 * the old. The tests drive the real `ToastMgr` and read the result from the children of the UI
 * root. Manager and root are shared, so after each test the clock runs until the screen is empty.
 */
import { afterEach, expect, test } from 'vitest'
import base from '../../../assets/resources/fui/base'
import { installMemoryHost } from '../../platform/host/memory'
import { ensureUiRoot } from '../../platform/ui/root'
import { ToastMgr } from './toast-mgr'

const { clock } = await installMemoryHost({ assets: { 'resources/fui/base.ts': base } })

// Without a root `isLaidOut` gives false, and the first toast would be deferred.
ensureUiRoot()

const show = (text: unknown, seconds?: number) => ToastMgr.instance.show(text as string, seconds)
const texts = () => ensureUiRoot().children.map((toast) => (toast.getChild('title') as { text?: string } | null)?.text)

/** Waits until there is no toast on screen, and gives the seconds that this took. */
async function seconds(): Promise<number> {
  let tenths = 0
  for (; texts().length > 0; tenths++) await clock.run(100)
  return tenths / 10
}

afterEach(async () => void (await seconds()))

// 0.5 is raised to the minimum of 1.6, and 0 falls back to the usual 2 seconds.
test.each([
  [0.5, 1.6],
  [0, 2],
  [5, 5],
])('%f seconds are %f on screen', async (wanted, real) => {
  show('奖券不足', wanted)
  // Lets the mounting finish; otherwise `seconds` could find an empty screen and return 0 at once.
  await clock.run(0)
  expect(Math.abs((await seconds()) - real)).toBeLessThanOrEqual(0.1)
})

test('what is no text shows nothing, and a repeat only lasts longer', async () => {
  show('')
  show(42)
  await clock.run(50)
  expect(texts()).toEqual([])
  for (let i = 0; i < 3; i++) {
    show('奖券不足')
    await clock.run(50)
  }
  expect(texts()).toEqual(['奖券不足'])
  expect(await seconds()).toBeLessThan(2.2)
})

// Text 1 is mounted at once and texts 2 to 11 fill the ten places of the queue, so text 12 pushes
// out text 2. Eleven toasts of about 2 seconds fit into the 30 seconds that the loop runs.
test('of twelve texts the second is dropped, and each waits for its turn', async () => {
  for (let i = 1; i <= 12; i++) show(`第${i}条`)
  const seen = new Set<string | undefined>()
  for (let i = 0; i < 300; i++) {
    await clock.run(100)
    expect(texts().length).toBeLessThanOrEqual(1)
    for (const text of texts()) seen.add(text)
  }
  expect([...seen]).toEqual([1, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12].map((i) => `第${i}条`))
})

test('a new text takes the place of one that has come in already', async () => {
  show('旧')
  await clock.run(1000)
  show('新')
  await clock.run(50)
  expect(texts()).toEqual(['新'])
})

test('while the screen stands upright a toast waits, but not for ever, and it turns with the screen', async () => {
  const root = ensureUiRoot()
  const { width, height } = root
  root.setSize(height, width)
  show('连接失败')
  await clock.run(900)
  expect(texts()).toEqual([])
  // The manager tries again 30 times at 33 ms, which is 990 ms, and then shows the toast even on
  // an upright screen. 900 ms lies before that limit and 1100 ms after it.
  await clock.run(200)
  expect(texts()).toEqual(['连接失败'])
  root.setSize(width, height)
  const toast = root.children[0]!
  expect([toast.x + toast.width / 2, toast.y + toast.height / 2]).toEqual([width / 2, height / 2 - 100])
})
