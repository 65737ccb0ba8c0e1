/*
 * Checks ties in both directions: in the table of cases the target moves or grows and the owner
 * follows, while in the last test the owner itself grows and its tied edge stays in place.
 */
import { expect, test } from 'vitest'
import { buildComponent } from './factory'
import type { RelationSide } from './package'
import { UiText } from './text'

/**
 * `expected` holds x, y, width and height of "own". Without `to`, the panel grows by 100 and 50,
 * so 'center-center' moves x by half of 100, from 10 to 60.
 */
const cases: { sides: RelationSide[]; to?: string; expected: number[] }[] = [
  { sides: ['width', 'height'], expected: [10, 20, 130, 80] },
  { sides: ['right-right', 'bottom-bottom'], expected: [110, 70, 30, 30] },
  { sides: ['left-left', 'right-right'], expected: [10, 20, 130, 30] },
  { sides: ['center-center', 'middle-middle'], expected: [60, 45, 30, 30] },
  { sides: ['left-right', 'bottom-top'], to: 'other', expected: [55, 23, 30, 30] },
]

test.each(cases)('$sides keeps its distances when $to changes', ({ sides, to, expected }) => {
  const panel = buildComponent({
    type: 'component',
    w: 200,
    h: 100,
    children: [
      { kind: 'box', name: 'other', x: 50, y: 50, w: 20, h: 20, style: {} },
      { kind: 'box', name: 'own', x: 10, y: 20, w: 30, h: 30, style: {}, relations: [{ to, sides }] },
    ],
  })
  const own = panel.getChild('own')!
  if (to) {
    const other = panel.getChild(to)!
    // The move adds 5 to x and the extra width 40, so 'left-right' ends at 10 + 5 + 40 = 55.
    other.setPosition(55, 53)
    other.width = 60
  } else panel.setSize(300, 150)
  expect([own.x, own.y, own.width, own.height]).toEqual(expected)
})

test('a text that is tied by its right edge grows to the left', () => {
  const panel = buildComponent({ type: 'component', w: 200, h: 100, children: [] })
  const text = panel.addChild(new UiText())
  text.text = '金币'
  text.setPosition(100, 0)
  text.addRelation(panel, 'right-right')
  // The text becomes 40 wider, so x drops from 100 to 60 and the right edge stays at 140.
  text.text = '金币金币'
  expect([text.x, text.width]).toEqual([60, 80])
  text.removeRelation(panel)
  // If the tie still existed, x would rise by 100 here.
  panel.width = 300
  expect(text.x).toBe(60)
})
