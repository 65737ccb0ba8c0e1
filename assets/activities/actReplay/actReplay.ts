/*
 * Builds the full-screen list of past games and a dialog for entering a game number. The list
 * screen switches between a spinner, an empty notice and the records by `isHaveRecord`. A record
 * is one row component, whose result and rank come from two controllers of its own. Relations tie
 * elements to the edges or middle, so the layout follows a change of size.
 */
import type { RelationSide } from '../../../src/platform/ui/package'
import {
  around,
  box,
  button,
  color,
  component,
  dialog,
  empty,
  field,
  label,
  landscape,
  list,
  look,
  moonPhase,
  part,
  placed,
  screen,
  screenHead,
  spinner,
  stretched,
  text,
  type,
  uiPackage,
} from '../../kit'

/**
 * Puts all the given sides into a single relation entry, in the array form that `relations` takes.
 */
const tied = (...sides: RelationSide[]) => [{ sides }]

/**
 * Leaves 20 pixels on each side of the screen, as the list starts at 20.
 */
const ROW = { w: screen.w - 40, h: 92 }
/**
 * The position is the `rankType` page: 头游 is page 0 and 末游 page 3. A better place gets a higher
 * moon phase. Page `none` has no entry, so it shows neither moon nor word.
 */
const PLACES = [
  ['头游', 4],
  ['二游', 3],
  ['三游', 2],
  ['末游', 1],
] as const

const card = { x: 15, y: 11, w: 54, h: 70 }
/**
 * Builds the small card with the result for one page of `resultType`. The place is spread after
 * the face, so it wins over any position or size in the look.
 */
const outcome = (page: string, word: string, ink: string, face: Parameters<typeof box>[0]) =>
  placed({ pages: { resultType: [page] } }, [
    box({ ...face, ...card, radius: 8 }),
    label(word, { ...card, size: type.window, bold: true, align: 'center', color: ink }),
  ])

/**
 * The win and lose cards share one place. The score is in the winning colour by default and is
 * overridden only on `lose`. The two buttons sit in one group tied to the right edge, while ranks
 * and score keep to the middle, so extra width opens gaps between the groups rather than inside
 * them.
 */
const record = component(ROW.w, ROW.h, {
  controllers: { resultType: ['win', 'lose'], rankType: ['0', '1', '2', '3', 'none'] },
  children: [
    box({ ...look.felt, ...ROW, radius: 20, shadow: 'inset 0 0 0 1.5px rgba(168,212,204,.32)', relations: stretched }),
    outcome('win', '胜', color.red, look.paper),
    outcome('lose', '负', color.second, look.field),
    text('text_roomName', { x: 92, y: 14, w: 84, h: 36, size: 26, bold: true }),
    box({ ...look.field, x: 182, y: 18, w: 118, h: 28, radius: 8, ...around('text_playMode') }),
    text('text_playMode', { x: 191, y: 18, w: 100, h: 28, hug: 0, size: type.tag, bold: true }),
    text('text_time', { x: 92, y: 52, w: 280, h: 28, color: color.second }),
    PLACES.map(([words, phase], page) =>
      placed({ pages: { rankType: [String(page)] }, relations: tied('center-center') }, [
        moonPhase(phase, { x: 440, y: 28, w: 36 }),
        label(words, { x: 490, h: ROW.h, size: type.value, ...(page === 0 && { bold: true, color: color.won }) }),
      ]),
    ),
    text('text_Score', {
      x: 600,
      w: 250,
      h: ROW.h,
      size: 34,
      bold: true,
      align: 'right',
      color: color.won,
      on: { resultType: { lose: { color: color.second } } },
      relations: tied('center-center'),
    }),
    placed({ y: 18, relations: tied('right-right') }, [
      button('btn_toGame', '再来一局', { kind: 'quiet', x: 966, w: 164, h: 56, size: type.value }),
      button('btn_toReplay', '回放', { kind: 'second', icon: 'play', x: 1146, y: -2, w: 160, h: 56, size: type.value }),
    ]),
  ],
})

/**
 * Ends at 616, above the buttons at the bottom. Five rows of 92 with four gaps of 10 take 500 of
 * the 508 pixels.
 */
const LIST = { x: 20, y: 108, w: ROW.w, h: 508 }
/**
 * Keeps the spinner and the empty notice in the middle when the screen's width or height changes.
 */
const middle = tied('center-center', 'middle-middle')

/**
 * `none` shows the spinner, `empty` the notice, and `has` neither. The list itself has no pages,
 * so it stays in place under both. The number field in the search dialog accepts up to 100
 * characters.
 */
export default uiPackage('actReplay', {
  ReplayListWin: component(screen.w, screen.h, {
    opaque: true,
    controllers: { isHaveRecord: ['none', 'empty', 'has'] },
    children: [
      landscape('plain'),
      box({ fill: 'linear-gradient(180deg,#091F24,rgba(11,42,45,.7) 55%,#0B2A2D)', ...screen, relations: stretched }),
      screenHead('回放', { back: 'btn_Close' }),
      list('list_Record', {
        ...LIST,
        item: record,
        gap: 10,
        virtual: true,
        scroll: 'vertical',
        select: 'none',
        relations: stretched,
      }),
      part('spinner', spinner, { x: screen.w / 2 - 80, y: 284, pages: { isHaveRecord: ['none'] }, relations: middle }),
      empty('还没有对局记录，先来一局吧', { ...LIST, pages: { isHaveRecord: ['empty'] }, relations: middle }),
      button('btn_Input', '输入对局号', {
        kind: 'quiet',
        icon: 'number',
        x: 24,
        y: 662,
        w: 216,
        size: type.value,
        relations: tied('bottom-bottom'),
      }),
      button('btn_fastStart', '快速开始', {
        x: 1010,
        y: 640,
        w: 330,
        h: 104,
        relations: tied('right-right', 'bottom-bottom'),
      }),
    ],
  }),

  ReplaySeachWin: dialog(720, 336, {
    title: '输入对局号',
    children: [
      field('textInput_Id', { x: 40, y: 116, w: 640, h: 72, prompt: '请输入回放编号', maxLength: 100 }),
      button('btn_Ok', '确定', { x: 250, y: 224, w: 220, h: 68 }),
    ],
  }),
})
