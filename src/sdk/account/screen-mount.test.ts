import { afterEach, expect, test } from 'vitest'
import type { UiComponent } from '../../platform/ui/component'
import { accountWorld, toviAssets } from './test-world'

const saved = { ...toviAssets }
afterEach(() => void Object.assign(toviAssets, saved))

const place = (component: UiComponent, child: string) => {
  const { x, y, width, height } = component.getChild(child)!
  // No matter on which side of nothing.
  return [x + 0, y + 0, width, height]
}

test('a screen stands in the middle, its background fills the margins, also after a change', async () => {
  const { stage, clock, ToviUI, root } = await accountWorld()
  stage.fit = 'height'
  stage.setWindow(2048, 768)
  ToviUI.showTrialPrompt()
  await clock.run(0)
  const [screen] = root()!.children as UiComponent[]
  expect([screen!.x, screen!.y, screen!.scale]).toEqual([342, 0, 1])
  expect([place(screen!, 'back'), place(screen!, 'panel')]).toEqual([
    [-342, 0, 2048, 768],
    [10, 20, 400, 300],
  ])
  stage.setWindow(1364, 768)
  expect([screen!.x, ...place(screen!, 'back')]).toEqual([0, 0, 0, 1364, 768])
})

test('a package that could not be loaded is loaded for the next screen', async () => {
  delete toviAssets['tovi/fui/tovi.ts']
  const world = await accountWorld()
  expect(await world.ToviUI.showTrialPrompt()).toBeNull()
  const { assetRecord, useAssets } = await import('../../platform/engine/assets')
  useAssets(assetRecord(saved))
  expect(await world.ToviUI.showTrialPrompt()).not.toBeNull()
})

test('the newest toast is the only one', async () => {
  const { ToviUI, clock, root } = await accountWorld()
  const texts = () => root()?.children.map((toast) => (toast as UiComponent).getChild('txt')!.text) ?? []
  ToviUI.showToast('first')
  ToviUI.showToast('second')
  await clock.run(0)
  expect(texts()).toEqual(['second'])
  ToviUI.showToast('长'.repeat(50))
  await clock.run(1000)
  const [toast] = root()!.children as UiComponent[]
  // Two lines in a background around the place that the package gives it.
  expect([place(toast!, 'txt'), place(toast!, 'bg')]).toEqual([
    [700, 320, 640, 54],
    [700, 300, 680, 94],
  ])
  await clock.run(1000)
  expect(texts()).toEqual([])
})

test('a spinner offers its cancel late, and only when it was asked to', async () => {
  const { ToviUI, clock, shown } = await accountWorld()
  const log: string[] = []
  const patient = await ToviUI.showLoading()
  const spinner = await ToviUI.showLoading({ showCancel: true, onCancel: () => log.push('cancelled') })
  const offers = () => [patient, spinner].map((each) => each.getController('showCancel')!.selectedPage)
  await clock.run(2999)
  expect(offers()).toEqual(['hidden', 'hidden'])
  await clock.run(1)
  expect(offers()).toEqual(['hidden', 'shown'])
  spinner.getChild('btnCancel')!.emit('click')
  patient.hide()
  expect([log, shown()]).toEqual([['cancelled'], []])
})
