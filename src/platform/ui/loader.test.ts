/*
 * Runs one loader through a picture made of letters, a component and emptiness, so each step also
 * checks that the content shown before is gone.
 */
import { expect, test } from 'vitest'
import { addPackage } from './factory'
import { UiLoader } from './loader'

test('shows pictures, signs and components by address, and nothing for none', () => {
  const sign = { type: 'letters', text: '♦', large: '♢', style: { size: 48 }, w: 36, h: 36 } as const
  addPackage({
    name: 'cards',
    items: { 16: sign, face: { type: 'component', w: 100, h: 50, children: [] } },
  })
  const loader = new UiLoader()
  loader.url = 'ui://cards/16'
  expect([loader.width, loader.visual]).toMatchObject([36, { runs: [{ text: '♦' }], style: { size: 48 } }])
  // The smaller ratio wins: min(72 / 36, 90 / 36) = 2, so the type size is 48 * 2 = 96, and a
  // share above 1 picks `large`.
  loader.setSize(72, 90)
  expect(loader.visual).toMatchObject({ runs: [{ text: '♢' }], style: { size: 96 } })
  loader.url = 'ui://cards/face'
  expect(loader.content).toMatchObject({ scaleX: 0.72, x: 0, y: 27 })
  // A component without a package has no address. Setting `url` to "" must remove this component too.
  loader.showComponent({ type: 'component', w: 10, h: 10, children: [] })
  loader.url = ''
  expect([loader.content, loader.isEmpty]).toEqual([null, true])
})
