import { afterEach, expect, test, vi } from 'vitest'
import gameRule from '../../../assets/rules/fui/gameRule'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { installMemoryHost } from '../../platform/host/memory'
import { press } from '../../platform/ui/driver'
import { touchBegin, touchEnd } from '../../platform/ui/input'
import type { UiList } from '../../platform/ui/list'
import type { PackageDef } from '../../platform/ui/package'
import { ensureUiRoot } from '../../platform/ui/root'
import { PictureComp } from './picture-comp'

const picture = { type: 'picture', src: '', w: 8, h: 8 } as const
const gameRule9: PackageDef = {
  name: 'gameRule9',
  items: { p_9_06_01: picture, p_9_06_02: picture, p_9_06_03: picture, p_9_12_01: picture, p_9_12_03: picture },
}
await installMemoryHost({ assets: { 'rules/fui/gameRule.ts': gameRule, 'rules/fui/gameRule9.ts': gameRule9 } })

const host = AppEmbedModule.instance
const toast = vi.spyOn(host, 'showToast')
const rules = vi.spyOn(host, 'showRuleByMode')
const urls = (window: PictureComp | null) =>
  window!.getChild<UiList>('list_image')!.items.map(({ icon }) => icon.slice(-4))

afterEach(() => PictureComp.close())

test('the open window is filled again, up to the first picture that is missing', async () => {
  const [window, again] = await Promise.all([PictureComp.show(6, 9), PictureComp.show(12, 9)])
  expect([again, urls(again), ensureUiRoot().numChildren]).toEqual([window, ['2_01'], 1])
  await PictureComp.show(6, 9)
  expect(urls(window)).toEqual(['6_01', '6_02', '6_03'])
  expect([PictureComp.hasPictureRule(9, 6), PictureComp.hasPictureRule(9, 1)]).toEqual([true, false])
})

test('the window stays when it is tapped, closes beside it, and leads to all rules', async () => {
  const tap = (x: number, y: number) => {
    touchBegin(1, x, y)
    touchEnd(1, x, y)
  }
  const first = await PictureComp.show(6, 9)
  const corner = first!.localToGlobal(30, 30)
  tap(corner.x, corner.y)
  expect(first?.isAlive).toBe(true)
  tap(5, 5)
  expect(first?.isAlive).toBe(false)

  const second = await PictureComp.show(6, 9)
  press(second!.getChild('btn_detail'))
  expect(rules).toHaveBeenCalledWith(6, 9)
  expect(second?.isAlive).toBe(false)
})

test('rules that do not load are told of', async () => {
  expect(await PictureComp.show(6, 77)).toBeNull()
  expect(toast).toHaveBeenCalledWith('规则加载失败，请稍后再试')
})
