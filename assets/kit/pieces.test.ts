/*
 * Builds pieces of the kit as real objects and checks how they behave once something changes: a
 * position, a page, a title or a width. `build` puts the pieces into a component with a controller
 * `c` that has the pages 0 and 1, so a test can switch pages without a screen of its own.
 */
import { expect, test } from 'vitest'
import type { UiComponent } from '../../src/platform/ui/component'
import { buildComponent } from '../../src/platform/ui/factory'
import type { UiObject } from '../../src/platform/ui/object'
import {
  avatar,
  box,
  button,
  type Children,
  cardFace,
  cell,
  component,
  countdown,
  currencies,
  currencyPill,
  empty,
  field,
  group,
  handCard,
  part,
  ribbon,
} from '.'

const build = (children: Children) => buildComponent(component(800, 600, { controllers: { c: ['0', '1'] }, children }))
const left = (object: UiObject) => object.origin().x
const right = (object: UiObject) => left(object) + object.width

const at = { x: 20, y: 30 }

// Every piece is given the name 'heart' for one of its children. The others must follow that
// child, because callers know only this name.
test.each<[string, Children]>([
  ['avatar', avatar('heart', at)],
  ['field', field('heart', { ...at, w: 300, icon: 'phone' })],
  ['currency pill', currencyPill('bean', { ...at, value: 'heart', plus: 'plus' })],
  ['ribbon', ribbon('heart', '超值', at)],
  ['countdown', countdown('heart', { ...at, w: 276 })],
  ['empty list', empty('暂无记录', { ...at, w: 400, name: 'heart' })],
])('the %s moves and hides whole', (_, piece) => {
  const made = build(piece)
  const heart = made.getChild('heart')!
  // Taken before the move, from all children, so a part that stays behind or moves twice makes the
  // lists differ.
  const expected = made.children.map(({ x, y }) => [x + 100, y + 50])
  heart.setPosition(heart.x + 100, heart.y + 50)
  expect(made.children.map(({ x, y }) => [x, y])).toEqual(expected)
  heart.visible = false
  expect(made.children.filter((child) => child.visible)).toEqual([])
})

test('a page places a member from where its group has gone', () => {
  const made = build([group('all'), box({ name: 'member', x: 10, group: 'all', on: { c: { 1: { x: 30 } } } })])
  made.setPage('c', 1)
  // The group moves while page 1 holds the member at its other place. Back on page 0 the member
  // must stand at 10 + 100 = 110; a position remembered from before the move would give 10.
  made.getChild('all')!.x = 100
  made.setPage('c', 0)
  expect(made.getChild('member')!.x).toBe(110)
})

test.each(['6', '1980', '一个比按钮长得多的价钱'])('coin and price %s stay side by side in the middle', (price) => {
  const made = build(button('buy', '30', { icon: currencies.z, w: 220 })).getChild<UiComponent>('buy')!
  const [icon, title] = [made.getChild('icon')!, made.getChild('title')!]
  // The title changes after building, so the layout has to be worked out again for a short and a
  // very long price, and then for each width.
  made.title = price
  for (const width of [220, 300]) {
    made.width = width
    expect(left(title) - right(icon)).toBeCloseTo(10.7)
    expect(left(icon)).toBeGreaterThanOrEqual(12)
    // The space left of the icon and the space right of the title may differ by less than a pixel,
    // which means the pair is centred.
    expect(Math.abs(left(icon) - (width - right(title)))).toBeLessThan(1)
  }
})

test('what lies on a card turns with it, and back', () => {
  const made = build(part('cell', cell(100, 96), cardFace({ c: ['1'] }).turned))
  // The path leads through the child 'cell' to its controller `face`. The page of `c` outside must
  // drive it in both directions.
  const face = made.getController('cell.face')!
  made.setPage('c', 1)
  expect(face.selectedPage).toBe('ivory')
  made.setPage('c', 0)
  expect(face.selectedPage).toBe('felt')
})

test('the large suit makes room for a type tag', () => {
  const card = buildComponent(handCard())
  const suit = card.getChild('loader_flower_big')!
  card.setPage('label_cardtag.cCardTag', 8)
  // y grows downwards, so the lower edge of the suit must not pass the upper edge of the tag.
  expect(suit.y + suit.height).toBeLessThanOrEqual(card.getChild('label_cardtag')!.y)
})
