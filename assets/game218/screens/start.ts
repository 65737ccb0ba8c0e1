/*
 * Builds the layers that cover the table between hands: the wait for a table, the buttons for
 * getting ready and a notice that fades by itself. In the first two, one controller decides which
 * controls are shown, and its page `hidden` is named by no child, so it empties the layer.
 * Positions are counted from the middle of the screen and tied to it.
 */
import { box, button, color, component, label, part, picture, radius, screen, text, type } from '../../kit'
import { pinned } from './table'

const middle = screen.w / 2
const centred = pinned('center-center')
/**
 * Callers add `x`. A lone button takes `middle - 112`, half its width. A pair takes `middle - 232`
 * and `middle + 8`, which leaves 8 pixels on each side of the middle.
 */
const wide = { y: 492, w: 224, h: 72, relations: centred }
const pill = { fill: 'rgba(4,15,17,.5)', radius: radius.pill, line: '1px solid rgba(248,238,214,.12)' }

/** The rabbit that sits on the table while no hand is played. It is shown on the given pages. */
export const rabbit = (pages: Record<string, string[]>) =>
  picture('kit/art/rabbit-cut.svg', {
    name: 'rabbit',
    x: middle - 56,
    y: 258,
    w: 124,
    h: 124,
    color: '#8CC4B6',
    pages,
    relations: centred,
  })

/**
 * The label stays fixed on the left while the time is aligned right in its own 204 pixels and
 * shrinks if it grows too long, so the strip keeps its width of 404. `start` centres it with half
 * of that, 202.
 */
const matching = component(404, 60, {
  children: [
    box({ ...pill, w: 404, h: 60 }),
    label('正在配桌…', { x: 30, h: 60, size: type.button, bold: true }),
    text('txt_match_time', {
      text: '0',
      x: 172,
      w: 204,
      h: 60,
      size: type.button,
      bold: true,
      align: 'right',
      fit: 'shrink',
      color: color.won,
    }),
  ],
})

/**
 * On the page `change` the button for another table stands alone, so it moves from the left of the
 * pair to the middle. The notice in `TaxTipComp` appears within 0.1 seconds and begins to fade at
 * 2, so it is gone at 2.14.
 */
export const start = {
  MatchTableComp: component(screen.w, screen.h, {
    controllers: { c1: ['matching', 'start', 'hidden'] },
    children: [
      rabbit({ c1: ['matching', 'start'] }),
      part('match_text_comp', matching, { x: middle - 202, y: 498, pages: { c1: ['matching'] }, relations: centred }),
      button('btn_match_cancel', '取消', {
        x: middle - 82,
        y: 580,
        w: 164,
        kind: 'quiet',
        pages: { c1: ['matching'] },
        relations: centred,
      }),
      button('btn_start', '开始', { ...wide, x: middle - 112, size: type.title, pages: { c1: ['start'] } }),
    ],
  }),

  ReadyComp: component(screen.w, screen.h, {
    controllers: { btn_state: ['ready', 'start', 'change', 'hidden'] },
    children: [
      rabbit({ btn_state: ['ready', 'start'] }),
      part('clock_pos', component(0, 0), { x: middle - 276, y: 528, relations: centred }),
      button('btn_changeTable', '换桌', {
        ...wide,
        x: middle - 232,
        kind: 'second',
        icon: 'swap',
        pages: { btn_state: ['ready', 'change'] },
        on: { btn_state: { change: { x: middle - 112 } } },
      }),
      button('btn_ready', '准备', { ...wide, x: middle + 8, size: type.title, pages: { btn_state: ['ready'] } }),
      button('btn_start', '开始', { ...wide, x: middle - 112, size: type.title, pages: { btn_state: ['start'] } }),
    ],
  }),

  TaxTipComp: component(screen.w, screen.h, {
    children: [
      box({ ...pill, name: 'bg', touchable: false, x: middle - 170, y: 91, w: 340, h: 44, relations: centred }),
      text('title', {
        x: middle - 154,
        y: 91,
        w: 308,
        h: 44,
        size: 22,
        bold: true,
        align: 'center',
        fit: 'shrink',
        relations: centred,
      }),
    ],
    transitions: {
      trans: {
        steps: [
          { from: { alpha: 0 }, to: { alpha: 1 }, for: 0.1 },
          { at: 2, to: { alpha: 0 }, for: 0.14 },
        ],
      },
    },
  }),
}
