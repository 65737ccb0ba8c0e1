/*
 * Builds the page that lists the rooms: a switcher of tabs for the play methods above a row of
 * room cards. Tabs and cards are templates whose look depends on their own controllers, so the
 * code that fills the lists only sets pages, texts and pictures. The page has a further controller
 * for the message that there are no rooms. The rule button is shared with the page for private
 * rooms.
 */
import type { PageValues, RelationDef } from '../../../src/platform/ui/package'
import { ROOM_TAB } from '../../hallBase/room-tabs'
import {
  around,
  beside,
  box,
  button,
  chosenFace,
  color,
  component,
  icon,
  label,
  list,
  loader,
  look,
  motion,
  number,
  part,
  picture,
  radius,
  screen,
  text,
  type,
} from '../../kit'

const centred: RelationDef[] = [{ sides: ['center-center', 'middle-middle'] }]

/**
 * Two screens use this one definition, so a change of place or size here shows in both. It keeps
 * its distance from the bottom edge of the window.
 */
export const ruleButton = button('btn_rule', '规则', {
  kind: 'quiet',
  icon: 'rule',
  size: type.value,
  x: 24,
  y: 664,
  w: 127,
  h: 60,
  relations: [{ sides: ['bottom-bottom'] }],
})

/**
 * Values for "pages" that show a child in one state of a tab. The names must match the pages of
 * the tab's is_selected controller.
 */
const [chosen, unchosen] = [{ is_selected: ['selected'] }, { is_selected: ['unselected'] }]

/**
 * The two loaders take turns, one for each state, and lie over the chosen face. The title is not
 * bound to a page; it just changes colour with the state.
 */
const tab = component(ROOM_TAB.w, ROOM_TAB.h, {
  as: 'button',
  controllers: { is_selected: ['unselected', 'selected'] },
  children: [
    box({ ...ROOM_TAB, ...chosenFace, radius: radius.tab, pages: chosen }),
    loader('up', { ...ROOM_TAB, pages: unchosen }),
    loader('down', { ...ROOM_TAB, pages: chosen }),
    // Shown if the play method has no pictures of its own.
    text('title', {
      ...ROOM_TAB,
      size: type.value,
      align: 'center',
      fit: 'shrink',
      color: color.unchosen,
      on: { is_selected: { selected: { color: color.ink } } },
    }),
  ],
})

/** A card has room around it for the frame and the shadow of the recommended one. */
const CARD = { w: 254, h: 470 }
/**
 * The axis of the card, x 127. Both frames are centred on it: 11 + 232 / 2 and 9 + 236 / 2 each
 * give 127.
 */
const MIDDLE = CARD.w / 2

/**
 * The index is the room's level, and the length also sets how many pages the card's "level"
 * controller has: six, from 0 to 5. Levels 0 and 1 share a picture, as do 4 and 5.
 */
const MOONS = ['phase-1', 'phase-1', 'phase-2', 'phase-3', 'phase-4', 'phase-4']
const isBest = { best: ['1'] }
/**
 * Changes a child's values on the recommended card, whereas isBest shows or hides a whole child.
 */
const whenBest = (values: PageValues) => ({ best: { 1: values } })
const inInk = whenBest({ color: color.ink })

/**
 * The recommended frame is 30 taller, but both frames end at y 432, so the card grows only
 * upwards. The overlay at the end darkens the card while it is pressed, and takes the same two
 * shapes. The explicit entry for level 5 comes after the generated ones and replaces theirs, which
 * shrinks that moon to 66 so that it fits inside the rings of 80 and 96. The icon and the number
 * of people form one centred block: from 37 to 217, with its middle at 127.
 */
