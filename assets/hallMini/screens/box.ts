/*
 * Defines the window for typing a room number and the window with the history of games, along with
 * two keys of the number pad. The pad's list takes these two by their addresses in the package
 * "hallMini", so they have to be exported under the same names. Controllers choose what is seen:
 * the cursor moves the focus from slot to slot, and the state of the history shows a spinner, a
 * notice or the records.
 */
import {
  around,
  avatar,
  box,
  buttonFace,
  closeButton,
  color,
  component,
  dialog,
  empty,
  heading,
  icon,
  label,
  list,
  look,
  motion,
  number,
  part,
  plate,
  radius,
  row,
  spinner,
  tabFace,
  text,
  type,
} from '../../kit'

/**
 * Three keys with gaps of 12 fill the list's width of 420, and four rows with gaps of 14 its
 * height of 330.
 */
const KEY = { w: 132, h: 72 }
/**
 * Also the pages of the controller "cursor", which has no page beyond the sixth slot.
 */
const SLOTS = [0, 1, 2, 3, 4, 5]
/**
 * The last slot starts at 40 + 5 × 71 = 395 and ends at 460, which leaves the same margin of 40 as
 * on the left.
 */
const slotAt = (slot: number) => ({ x: 40 + slot * 71, y: 108, w: 65, h: 72 })
/**
 * Gives one x for each page of the cursor. With dx = 31, a caret 3 pixels wide stands in the
 * middle of a slot of 65; on page 2 its x is 40 + 142 + 31 = 213.
 */
const followsCursor = (dx: number) => ({
  cursor: Object.fromEntries(SLOTS.map((slot) => [slot, { x: slotAt(slot).x + dx }])),
})

const key = (title: string, more: Parameters<typeof buttonFace>[1] = {}) =>
  buttonFace(title, { ...KEY, kind: 'lacquer', size: type.value, ...more })

/**
 * Keeps the face of a usual key but replaces its title with one in the game's numerals. The new
 * child must also be called "title", as the list's items set their digit by that word. It sinks by
 * 4 pixels, like the face under it.
 */
const digitKey = component(KEY.w, KEY.h, {
  ...key(''),
  children: [
    key('').children.filter(({ name }) => name !== 'title'),
    number('title', { ...KEY, high: 32, align: 'center', on: { button: { down: { y: 4 } } }, glide: motion.press }),
  ],
})

const digits = (keys: string) => [...keys].map((title) => ({ title }))

/**
 * Slots count from 0, but the names of their texts from 1: slot 0 holds "text_Num1". The order of
 * the items puts 0 in the middle of the last row, between reset and delete.
 */
const JoinBoxComp = dialog(500, 582, {
  title: '加入房间',
  controllers: { cursor: SLOTS.map(String) },
  children: [
    SLOTS.map((slot) => [
      box({ ...look.field, ...slotAt(slot) }),
      number(`text_Num${slot + 1}`, { ...slotAt(slot), high: 36, align: 'center' }),
    ]),
    box({ ...look.fieldFocused, ...slotAt(0), on: followsCursor(0) }),
    box({ fill: '#F6E3B4', x: 71, y: 126, w: 3, h: 36, on: followsCursor(31) }),
    list('list_Num', {
      x: 40,
      y: 212,
      w: 420,
      h: 330,
      layout: 'wrap',
      gap: [12, 14],
      select: 'none',
      item: digitKey,
      items: [
        ...digits('123456789'),
        { src: 'ui://hallMini/KeyReset' },
        ...digits('0'),
        { src: 'ui://hallMini/KeyDelete' },
      ],
    }),
  ],
})

const SLOT = { w: 204, h: 92 }

/**
 * The three controllers are independent: "user" lights the row and the name, "owner" shows the
 * ribbon with its word, and "result" colours the score on page 1.
 */
