/*
 * Checks which of several waits the overlay shows, how its title counts, and when the player may
 * cancel. The waits live in static fields of `WaitingComp`, so hiding without a source after each
 * test ends whatever is left. Opening the overlay is asynchronous, which is why the tests run the
 * clock briefly before they look at the screen.
 */
import { afterEach, expect, test, vi } from 'vitest'
import common from '../../../assets/hall/fui/common'
import { installMemoryHost } from '../../platform/host/memory'
import { UiButton } from '../../platform/ui/button'
import { press } from '../../platform/ui/driver'
import { ensureUiRoot } from '../../platform/ui/root'
import { countingTitle, WaitingComp } from './waiting-comp'

const { clock } = await installMemoryHost({ assets: { 'hall/fui/common.ts': common } })

afterEach(() => WaitingComp.hide())

const overlays = () => ensureUiRoot().children as WaitingComp[]
const text = () => overlays()[0]?.getChild('txt_tip')?.text
const cancel = () => overlays()[0]!.getChild('btn_cancle')!

/** Asks for the overlay and waits until it has loaded. */
const ask = async (source: string | undefined, title: string) => {
  WaitingComp.show(0, title, 0, null, false, 0, source)
  await clock.run(20)
}

// Braces vanish from the shown title. Without braces, the first number directly followed by a
// letter counts: in the last row 5 becomes 7, while 1s stays.
test.each([
  ['重新连接...1s', '重新连接...1s', '重新连接...3s'],
  ['还有 {0} 人', '还有 0 人', '还有 2 人'],
  ['第5局1s', '第5局1s', '第7局1s'],
])('%s counts', (title, first, third) => {
  const count = countingTitle(title)!
  expect([count(0), count(2)]).toEqual([first, third])
})

test('a title counts by its interval, and one without a number stands', async () => {
  WaitingComp.show(0, '等待1s', 0, null, true, 1000)
  // Two full intervals of 1000 ms have passed, so 1 becomes 3. The next wait has no source either,
  // so it replaces this one and its counting stops.
  await clock.run(2200)
  expect(text()).toBe('等待3s')
  WaitingComp.show(0, '加载中...', 0, null, true, 1000)
  await clock.run(2200)
  expect(text()).toBe('加载中...')
})

test('the more urgent request has the overlay, the latest among equals', async () => {
  await ask(undefined, '兑换')
  await ask('loading', '登录')
  // This source isn't among the urgent ones, so the earlier but urgent `loading` keeps the
  // overlay.
  await ask('ad-reward', '视频')
  expect(text()).toBe('登录')
  WaitingComp.hide('ad-reward')
  expect(text()).toBe('登录')
  await ask('pay', '支付')
  expect([text(), overlays().length]).toEqual(['支付', 1])
  await ask('enter-room', '')
  expect(text()).toBe('')
  WaitingComp.hide()
  expect([overlays().length, WaitingComp.isBusy()]).toEqual([0, false])
})

test('who has finished takes back only his own; the next one shows again, with its words and its way out', async () => {
  const onCancel = vi.fn()
  WaitingComp.show(0, '等待1s', 10000, onCancel, true, 1000, 'enter-room')
  await clock.run(5000)
  await ask('reconnect', '重新连接中...')
  await ask('gate', '加载中...')
  WaitingComp.hide('gate')
  // About 11040 ms have now passed since the first wait began. When it returns, its title stands
  // at 1 + 11 = 12, and its time-out of 10000 ms is already over, so the button is there at once.
  await clock.run(6000)
  expect([text(), cancel().visible]).toEqual(['重新连接中...', false])
  WaitingComp.hide('reconnect')
  expect([text(), cancel().visible]).toEqual(['等待12s', true])
  await ask('pay', '支付')
  WaitingComp.hide('enter-room')
  WaitingComp.hide('pay')
  expect([overlays().length, onCancel.mock.calls.length]).toEqual([0, 0])
})

test('requests that come while it loads leave one overlay, or none when it is hidden again', async () => {
  WaitingComp.show(0, '一')
  WaitingComp.show(0, '二')
  await clock.run(20)
  expect([text(), overlays().length]).toEqual(['二', 1])
  WaitingComp.hide()
  // The overlay is still loading when `hide` follows. `open` then finds that `coming` is no longer
  // its own object and disposes the view.
  WaitingComp.show(0, '三')
  WaitingComp.hide()
  await clock.run(20)
  expect([overlays().length, WaitingComp.isBusy()]).toEqual([0, false])
})

test.each([
  [3000, 3100],
  [undefined, 21000],
])('with a time-out of %s the player can cancel after %i ms', async (timeout, later) => {
  // The callback begins a wait of its own, which must outlast the cancelling of the first one.
  const onCancel = vi.fn(() => WaitingComp.show(0, '再试一次'))
  WaitingComp.show(0, '等待', timeout, onCancel)
  await clock.run(2900)
  expect(cancel().visible).toBe(false)
  // Without a time-out the limit is `PATIENCE`, 20000 ms, so 21000 ms is enough.
  await clock.run(later - 2900)
  press(cancel())
  await clock.run(20)
  expect(onCancel).toHaveBeenCalledOnce()
  expect(text()).toBe('再试一次')
})

test('a delay holds back what is shown, not the cover', async () => {
  const behind = ensureUiRoot().addChild(new UiButton())
  behind.setSize(50, 50)
  WaitingComp.show(1000, '重新连接中...')
  await clock.run(500)
  // The button was added first, so the overlay is the last child here and not the first.
  const overlay = overlays().at(-1)!
  expect(overlay.alpha).toBe(0)
  // The overlay takes touches even while its alpha is 0, so the button behind it can't be pressed.
  expect(() => press(behind)).toThrow()
  await clock.run(600)
  expect(overlay.alpha).toBe(1)
})
