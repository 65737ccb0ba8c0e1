import type { ComponentDef, RelationSide } from '../../../src/platform/ui/package'
import { box, color, component, dot, faces, icon, iconButton, part, radius, screen, stretched, text } from '../../kit'
import { seatMarks, seats } from './table-seats'

/**
 * The relation names no `to`, unlike those that tie a child to a sibling by name.
 */
export const pinned = (...sides: RelationSide[]) => [{ sides }]

const full = { w: screen.w, h: screen.h, relations: stretched }
const modes = { mode: ['normal', 'match', 'box'] }

/** The place for a panel that code mounts. Panels are as large as the screen and place their parts themselves. */
const slot = (name: string) => part(`${name}_slot`, component(screen.w, screen.h), full)

const roundInfo: ComponentDef = component(108, 48, {
  as: 'button',
  controllers: { button: ['up', 'down'] },
  children: [
    box({
      ...faces.lacquer.up,
      w: 108,
      h: 48,
      radius: radius.tab,
      on: { button: { down: { style: { ...faces.lacquer.down, radius: radius.tab } } } },
    }),
    text('title', { x: 10, w: 66, h: 48, bold: true, align: 'center', fit: 'shrink' }),
    icon('next', { x: 76, y: 12, size: 24, color: color.second }),
  ],
})

/** The button that shows the players' IP addresses. A red dot means that some players share an address. */
function ipCheckButton() {
  const button = iconButton('ip_check_btn', 'shield', {
    x: 952,
    y: 18,
    size: 48,
    button: { label: 'IP检测' },
    relations: pinned('right-right'),
  })
  // `src` can also be an address, as in many calls of `part`, so the cast is needed to reach the
  // fields of the component.
  const face = button.src as ComponentDef
  // Button and face are copied, not changed. Spreading the face's own controllers keeps them
  // working beside `is_same`, and the dot comes after the face's children so that it is drawn over
  // them.
  return {
    ...button,
    src: component(face.w, face.h, {
      ...face,
      controllers: { ...face.controllers, is_same: ['0', '1'] },
      children: [face.children, dot('dot', { x: 37, y: -5, pages: { is_same: ['1'] } })],
    }),
  }
}

/**
 * Seat numbers are views: 0 is the player himself at the bottom, then 1 right, 2 top and 3 left.
 * The slots come last so that mounted panels lie over the seats.
 */
export const table = {
  Main: component(screen.w, screen.h, {
    opaque: true,
    controllers: modes,
    children: [part('table_info_comp', 'ui://gMain/TableInfoComp', full), ipCheckButton()],
  }),

  GameMainComp: component(screen.w, screen.h, {
    controllers: modes,
    children: [
      part('bottom_btn_comp', 'ui://gMain/BottomBtnComp', full),
      part('comp_player0', 'ui://gMain/MyPlayerComp', { x: 15, y: 717, relations: pinned('bottom-bottom') }),
      part('comp_player1', 'ui://gMain/PlayerComp', { x: 1259, y: 134, relations: pinned('right-right') }),
      part('comp_player2', 'ui://gMain/TopPlayerComp', { x: 569, y: 12, relations: pinned('center-center') }),
      part('comp_player3', 'ui://gMain/LeftPlayerComp', { x: 23, y: 134 }),
      part('activity_list', component(0, 0), { x: 20, y: 296, pages: { mode: ['normal', 'match'] } }),
      part('round_info_comp', roundInfo, {
        x: 1012,
        y: 18,
        pages: { mode: ['box'] },
        relations: pinned('right-right'),
      }),
      ['score_info', 'sys_info', 'cards_help', 'ready', 'match_table', 'box_table', 'tax_tip'].map(slot),
    ],
  }),

  ...seats,
  ...seatMarks,
}
