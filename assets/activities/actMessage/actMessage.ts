/*
 * Builds the mail window and the window for a single letter. The first switches between a virtual
 * list with two buttons and an empty notice, by its `have` controller. The second has one layout
 * for letters with attachments and one for letters without, by its `attachment` controller. In
 * both, controllers pick what shows, and named elements hold the content.
 */
import {
  box,
  button,
  cell,
  color,
  component,
  dialog,
  empty,
  heading,
  list,
  offer,
  paper,
  placed,
  row,
  text,
  type,
  uiPackage,
} from '../../kit'

/**
 * Overrides the colour on page 1 of `is_read` only, so an unread letter keeps the base colour of
 * its text.
 */
const read = (ink: string) => ({ is_read: { 1: { color: ink } } })

/**
 * The two letter pictures share one place and split the `is_read` pages, so exactly one shows. The
 * gift picture follows `is_reward` separately: it shows on page 0 whether or not the letter is
 * read.
 */
const letterRow = row(904, {
  h: 84,
  as: 'button',
  controllers: { is_read: ['0', '1'], is_reward: ['0', '1'] },
  children: [
    offer('letter-new', { x: 8, y: 11, size: 64, pages: { is_read: ['0'] } }),
    offer('letter-read', { x: 8, y: 11, size: 64, pages: { is_read: ['1'] } }),
    text('title_text', {
      x: 92,
      y: 10,
      w: 570,
      h: 36,
      size: type.value,
      bold: true,
      fit: 'ellipsis',
      on: read(color.second),
    }),
    text('content_text', { x: 92, y: 45, w: 576, h: 30, color: color.second, on: read(color.off) }),
    offer('gift', { x: 672, y: 15, size: 52, pages: { is_reward: ['0'] } }),
    text('time_text', { x: 744, y: 14, w: 150, h: 30, align: 'right', color: color.second }),
    text('deltime_time', {
      text: '{day=30}天后删除',
      vars: true,
      x: 744,
      y: 44,
      w: 150,
      h: 28,
      align: 'right',
      color: color.off,
    }),
  ],
})

/**
 * Shared by the list and both buttons, so that they leave together on page 0, where the empty
 * notice takes the list's place.
 */
const withMail = { have: ['1'] }

const Main = dialog(980, 640, {
  title: '邮件',
  controllers: { have: ['0', '1'] },
  children: [
    list('mail_list', {
      x: 38,
      y: 96,
      w: 904,
      h: 420,
      item: letterRow,
      virtual: true,
      select: 'none',
      pages: withMail,
    }),
    empty('', { of: 'mail', x: 38, y: 96, w: 904, h: 480, pages: { have: ['0'] } }),
    button('delete_btn', '全部删除', { kind: 'quiet', x: 238, y: 538, w: 240, pages: withMail }),
    button('receive_btn', '全部领取', { x: 502, y: 538, w: 240, pages: withMail }),
  ],
})

/** The height of a letter's attachments, in pixels. In letters without attachments, the text gets this room. */
const ROOM = 116
/**
 * Wraps values that apply on the `none` page only. The base values of an element are therefore
 * those for a letter with attachments, and a change to them doesn't reach the other layout.
 */
const alone = <T>(values: T) => ({ attachment: { none: values } })

/**
 * The two papers are alternatives, 360 and 476 high. Without attachments the time moves from 332
 * to 448, and the text list grows from 198 to 286, so it ends at 413 and stays clear of the time.
 * The receive button has no pages and stays in both layouts.
 */
const DetailMain = dialog(700, 616, {
  controllers: { attachment: ['some', 'none'] },
  children: [
    placed({ pages: { attachment: ['some'] } }, paper({ x: 22, y: 22, w: 656, h: 360 })),
    placed({ pages: { attachment: ['none'] } }, paper({ x: 22, y: 22, w: 656, h: 360 + ROOM })),
    heading('', { x: 90, y: 27, w: 520, ink: true }),
    // The list ends in the middle of a line, which shows that there is more text.
    list('content_bg', {
      x: 70,
      y: 127,
      w: 560,
      h: 198,
      scroll: 'vertical',
      select: 'none',
      on: alone({ h: 286 }),
      item: component(560, 44, {
        children: text('text', { w: 560, size: type.value, leading: 12, color: color.ink, wrap: true, markup: true }),
      }),
      items: [{ name: 'page' }],
    }),
    text('time_text', {
      x: 430,
      y: 332,
      w: 200,
      h: 30,
      align: 'right',
      color: color.inkSecond,
      on: alone({ y: 332 + ROOM }),
    }),
    list('attachment_list', {
      x: 40,
      y: 400,
      w: 620,
      h: 104,
      layout: 'row',
      gap: 12,
      align: 'center',
      scroll: 'horizontal',
      select: 'none',
      pages: { attachment: ['some'] },
      item: cell(114, 104, {
        children: box({ w: 114, h: 104, radius: 12, line: `1px solid ${color.hairline}` }),
        received: { is_recive: ['1'] },
        controllers: { is_recive: ['0', '1'] },
      }),
    }),
    button('receive_btn', '确定', { x: 200, y: 522, w: 300 }),
  ],
})

export default uiPackage('actMessage', { Main, DetailMain })