const card = component(CARD.w, CARD.h, {
  as: 'button',
  controllers: { button: ['up', 'down'], level: MOONS.map((_, level) => String(level)), best: ['0', '1'] },
  children: [
    box({ ...look.felt, x: 11, y: 48, w: 232, h: 384, pages: { best: ['0'] } }),
    box({ ...look.recommended, name: 'load_kuangxuan', x: 9, y: 18, w: 236, h: 414, pages: isBest }),
    picture('kit/art/moon/rising.svg', { x: MIDDLE - 60, y: 56, w: 120, h: 120, pages: isBest }),
    picture(`kit/art/moon/${MOONS[0]}.svg`, {
      x: MIDDLE,
      y: 128,
      w: 100,
      h: 100,
      pivot: [0.5, 0.5, true],
      pages: { best: ['0'] },
      on: {
        level: {
          ...Object.fromEntries(MOONS.map((moon, level) => [level, { url: `kit/art/moon/${moon}.svg` }])),
          5: { url: 'kit/art/moon/phase-4.svg', scale: 0.66 },
        },
      },
    }),
    // The moon of the highest level has a halo.
    [96, 80].map((size) =>
      box({
        x: MIDDLE,
        y: 128,
        w: size,
        h: size,
        pivot: [0.5, 0.5, true],
        radius: radius.pill,
        line: `2px solid rgba(244,228,189,${size > 90 ? 0.6 : 0.35})`,
        pages: { level: ['5'], best: ['0'] },
      }),
    ),
    text('title', {
      x: 23,
      y: 194,
      w: 208,
      h: 48,
      size: type.title,
      bold: true,
      letterSpacing: 2,
      align: 'center',
      fit: 'shrink',
      on: inInk,
    }),
    number('txt_basescore', {
      x: 72,
      y: 248,
      w: 160,
      h: 60,
      hug: 0,
      align: 'center',
      high: 40,
      unit: type.value,
      fit: 'shrink',
      on: inInk,
    }),
    label('底分', {
      x: 22,
      y: 264,
      h: 30,
      on: inInk,
      ...beside('txt_basescore'),
    }),
    text('txt_condition', {
      x: 23,
      y: 314,
      w: 208,
      h: 36,
      size: type.value,
      bold: true,
      align: 'center',
      fit: 'shrink',
      on: inInk,
    }),
    text('txt_number', {
      x: 67,
      y: 358,
      w: 150,
      h: 32,
      hug: 0,
      align: 'center',
      color: color.second,
      on: whenBest({ color: color.inkSecond }),
    }),
    icon('people', {
      x: 37,
      y: 362,
      size: 24,
      color: color.second,
      on: whenBest({ color: color.inkSecond }),
      ...beside('txt_number'),
    }),
    box({
      x: 11,
      y: 48,
      w: 232,
      h: 384,
      radius: radius.window,
      fill: 'rgba(4,15,17,.22)',
      alpha: 0,
      on: { button: { down: { alpha: 1 } }, ...whenBest({ x: 9, y: 18, w: 236, h: 414 }) },
      glide: motion.press,
    }),
  ],
})

/**
 * Centres a list that is one tab wide. The trough starts 5 further out on both axes and is 10
 * larger, which leaves an even border around the tabs.
 */
const TABS = { x: (screen.w - ROOM_TAB.w) / 2, y: 107 }

/**
 * The list of rooms starts hidden and is not bound to the "rooms" controller, so whoever fills it
 * must also make it visible; the page "none" only brings up the message. The list is virtual,
 * which means a card can be reused for another room, so its level, recommended state and texts
 * have to be set anew each time it is filled.
 */
export const rooms = {
  HallGameRoomComp: component(screen.w, screen.h, {
    controllers: { rooms: ['some', 'none'] },
    children: [
      part('btn_return', 'ui://hallBase/btn_return', { x: 20, y: 22 }),
      box({
        ...look.trough,
        x: TABS.x - 5,
        y: TABS.y - 5,
        w: ROOM_TAB.w + 10,
        h: ROOM_TAB.h + 10,
        ...around('list_switcher'),
      }),
      list('list_switcher', {
        ...TABS,
        ...ROOM_TAB,
        layout: 'row',
        select: 'none',
        choice: true,
        item: tab,
        relations: centred,
      }),
      list('list_room_type', {
        y: 172,
        w: screen.w,
        h: CARD.h - 4,
        visible: false,
        layout: 'row',
        align: 'center',
        virtual: true,
        select: 'none',
        item: card,
        relations: [{ sides: ['width', 'middle-middle'] }],
      }),
      label('暂无可进入的房间', {
        y: 280,
        w: screen.w,
        h: 40,
        size: type.value,
        align: 'center',
        color: color.second,
        pages: { rooms: ['none'] },
        relations: centred,
      }),
      ruleButton,
    ],
  }),
}
