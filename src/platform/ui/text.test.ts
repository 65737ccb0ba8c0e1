import { expect, test } from 'vitest'
import { addPackage } from './factory'
import { escapeMarkup, readMarkup } from './markup'
import { UiText } from './text'

test('templates show their first values until others are set', () => {
  const text = new UiText()
  text.setUp('[color=#ff0000]{name}[/color] {cost=6}元', undefined, 'both', true, true)
  expect(text.shownText).toBe(' 6元')
  // Markup is on, so `draw` escapes the value and `[b]` shows as plain letters.
  text.setVars({ name: '[b]Ada', cost: 12 })
  expect(text.shownText).toBe('[b]Ada 12元')
  expect(text.text).toContain('{cost=6}')
})

// Tags may overlap: `[/color]` leaves bold on. `[0]` stays as text, but a stray `[/b]` vanishes.
test.each([
  [
    'a[color=#f00]b[b]c[/color]d',
    [{ text: 'a' }, { text: 'b', color: '#f00' }, { text: 'c', color: '#f00', bold: true }, { text: 'd', bold: true }],
  ],
  ['[url=rule]协议[/url]', [{ text: '协议', link: 'rule' }]],
  ['[0] [/b] [size=x]y', [{ text: '[0] ' }, { text: ' ' }, { text: 'y' }]],
  [escapeMarkup('[b]x'), [{ text: '[b]x' }]],
])('reads %s', (text, runs) => {
  expect(readMarkup(text)).toEqual(runs)
})

test('size follows the text at once, in the directions that are left to it', () => {
  const text = new UiText()
  text.text = '金币12'
  expect([text.width, text.height]).toEqual([60, 27])
  text.setSize(45, 1)
  // Two characters fit into 45 pixels, so 金币, 金币 and ok take 3 × 27 = 81.
  text.setUp('金币金币 ok', { fit: 'wrap' }, 'height')
  expect([text.width, text.height]).toEqual([45, 81])
  text.width = 200
  expect(text.height).toBe(27)
  // No line begins with a comma.
  text.width = 60
  // The comma takes 三 down with it: 一二, 三，四, 五.
  text.text = '一二三，四五'
  expect(text.height).toBe(81)
  // With `byClause`, clauses stay whole, whatever their colours.
  text.width = 100
  text.setUp('一二三，四[color=#f00]五[/color]六，七八', { fit: 'wrap' }, 'height', true)
  expect(text.height).toBe(54)
  // Five characters fit, so the lines go from 一二三，四 and 五六，七八 to one for each clause.
  text.style = { fit: 'wrap', byClause: true }
  expect(text.height).toBe(81)
})

test('what is cut to fit its line has no other', () => {
  const name = new UiText()
  name.text = '山\r\n月'
  expect(name.textHeight).toBe(54)
  // `draw` now turns the line break into a space.
  name.style = { fit: 'ellipsis' }
  expect(name.textHeight).toBe(27)
})

test("a package's font gives the letters its looks", () => {
  addPackage({ name: 'hall', items: { score: { type: 'font', style: { size: 40, color: '#ffd476' } } } })
  const text = new UiText()
  text.text = '底分'
  text.font = 'ui://hall/score'
  expect([text.width, text.visual]).toMatchObject([80, { style: { color: '#ffd476' } }])
  // Without a font item, the text's own size counts again: 2 × 20 = 40.
  text.font = 'ui://hall/missing'
  expect(text.width).toBe(40)
})
