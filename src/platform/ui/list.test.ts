/*
 * Checks lists from the outside, by the places, selection and scroll position of their items after
 * code or the player has changed something, and tests `arrange` on its own with plain sizes.
 * Changes to items are expected to take effect at once, so the tests read positions without asking
 * for a new layout. Only inertia and settling need time, which the tests advance by hand. The root
 * is disposed after each test, so no list outlives its test.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { useClock } from '../base/clock'
import { HandClock } from '../base/hand-clock'
import type { UiButton } from './button'
import type { UiComponent } from './component'
import { drag, press } from './driver'
import { buildComponent } from './factory'
import { touchBegin, touchEnd, wheel } from './input'
import type { UiList } from './list'
import { arrange } from './list-layout'
import type { ComponentDef, ListDef } from './package'
import { ensureUiRoot } from './root'

const time = new HandClock(0)
useClock(time)

let root = ensureUiRoot()
beforeEach(() => {
  root = ensureUiRoot()
})
afterEach(() => root.dispose())

const row: ComponentDef = {
  type: 'component',
  as: 'button',
  button: { mode: 'radio' },
  w: 200,
  h: 50,
  children: [{ kind: 'text', name: 'title', text: '' }],
}

function listOf(def: Partial<ListDef>): UiList {
  // With rows 50 high and a gap of 10, item n starts at 60 * n. The view shows 200 pixels. `def`
  // comes last so that a test can override any of these values.
  const list: ListDef = { kind: 'list', name: 'list', w: 200, h: 200, gap: 10, item: row, ...def }
  return root
    .addChild(buildComponent({ type: 'component', w: 200, h: 200, children: [list] }))
    .getChild<UiList>('list')!
}

const ys = (list: UiList) => list.items.map((item) => item.y)

test('items stand under each other, hidden ones take no room, and removed ones are used again', () => {
  const list = listOf({ items: [{ name: 'a' }, { name: 'b', title: 'B' }, { name: 'c' }] })
  expect(ys(list)).toEqual([0, 60, 120])
  list.getChild('b')!.visible = false
  // `b` is hidden and takes neither height nor gap, so `c` moves up to 70 + 10 = 80.
  list.getChildAt(0)!.height = 70
  expect(list.getChild('c')!.y).toBe(80)

  const c = list.getChild<UiComponent>('c')!
  list.removeItem(c)
  expect(list.numItems).toBe(2)
  // The pool hands back the very component that was removed, not a new one.
  expect(list.addItem()).toBe(c)
  list.setChildIndex(c, 0)
  expect([c.y, list.getChildIndex(c)]).toEqual([0, 0])
  list.removeItems()
  expect(list.numItems).toBe(0)
})

test('a choice of one is none, and is hidden', () => {
  const tabs = listOf({ choice: true })
  // The count goes back to 1 at the end to check that a list that was shown is hidden again.
  const shown = [0, 1, 2, 1].map((count) => {
    tabs.numItems = count
    return tabs.visible
  })
  expect(shown).toEqual([false, false, true, false])
})

test('a renderer fills the items at once; a click selects and reports', () => {
  const list = listOf({})
  const heard: unknown[] = []
  list.on('itemClick', (item: UiButton, index: number) => heard.push(item.title, index))
  list.itemRenderer = (index, item) => (item.title = `row ${index}`)
  list.numItems = 3
  expect(list.getChildAt(2)!.text).toBe('row 2')
  press(list.getChildAt(1))
  expect(heard).toEqual(['row 1', 1])
  list.selectedIndex = 2
  expect(list.items.map((item) => (item as UiButton).selected)).toEqual([false, false, true])
  list.removeItemAt(0)
  // The selected item was at index 2. Removing the one before it moves it to 1, and the selection
  // follows the item.
  expect(list.selectedIndex).toBe(1)
  list.resizeToFit()
  // Two rows and one gap are left: 50 + 10 + 50.
  expect(list.height).toBe(110)
})

test('a virtual list builds what is in sight and keeps filling it while it scrolls', () => {
  const list = listOf({ virtual: true })
  const built = new Set<UiComponent>()
  list.itemRenderer = (index, item) => {
    built.add(item)
    item.title = `${index}`
  }
  list.numItems = 1000
  // Row 500 isn't built yet. The list remembers the index and selects the row when it is built.
  list.selectedIndex = 500
  list.scrollToItem(500, false, true)
  expect(list.scrollY).toBe(30000)
  expect(list.getChildAt(0)).toBeNull()
  expect(list.getChildAt<UiButton>(500)).toMatchObject({ title: '500', y: 30000, selected: true })
  // Rows are built up to one row's height outside the view, here 499 to 504. Those that left the
  // view are used again, so the number built stays far below 1000.
  expect(built.size).toBeLessThan(15)
  list.numItems = 2
  // Two rows are lower than the view, so the list must return to the top.
  expect([list.scrollY, list.items.map((item) => item.title)]).toEqual([0, ['0', '1']])
})

test('rows of a virtual list keep the height that they are given', () => {
  const list = listOf({ virtual: true })
  list.itemRenderer = (index, item) => {
    if (index % 2 === 1) item.height = 300
  }
  list.numItems = 100
  // Rows 0 to 4 are built at first, on the assumption that each is 50 high. Row 1 then turns out
  // to be 300 high, which pushes row 2 to 370, too far below the view, so it is given back.
  expect(ys(list)).toEqual([0, 60])
  list.scroller.scrollTo(0, 330)
  // Row 3 starts at 430 = 60 + 300 + 10 + 50 + 10, so the height of row 1 still counts. Row 0 has
  // left the view.
  expect(ys(list)).toEqual([60, 370, 430])
  list.getChildAt(1)!.height = 400
  expect(ys(list)).toEqual([60, 470, 530])
})

test('a drag scrolls with inertia instead of clicking, and stays within the items', () => {
  const list = listOf({ scroll: 'vertical' })
  const heard: string[] = []
  list.on('itemClick', () => heard.push('click'))
  list.on('scrollEnd', () => heard.push('end'))
  list.numItems = 10
  drag(list.getChildAt(1)!, 0, -40)
  // The list keeps running after the release, so 'scrollEnd' must not have been sent yet.
  expect([list.scrollY, heard.length]).toEqual([30, 0])
  time.advance(50)
  const running = list.scrollY
  expect(running).toBeGreaterThan(60)
  // A tap on a list that is still scrolling stops the list and presses no item.
  const tap = () => {
    touchBegin(1, 100, 100)
    time.advance(50)
    touchEnd(1, 100, 100)
  }
  tap()
  // The position is the same although 50 ms passed during the tap, so the touch itself stopped the
  // list.
  expect([list.scrollY, heard]).toEqual([running, ['end']])
  tap()
  expect(heard).toEqual(['end', 'click'])
  // The list can be dragged even if all its rows are disabled.
  for (const each of list.items) each.enabled = false
  drag(list, 0, 2000)
  time.advance(2000)
  expect(list.scrollY).toBe(0)
  expect(wheel(100, 100, 0, 100)).toBe(true)
  list.scrollToItem(9)
  expect(list.scrollY).toBe(10 * 60 - 10 - 200)
  // The list is at its end and returns false, so `wheel` can go on to a list around it.
  expect(wheel(100, 100, 0, 100)).toBe(false)
})

test('pages come to rest whole', () => {
  const list = listOf({ layout: 'paged', gap: 0 })
  list.numItems = 10
  expect(list.pageCount).toBe(3)
  // 60 pixels are less than half a page of 200, yet the list moves on to the next page instead of
  // going back.
  drag(list, -60, 0)
  time.advance(1000)
  expect([list.page, list.scrollX]).toEqual([1, 200])
  list.scrollToPage(9)
  // Four rows fit on a page, so ten rows make three pages, and page 9 is limited to the last one,
  // 2.
  expect(list.page).toBe(2)
})

/**
 * The view is 100 by 50. In `wrap`, the third item would end at 80 + 50 = 130, so it starts a new
 * line at 20 + 5 = 25. `row` and `column` never wrap and may grow beyond the view. `paged` places
 * items like `wrap`, but its width is that of whole pages, 100 instead of 75.
 */