const player = component(SLOT.w, SLOT.h, {
  controllers: { result: ['0', '1'], owner: ['0', '1'], user: ['0', '1'] },
  children: [
    box({ ...look.rowLit, ...SLOT, pages: { user: ['1'] } }),
    part('label_Head', component(62, 62, { children: avatar('icon', { size: 62 }) }), { x: 12, y: 15 }),
    box({ ...look.ribbon, radius: 6, x: 20, y: 62, w: 46, h: 24, pages: { owner: ['1'] } }),
    label('房主', {
      x: 20,
      y: 62,
      w: 46,
      h: 24,
      size: type.tag,
      bold: true,
      align: 'center',
      pages: { owner: ['1'] },
    }),
    text('text_Name', {
      x: 86,
      y: 14,
      w: 114,
      h: 30,
      fit: 'ellipsis',
      color: color.second,
      on: { user: { 1: { color: color.text } } },
    }),
    number('text_Score', {
      x: 86,
      y: 44,
      w: 110,
      h: 32,
      high: 24,
      fit: 'shrink',
      color: color.second,
      on: { result: { 1: { color: color.won } } },
    }),
  ],
})

/**
 * Places are 211 apart and players 204 wide, so 7 pixels stay between them, and the last one ends
 * at 1033 of 1040.
 */
const record = row(1040, {
  h: 120,
  children: [
    text('dateText1', { x: 8, y: 29, w: 180, h: 32, bold: true, fit: 'shrink' }),
    text('dateText2', { x: 8, y: 62, w: 180, h: 32, color: color.second }),
    [0, 1, 2, 3].map((place) => part(`comp_Player${place}`, player, { x: 196 + place * 211, y: 14 })),
  ],
})

const HISTORY = { w: 1120, h: 606 }

/**
 * Exactly one of list, spinner and notice belongs to each page of "state", while the frame and the
 * tabs stay. The trough keeps a margin of 5 around the tabs.
 */
const BoxHistoryComp = component(HISTORY.w, HISTORY.h, {
  opaque: true,
  controllers: { state: ['loading', 'empty', 'records'] },
  children: [
    part(
      'frame',
      component(HISTORY.w, HISTORY.h, {
        children: [
          plate(HISTORY),
          heading('对局记录', { x: 140, w: HISTORY.w - 280 }),
          closeButton('btn_close', { x: HISTORY.w - 38, y: -14 }),
        ],
      }),
    ),
    box({ ...look.trough, radius: radius.button, x: 36, y: 28, w: 150, h: 62, ...around('tabList') }),
    list('tabList', {
      x: 41,
      y: 33,
      w: 140,
      h: 52,
      choice: true,
      item: tabFace('', { w: 140 }),
      items: [{ title: '翻簇' }],
    }),
    list('recordList', {
      x: 40,
      y: 98,
      w: 1040,
      h: 478,
      virtual: true,
      select: 'none',
      item: record,
      pages: { state: ['records'] },
    }),
    part('spinner', spinner, { x: HISTORY.w / 2 - 80, y: 250, pages: { state: ['loading'] } }),
    part(
      'noneRecord',
      component(1040, 478, {
        children: empty('暂无对局记录', { x: 0, y: 0, w: 1040, h: 478 }),
        transitions: { show: { steps: [{ from: { alpha: 0 }, to: { alpha: 1 }, for: motion.windowOut }] } },
      }),
      { x: 40, y: 98, pages: { state: ['empty'] } },
    ),
  ],
})

/**
 * The delete key has no title, so its label gives it a name. Its icon lies on the face as an extra
 * child and must sink by itself, from 17 to 21.
 */
export default {
  JoinBoxComp,
  KeyReset: key('重输'),
  KeyDelete: key('', {
    button: { label: '删除' },
    children: icon('erase', {
      x: 47,
      y: 17,
      size: 38,
      on: { button: { down: { y: 21 } } },
    }),
  }),
  BoxHistoryComp,
}
