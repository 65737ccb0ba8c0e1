/*
 * Adapts the main screen of the shared hall to the package "miniHall". The bars at the top and
 * left reuse the children of the shared ones and add their own, and the game cards come in a
 * layout for each case that the entries need. The hall then receives the team screen and the
 * newcomers' guide as further parts, both by address.
 */
import type { RelationDef } from '../../../src/platform/ui/package'
import { hall, page, TEAM } from '../../hallApp/screens/main'
import { HallLeftComp, HallTopComp } from '../../hallApp/screens/main-bars'
import { entryLayouts, gameCard, sideEntries } from '../../hallBase/entries'
import { box, color, component, iconButton, list, part, placed, pointer, screen, stretched } from '../../kit'

/**
 * Two cards of the lower kind and a gap of 24 are as high as a tall one: 198 + 24 + 198 = 420.
 */
const TALL = { w: 252, h: 420, art: 220 }
const HALF = { w: 252, h: 198, art: 116 }

/**
 * The first card is 48 higher than the others and starts 48 above them, so all end on one line.
 * Without eight hearts, the third card is tall and fills the column; otherwise it leaves room for
 * the fourth at y 222.
 */
const layouts = entryLayouts(({ hasEightHearts, hasOtherGames }) =>
  component(screen.w, screen.h, {
    children: [
      placed({ x: 242, y: 184, relations: [{ sides: ['center-center', 'middle-middle'] }] }, [
        part('btn_game_1', gameCard({ title: '经典翻簇', w: 300, h: 468, art: 256, corner: ['A', 'spades'] }), {
          y: -48,
        }),
        part('btn_game_21', gameCard({ title: '组队2V2', ...TALL, corner: ['Q', 'diamonds'] }), {
          x: 324,
          icon: 'hallMini/art/diamonds-pair.svg',
        }),
        part('btn_game_2', gameCard({ title: '不洗牌', ...(hasEightHearts ? HALF : TALL), corner: ['K', 'clubs'] }), {
          x: 600,
        }),
        hasEightHearts &&
          part('btn_game_3', gameCard({ title: '八红桃', ...HALF, corner: ['8', 'hearts'] }), { x: 600, y: 222 }),
      ]),
      sideEntries(hasOtherGames),
    ],
  }),
)

/**
 * Replaces the relations of the list of entries, so that it follows the left edge of the menu's
 * place.
 */
const clearOfTheMenu: RelationDef[] = [{ to: 'comp_menusafe', sides: ['left-left'] }]

/**
 * The menu's place is anchored by its right end at the screen's edge. When it widens, its left
 * edge moves inwards and takes the list along. The list is found by the name "list"; under another
 * name it would keep its old relations.
 */
const top = component(screen.w, screen.h, {
  controllers: { ...HallTopComp.controllers, cSyncHead: ['0', '1'] },
  children: [
    part('comp_menusafe', 'ui://miniHall/MenuSafeComp', { x: screen.w, relations: [{ sides: ['right-right'] }] }),
    // Only the list of entries makes room for the host's menu. The marquee stays on the floor: at the top it would run
    // behind the tabs of the rooms.
    HallTopComp.children.map((child) => (child.name === 'list' ? { ...child, relations: clearOfTheMenu } : child)),
    iconButton('wx_sync_btn', 'sync', {
      x: 72,
      y: 64,
      size: 28,
      kind: 'second',
      button: { label: '同步头像' },
      group: 'player',
      pages: { cSyncHead: ['1'] },
    }),
  ],
})

/**
 * Both forms lie centred in the same 16 pixels, so a change of page doesn't shift the neighbours.
 */
const bannerDot = component(16, 8, {
  controllers: { cState: ['0', '1'] },
  children: [
    box({ w: 16, h: 8, radius: 4, fill: color.text, pages: { cState: ['0'] } }),
    box({ x: 4, w: 8, h: 8, radius: 4, fill: color.text, alpha: 0.35, pages: { cState: ['1'] } }),
  ],
})

/**
 * Nine dots with their gaps fill the row exactly: 9 × 16 + 8 × 4 = 176.
 */
const left = component(HallLeftComp.w, HallLeftComp.h, {
  children: [
    HallLeftComp.children,
    list('listBannerIdx', {
      x: 10,
      w: 176,
      h: 8,
      layout: 'row',
      align: 'center',
      gap: 4,
      select: 'none',
      item: bannerDot,
      touchable: false,
    }),
  ],
})

/**
 * For the border and the pointer, which lie over the highlighted place. A box with a name isn't
 * made untouchable by itself, so this has to be said here. The masks don't use it and are there on
 * both pages.
 */
const shown = { pages: { c_state: ['shown'] }, touchable: false }

/** The newcomers' guide darkens all but one place. Its class lays the four masks around this place. */
const GudieMain = component(screen.w, screen.h, {
  controllers: { c_state: ['opening', 'shown'] },
  children: [
    ['top', 'bottom', 'left', 'right'].map((side) => box({ name: `mask_${side}`, fill: 'rgba(0,0,0,.7)' })),
    box({ name: 'mask_border', line: '6px solid #FFD640', ...shown }),
    pointer('n21', { up: true, ...shown }),
  ],
})

/**
 * The guide comes last and starts hidden; its relations let it follow the size of the hall.
 */
export const miniMain = {
  ...layouts,
  GudieMain,
  HallTopComp: top,
  HallLeftComp: left,
  HallGameEntryComp: component(screen.w, screen.h),
  Main: hall(
    'miniHall',
    part('comp_team', 'ui://miniHall/TeamComp', page(TEAM)),
    part('comp_guide', 'ui://miniHall/GudieMain', { visible: false, relations: stretched }),
  ),
}