const sizes = [30, 40, 50].map((width) => ({ width, height: 20 }))
test.each([
  [
    'row',
    [
      [0, 0],
      [35, 0],
      [80, 0],
    ],
    [130, 20],
  ],
  [
    'column',
    [
      [0, 0],
      [0, 25],
      [0, 50],
    ],
    [50, 70],
  ],
  [
    'wrap',
    [
      [0, 0],
      [35, 0],
      [0, 25],
    ],
    [75, 45],
  ],
  [
    'wrapColumns',
    [
      [0, 0],
      [0, 25],
      [45, 0],
    ],
    [95, 45],
  ],
  [
    'paged',
    [
      [0, 0],
      [35, 0],
      [0, 25],
    ],
    [100, 45],
  ],
] as const)('%s', (layout, places, [width, height]) => {
  const found = arrange(sizes, { width: 100, height: 50 }, { layout, gap: [5, 5], align: 'left', valign: 'top' })
  expect(found).toEqual({ places: places.map(([x, y]) => ({ x, y })), width, height })
})

test('each row that wraps is centred by itself', () => {
  const cards = Array(3).fill({ width: 40, height: 20 })
  const { places } = arrange(
    cards,
    { width: 100, height: 50 },
    { layout: 'wrap', gap: [10, 5], align: 'center', valign: 'top' },
  )
  // The first row is 90 wide and leaves 5 on each side. The third card is alone and leaves 30. If
  // all rows were moved together, it would stand at 5.
  expect(places.map(({ x }) => x)).toEqual([5, 55, 30])
})
