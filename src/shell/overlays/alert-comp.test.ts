import { afterEach, expect, test, vi } from 'vitest'
import common from '../../../assets/hall/fui/common'
import type { AlertOptions } from '../../framework/ui/app-embed-module'
import { installMemoryHost } from '../../platform/host/memory'
import { press } from '../../platform/ui/driver'
import { ensureUiRoot } from '../../platform/ui/root'
import { AlertComp } from './alert-comp'

const { clock } = await installMemoryHost({ assets: { 'hall/fui/common.ts': common } })

afterEach(() => ensureUiRoot().removeChildren(true))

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
  const alert = await AlertComp.show('退出吗？', options, answer)
  expect(shown(alert)).toEqual(children)
  if (remember) press(alert.getChild('comp_remember.btn_remember'))
  press(alert.getChild(button))
  expect(answer).toHaveBeenCalledExactlyOnceWith(alert, agreed, remember)
  expect([alert.isAlive, AlertComp.currentMsg]).toEqual([false, null])
})

test('an alert that keeps itself open answers every press', async () => {
  const answer = vi.fn()
  const alert = await AlertComp.show('', { buttonMod: 1, autoClose: false }, answer)
  press(alert.btnAgree)
  press(alert.btnAgree)
  expect(answer).toHaveBeenCalledTimes(2)
  expect(alert.isAlive).toBe(true)
})

test('what is asked while another question is open counts as refused once that one has gone', async () => {
  const answers: string[] = []
  const ask = (message: string) =>
    AlertComp.show(message, { buttonMod: 2, onlyOne: true }, (_alert, agreed) => answers.push(`${message} ${agreed}`))
  const [first] = await Promise.all([ask('买吗？'), ask('买吗，真的？')])
  await ask('再买？')
  expect([AlertComp.currentMsg, ensureUiRoot().numChildren]).toEqual(['买吗？', 1])
  press(first!.btnAgree)
  await clock.run(10)
  expect(answers).toEqual(['买吗？ true', '买吗，真的？ false', '再买？ false'])
})

test('an answer can lead to the next question', async () => {
  const alert = await AlertComp.show('一', { buttonMod: 1, onlyOne: true }, () =>
    AlertComp.show('二', { onlyOne: true }),
  )
  press(alert.btnAgree)
  await clock.run(100)
  expect(AlertComp.currentMsg).toBe('二')
})

test('an alert that is hidden before it has loaded never stays', async () => {
  const loading = AlertComp.show('稍后', { onlyOne: true })
  expect(AlertComp.currentMsg).toBe('稍后')
  AlertComp.hide()
  expect(AlertComp.currentMsg).toBeNull()
  expect((await loading).isAlive).toBe(false)
})

test('long rules make the window larger, but no larger than the screen', async () => {
  const short = await AlertComp.show('规则')
  const long = await AlertComp.show('规则很长。\n'.repeat(100))
  expect(long.height).toBeGreaterThan(short.height)
  expect(long.height).toBeLessThan(ensureUiRoot().height)
})
