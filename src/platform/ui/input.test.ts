/*
 * Checks how touches find their target and turn into clicks, and how buttons, tabs, sliders and
 * fields respond to them. Some tests send raw begin, move and end calls to the input functions,
 * others go through `press`, `drag` and `type`. Handlers write into a `heard` array, and comparing
 * it as a whole checks the order of events and also that nothing else was sent. The root is
 * disposed after each test, but the hand-driven clock runs on, so tests in which time matters
 * first let a second pass.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { useClock } from '../base/clock'
import { HandClock } from '../base/hand-clock'
import { UiBox } from './box'
import type { UiButton } from './button'
import { UiComponent } from './component'
import { drag, press, type } from './driver'
import { buildComponent } from './factory'
import { cancelClick, hitTest, touchBegin, touchEnd, touchMove } from './input'
import type { UiInput } from './input-field'
import type { ComponentDef } from './package'
import { ensureUiRoot } from './root'
import type { UiSlider } from './slider'
import type { UiTouch } from './touch'

const clock = new HandClock()
useClock(clock)
let root = ensureUiRoot()
beforeEach(() => {
  root = ensureUiRoot()
})
afterEach(() => root.dispose())

const button: ComponentDef = {
  type: 'component',
  as: 'button',
  w: 100,
  h: 40,
  controllers: { button: ['up', 'down', 'selected', 'disabled'] },
  children: [{ kind: 'text', name: 'title', text: '' }],
}

const panel = (w: number, h: number, opaque = false) => {
  const made = new UiComponent()
  made.setSize(w, h)
  made.opaque = opaque
  return made
}

test('touches go to the topmost object that catches them', () => {
  const table = root.addChild(panel(400, 300, true))
  // This panel covers the whole table, but it isn't opaque. A touch at (200, 200), beside the
  // sheet, therefore falls through to the table.
  const overlay = root.addChild(panel(400, 300))
  // A box catches touches even if its fill is fully transparent.
  const sheet = overlay.addChild(new UiBox({ fill: 'rgba(0,0,0,0)' }))
  sheet.setSize(100, 100)
  expect(hitTest(50, 50)).toBe(sheet)
  expect(hitTest(200, 200)).toBe(table)
  sheet.touchable = false
  expect(hitTest(50, 50)).toBe(table)
  table.visible = false
  expect(hitTest(50, 50)).toBeNull()
  expect(() => press(table)).toThrow("can't be touched")
})

// `tick` covers 100 to 120 in both directions and `plus` starts at x = 140. A touch at x = 90
// misses `tick` by 10 pixels and still counts for it, while one at x = 70 misses by 30 and stays
// with the card. Between the two buttons the smaller distance decides: x = 125 is 5 from `tick`
// and 15 from `plus`. The last touch is 15 below `tick` but directly on `wide`, which keeps it.
test.each([
  ['just beside it', 90, 110, 'tick'],
  ['further off', 70, 110, 'card'],
  ['nearer to it than to the next', 125, 110, 'tick'],
  ['nearer to the next', 135, 110, 'plus'],
  ['on a neighbour', 110, 135, 'wide'],
])('a small button on a card, touched %s', (_, x, y, name) => {
  const at = (name: string, x: number, y: number, w: number, h: number) =>
    ({ kind: 'component', src: button, name, x, y, w, h }) as const
  const children = [
    at('card', 0, 0, 300, 300),
    at('wide', 0, 130, 300, 70),
    at('tick', 100, 100, 20, 20),
    at('plus', 140, 100, 20, 20),
  ]
  root.addChild(buildComponent({ type: 'component', w: 300, h: 300, children }))
  expect(hitTest(x, y)?.name).toBe(name)
})

test('begin, moves, end and then the click bubble; a capture hears what is stopped', () => {
  const hand = root.addChild(panel(400, 300, true))
  const card = hand.addChild(panel(50, 80, true))
  const heard: string[] = []
  const hear = (who: string) => (touch: UiTouch) => heard.push(`${who} ${touch.id} ${touch.x}`)
  // `deliver` goes from the card up to the hand. The card stops each move, so without this capture
  // the hand would hear no moves. A capture doesn't help with clicks: a click that is stopped goes
  // no further.
  hand.on('touchBegin', (touch: UiTouch) => touch.capture())
  hand.on('touchMove', hear('hand move'))
  hand.on('touchEnd', hear('hand end'))
  hand.onClick(hear('hand click'))
  card.on('touchMove', (touch: UiTouch) => touch.stopPropagation())
  card.onClick(hear('card click'))

  touchBegin(1, 10, 10)
  touchMove(1, 12, 10)
  // The finger is where the last move left it, so `touchEnd` sends no second 'touchMove'. That is
  // why only one move is expected.
  touchEnd(1, 12, 10)
  expect(heard).toEqual(['hand move 1 12', 'hand end 1 12', 'card click 1 12', 'hand click 1 12'])

  heard.length = 0
  touchBegin(2, 10, 10)
  touchMove(2, 300, 10)
  cancelClick(2)
  // The finger is back over the card, where a release would normally click. The cancelled click
  // must stay cancelled.
  touchEnd(2, 10, 10)
  touchBegin(3, 10, 10)
  // The release is outside both panels, so neither of them is clicked. Moves and ends are still
  // heard, which is why only the clicks are compared.
  touchEnd(3, 1000, 700)
  expect(heard.filter((line) => line.includes('click'))).toEqual([])
})

// The second of two quick taps opens `buy` on top of `door`. A third tap 150 ms later at the same
// place must press neither of them, as the player can't have aimed at `buy` yet. The tap counts if
// it is 45 pixels away, if a tap elsewhere came first, or if 400 ms have passed.
test.each([
  ['at once', 150, [20], ['door', 'door']],
  ['beside it', 150, [65], ['door', 'door', 'buy']],
  ['after one elsewhere', 150, [120, 20], ['door', 'door', 'buy', 'buy']],
  ['when he has seen it', 400, [20], ['door', 'door', 'buy']],
])('what a tap has opened under the finger is pressed by the next one %s', async (_, ms, places, pressed) => {
  const heard: string[] = []
  const tap = (x: number) => {
    touchBegin(1, x, 20)
    touchEnd(1, x, 20)
  }
  // The button is widened so that the taps at x = 65 and x = 120 both land on it.
  const wide = { ...button, w: 200 }
  const door = root.addChild(buildComponent<UiButton>(wide))
  door.onClick(() => {
    heard.push('door')
    // Only the second click opens the new button, so later clicks can't add more of them.
    if (heard.length === 2) root.addChild(buildComponent<UiButton>(wide)).onClick(() => heard.push('buy'))
  })
  await clock.run(1000)
  tap(20)
  await clock.run(50)
  tap(20)
  await clock.run(ms)
  places.forEach(tap)
  expect(heard).toEqual(pressed)
})

// The second finger comes down 50 ms after the first, and the first is released `ms` after its own
// start. At 100 ms that is still a click. At exactly 400 ms, the value of `RESTING`, the first
// finger counts as resting and its release clicks nothing.
test.each([
  ['was quick', 100, ['left', 'right']],
  ['rested there', 400, ['right']],
])('a finger that %s, while another one tapped, taps accordingly', async (_, ms, pressed) => {
  const heard: string[] = []
  for (const [x, name] of ['left', 'right'].entries()) {
    const pad = root.addChild(panel(100, 100))
    pad.x = 100 * x
    pad.onClick(() => heard.push(name))
  }
  await clock.run(1000)
  touchBegin(1, 50, 50)
  await clock.run(50)
  touchBegin(2, 150, 50)
  touchEnd(2, 150, 50)
  await clock.run(ms - 50)
  touchEnd(1, 50, 50)
  // The right pad is tapped first, so the names are sorted to make the comparison independent of
  // the order.
  expect(heard.sort()).toEqual(pressed)
})

test('a stopped click goes no further, and a new click handler replaces the old one', () => {
  const row = root.addChild(panel(400, 100, true))
  const buy = row.addChild(buildComponent<UiButton>(button))
  const heard: string[] = []
  row.onClick(() => heard.push('row'))
  buy.setClick(() => heard.push('old'))
  buy.setClick((touch) => {
    heard.push('new')
    touch.stopPropagation()
  })
  press(buy)
  buy.enabled = false
  expect(buy.getController('button')!.selectedPage).toBe('disabled')
  expect(() => press(buy)).toThrow()
  // `press` refuses a disabled button, so this touch is sent directly. It must not click the row
  // behind the button either, although the row is opaque and has a handler.
  touchBegin(1, 10, 10)
  touchEnd(1, 10, 10)
  expect(heard).toEqual(['new'])
})

test('a check button has toggled when its click is heard, and reports only what the player does', () => {
  const check = root.addChild(buildComponent<UiButton>({ ...button, button: { mode: 'check' } }))
  const heard: unknown[] = []
  check.on('changed', () => heard.push('changed'))
  check.onClick(() => heard.push(check.selected))
  // Set by code, so no 'changed' is expected. The first press then switches the button off, which
  // is why the first click hears false.
  check.selected = true
  press(check)
  press(check)
  expect(heard).toEqual(['changed', false, 'changed', true])
  // From here on a press only clicks: the button stays selected and sends no 'changed'.
  check.changeStateOnClick = false
  press(check)
  expect(heard.slice(4)).toEqual([true])
  expect(check.getController('button')!.selectedPage).toBe('selected')
})

test('tabs turn a controller and follow it', () => {
  const tab = { ...button, button: { mode: 'radio' as const } }
  const dialog = root.addChild(
    buildComponent({
      type: 'component',
      w: 300,
      h: 100,
      controllers: { page: ['mail', 'news'] },
      children: [
        { kind: 'component', name: 'mail', src: tab, turns: { controller: 'page', page: 'mail' } },
        { kind: 'component', name: 'news', src: tab, x: 100, turns: { controller: 'page', page: 'news' } },
      ],
    }),
  )
  const selected = () => ['mail', 'news'].map((name) => dialog.getChild<UiButton>(name)!.selected)
  // Nothing has been pressed yet. The controller starts on its first page, `mail`, and the tab for
  // that page shows it.
  expect(selected()).toEqual([true, false])
  press(dialog.getChild('news'))
  expect([dialog.getController('page')!.selectedPage, ...selected()]).toEqual(['news', false, true])
  // The opposite direction: code turns the controller, and the tabs must follow without a press.
  dialog.setPage('page', 'mail')
  expect(selected()).toEqual([true, false])
})

test('a slider reports what the player sets, not what code sets', () => {
  const slider = root.addChild(
    buildComponent<UiSlider>({
      type: 'component',
      as: 'slider',
      w: 220,
      h: 40,
      children: [
        { kind: 'box', name: 'bar', x: 10, w: 200, h: 10, style: {} },
        { kind: 'box', name: 'grip', w: 20, h: 20, style: {} },
      ],
    }),
  )
  const heard: number[] = []
  slider.on('changed', () => heard.push(slider.value))
  slider.value = 50
  // Half of the bar is 100 pixels, so the middle of the grip belongs at 10 + 100 = 110. Its left
  // edge is half a grip, 10 pixels, before that.
  expect(slider.getChild('grip')!.x).toBe(100)
  expect(heard).toEqual([])
  // 50 pixels are a quarter of the 200-pixel bar, so the value rises by 25 from 50 to 75.
  drag(slider, 50, 0, 1)
  expect(heard).toEqual([75])
})

test('a field keeps to its characters and its length', () => {
  const form = root.addChild(
    buildComponent({
      type: 'component',
      w: 300,
      h: 100,
      children: [{ kind: 'input', name: 'code', w: 200, h: 40, restrict: '0-9', maxLength: 4 }],
    }),
  )
  const field = form.getChild<UiInput>('code')!
  const heard: string[] = []
  field.on('changed', () => heard.push(field.text))
  field.on('submit', () => heard.push('enter'))
  // Text set by code isn't reported, so '7' is missing from `heard`.
  field.text = '7'
  type(field, '12a3')
  // Without the x the text is '123' again. Nothing has changed, so nothing is reported.
  type(field, '123x')
  // The text is cut to '1234' and reported before the enter key sends 'submit'.
  type(field, '12345', true)
  expect(field.focused).toBe(true)
  // The full field refuses the 9 in the middle of the text. Spaces don't count towards the field's limit.
  type(field, '12934')
  type(field, '56 78 90')
  expect(heard).toEqual(['123', '1234', 'enter', '5678'])
})
