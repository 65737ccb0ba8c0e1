import { afterEach, expect, test, vi } from 'vitest'
import common from '../../../assets/hall/fui/common'
import { EVT } from '../../framework/core/evt'
import type { AlertOptions } from '../../framework/ui/app-embed-module'
import { mvc } from '../../net/core/mvc'
import { installMemoryHost } from '../../platform/host/memory'
import { press } from '../../platform/ui/driver'
import type { UiList } from '../../platform/ui/list'
import { ensureUiRoot } from '../../platform/ui/root'
import type { UiText } from '../../platform/ui/text'
import { AlertComp } from './alert-comp'

const { clock } = await installMemoryHost({ assets: { 'hall/fui/common.ts': common } })

afterEach(() => ensureUiRoot().removeChildren(true))

const standing = () => ensureUiRoot().children.at(-1) as AlertComp

async function show(...question: Parameters<typeof AlertComp.show>): Promise<AlertComp> {
  AlertComp.show(...question)
  await clock.run(400)
  return standing()
}

const shown = (alert: AlertComp) =>
  ['btn_refuse', 'btn_agree', 'bg.btn_close', 'comp_remember'].filter((name) => alert.getChild(name)?.visible)

test.each<[AlertOptions, string[], string, boolean, boolean]>([
  [{ buttonMod: 1, showCloseBtn: false }, ['btn_agree'], 'btn_agree', true, false],
  [{}, ['bg.btn_close'], 'bg.btn_close', false, false],
  [{ buttonMod: 2 }, ['btn_refuse', 'btn_agree', 'bg.btn_close'], 'btn_refuse', false, false],
  [
    { buttonMod: 2, askDisturb: true },
    ['btn_refuse', 'btn_agree', 'bg.btn_close', 'comp_remember'],
    'btn_agree',
    true,
    true,
  ],
])('%o shows %o, and %s answers', async (options, children, button, agreed, remember) => {
  const answer = vi.fn()
  const alert = await show('退出吗？', options, answer)
  expect(shown(alert)).toEqual(children)
  if (remember) press(alert.getChild('comp_remember.btn_remember'))
  press(alert.getChild(button))
  expect(answer).toHaveBeenCalledExactlyOnceWith(alert, agreed, remember)
  expect([alert.isAlive, AlertComp.currentMsg]).toEqual([false, null])
})

test('an alert that keeps itself open answers every press', async () => {
  const answer = vi.fn()
  const alert = await show('', { buttonMod: 1, autoClose: false }, answer)
  press(alert.btnAgree)
  press(alert.btnAgree)
  expect(answer).toHaveBeenCalledTimes(2)
  expect(alert.isAlive).toBe(true)
})

test('questions come in turn, one that an answer leads to first, and the same words only once', async () => {
  const answers: string[] = []
  const ask = (message: string) =>
    AlertComp.show(message, { buttonMod: 2 }, (_alert, agreed) => {
      answers.push(`${message} ${agreed}`)
      if (message === '买吗？' && agreed) ask('真的？')
    })
  for (const message of ['买吗？', '买吗？', '加入吗？', '收回', '退出吗？']) ask(message)
  AlertComp.hide('收回')
  for (const message of ['买吗？', '真的？', '加入吗？']) {
    await clock.run(400)
    expect([AlertComp.currentMsg, ensureUiRoot().numChildren]).toEqual([message, 1])
    press(standing().btnAgree)
  }
  AlertComp.refuseWaiting()
  await clock.run(400)
  expect(answers).toEqual(['买吗？ true', '买吗？ false', '真的？ true', '加入吗？ true', '退出吗？ false'])
})

test('an alert that is hidden before it has loaded never stays', async () => {
  AlertComp.show('稍后')
  expect(AlertComp.currentMsg).toBe('稍后')
  AlertComp.hide()
  await clock.run(100)
  expect([AlertComp.currentMsg, ensureUiRoot().numChildren]).toEqual([null, 0])
})

test('what markup colours is gold, and the marks are not shown', async () => {
  const alert = await show('是否使用[color=#FB6706]60Z币[/color]？', { buttonMod: 2 })
  const { visual } = alert.getChild<UiText>('comp_title.title_center')!
  expect(visual).toMatchObject({ runs: [{ text: '是否使用' }, { text: '60Z币', color: '#FFD476' }, { text: '？' }] })
})

test('the window is as high as its rules, but no higher than the screen', async () => {
  const short = await show('规则', { title: '玩法' })
  const hasMore = (alert: AlertComp) => alert.getChild('comp_title.img_more')!.visible
  expect([short.getChild('bg.title')?.text, short.height < 200, hasMore(short)]).toEqual(['玩法', true, false])
  AlertComp.hide()
  const long = await show('规则很长。\n'.repeat(100))
  expect(long.height).toBeGreaterThan(short.height)
  expect(long.height).toBeLessThan(ensureUiRoot().height)

  expect(hasMore(long)).toBe(true)
  long.getChild<UiList>('comp_title.list_title')!.scroller.scrollTo(0, Number.MAX_SAFE_INTEGER)
  expect(hasMore(long)).toBe(false)

  ensureUiRoot().height = 600
  mvc.send(EVT.WinSizeChanged)
  expect([long.y, long.height]).toEqual([40, 520])
})
