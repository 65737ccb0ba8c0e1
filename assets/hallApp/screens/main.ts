/*
 * Assembles the hall, a screen whose "state" controller decides which parts show. Backgrounds come
 * first, then the parts of the pages, and last whatever the caller passes in, so that it lies on
 * top. Parts that differ between skins are addressed through the skin's package, while the rest
 * come from hallApp. A package used as a skin must therefore offer the entries, the left column
 * and the top bar under the same names.
 */
import type { RelationDef } from '../../../src/platform/ui/package'
import { gameCard, SMALL_CARD } from '../../hallBase/entries'
import {
  box,
  buttonFace,
  type Children,
  component,
  floor,
  iconButton,
  label,
  landscape,
  list,
  part,
  screen,
  stretched,
  type,
} from '../../kit'
import { bars } from './main-bars'

/**
 * The values are the page names of the "state" controller, which lists them in this same order.
 */
export const [HALL, ROOMS, MORE, TEAM, BOX] = ['0', '1', '2', '3', '4']
const onPages = (...state: string[]) => ({ pages: { state } })
/**
 * For parts as large as the screen, which grow with the window. Parts that keep a fixed size use
 * onPages with relations of their own.
 */
export const page = (...state: string[]) => ({ ...onPages(...state), relations: stretched })

/**
 * Relations that keep a child's distance from the middle of the window's height. A taller window shows more sky above
 * the children and more floor below.
 */
const acrossTheMiddle: RelationDef[] = [{ sides: ['width', 'middle-middle'] }]
const inTheMiddle: RelationDef[] = [{ sides: ['center-center', 'middle-middle'] }]
/**
 * The plain fill and the top of the gradient share this colour, so no seam shows where the drawing
 * ends in a tall window.
 */
const SKY = '#071B22'

/** The hall. Its entries, top bar and left column come from the package `skin`. */
export const hall = (skin: string, ...above: Children[]) =>
  component(screen.w, screen.h, {
    opaque: true,
    controllers: { state: [HALL, ROOMS, MORE, TEAM, BOX] },
    children: [
      box({ fill: SKY, ...screen, relations: stretched }),
      { ...landscape('hall'), ...onPages(HALL, BOX), relations: acrossTheMiddle },
      { ...landscape('plain'), ...onPages(ROOMS, MORE, TEAM), relations: acrossTheMiddle },
      // A dark edge at the top, where the moon's glow would otherwise end abruptly with the drawing.
      box({ fill: `linear-gradient(${SKY},transparent)`, y: -1, w: screen.w, h: 100, relations: acrossTheMiddle }),
      { ...floor(), relations: [{ sides: ['width', 'top-middle', 'bottom-bottom'] }] },
      part('comp_role_placeholder', component(120, 120), {
        x: 1181,
        y: 215,
        touchable: false,
        relations: inTheMiddle,
        ...onPages(HALL, BOX),
      }),
      part('comp_game_entry', `ui://${skin}/HallGameEntryComp`, page(HALL)),
      part('comp_left', `ui://${skin}/HallLeftComp`, {
        x: 20,
        y: 112,
        relations: [{ sides: ['top-middle'] }],
        ...onPages(HALL),
      }),
      part('comp_bottom', 'ui://hallApp/HallBottomComp', {
        x: 22,
        y: 676,
        relations: [{ sides: ['bottom-bottom'] }],
        ...onPages(HALL),
      }),
      part('comp_top_info', `ui://${skin}/HallTopComp`, page(HALL, ROOMS, MORE)),
      part('btn_fast_start', buttonFace('快速开始', { w: 330, h: 100, note: '随机房间' }), {
        x: 1010,
        y: 640,
        relations: [{ sides: ['right-right', 'bottom-bottom'] }],
        ...onPages(HALL, ROOMS),
      }),
      part('comp_game_room', 'ui://hallApp/HallGameRoomComp', page(ROOMS)),
      part('comp_more_game', 'ui://hallApp/HallMoreGameComp', page(MORE)),
      part('comp_gamebox', 'ui://hallApp/GameBoxEnterComp', page(BOX)),
      above,
    ],
  })

/**
 * The list is 478 high for cards of 430, which leaves 24 above and below when they are centred.
 * The item has an empty title because the same card serves all games in the list.
 */
const HallMoreGameComp = component(screen.w, screen.h, {
  children: [
    iconButton('btn_return', 'back', { x: 20, y: 22, button: { label: '返回' } }),
    label('更多游戏', { x: 100, y: 22, h: 60, size: type.title, bold: true }),
    list('listview', {
      x: 20,
      y: 150,
      w: screen.w - 40,
      h: 478,
      layout: 'row',
      gap: 24,
      align: 'center',
      valign: 'middle',
      scroll: 'horizontal',
      select: 'none',
      relations: acrossTheMiddle,
      item: gameCard({ title: '', ...SMALL_CARD }),
    }),
  ],
})

export const main = {
  ...bars,
  Main: hall('hallApp'),
  HallMoreGameComp,
  HallGameEntryComp: component(screen.w, screen.h),
}
