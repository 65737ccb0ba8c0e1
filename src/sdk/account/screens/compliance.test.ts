import { expect, test } from 'vitest'
import type { UiList } from '../../../platform/ui/list'
import { player } from './test-player'

const KEY = 'tovi_compliance_agreed'
const permissions = [
  { name: 'permission_mic', title: '麦克风', desc: '说话' },
  { name: 'permission_storage', desc: '保存' },
]

async function firstStart(channel: string) {
  const one = await player({ config: { channel } })
  const log: string[] = []
  const screen = await one.sdk.compliance.mountToRoot(false, { permissions })
  screen.addComplianceAgreedListener(() => log.push('agreed'))
  await one.clock.run(300)
  return { ...one, log, kept: () => one.device.texts.get(KEY) }
}

test('the player sees what is used; a refusal leads back or out', async () => {
  const one = await firstStart('release')
  const rows = (one.find('permission_item_list') as UiList).items
  expect(rows.map((row) => row.getChild('description')!.text)).toEqual(['说话', '保存'])
  await one.press('disagree_btn')
  await one.press('try_more_thinking_btn')
  await one.press('disagree_btn')
  expect(one.sees()).toEqual(['ToviComplianceComp', 'ToviExitTipComp'])
  await one.press('exit_btn')
  expect([one.kept(), one.log]).toEqual([undefined, []])
  one.top().dispose()
  await one.press('agree_btn')
  expect([one.kept(), one.log, one.sees()]).toEqual(['true', ['agreed'], []])
})

test('on one channel the box has to be ticked, and is shaken until it is', async () => {
  const one = await firstStart('XiaoMi')
  const { x } = one.find('permission_check_comp')
  await one.press('agree_btn')
  expect(one.hears()).toBe('请先阅读并勾选同意相关协议政策。')
  expect(one.find('permission_check_comp').x).not.toBe(x)
  await one.press('disagree_btn')
  expect(one.sees()).toEqual(['ToviComplianceComp'])
  await one.clock.run(300)
  expect(one.find('permission_check_comp').x).toBe(x)
  for (const [answer, ticked] of [
    ['Accept', true],
    ['Refuse', false],
  ] as const) {
    await one.press('permission_check_comp.privacy_btn')
    await one.answerBox(answer)
    expect(one.find('permission_check_comp.check_img').visible).toBe(ticked)
  }
  one.find('permission_check_comp').emit('click')
  await one.press('agree_btn')
  expect([one.kept(), one.log]).toEqual(['true', ['agreed']])
})
