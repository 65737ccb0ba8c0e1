/*
 * Builds the piggy bank window: a night scene with the pig on the left, and tabs, amounts and the
 * buy button on the right. The tabs turn the `c_tier` controller, and each tab has its own `badge`
 * controller for its state. The pig rises into place when the window opens. The amounts start at 0
 * and are filled by name.
 */
import {
  amount,
  box,
  bubble,
  button,
  cardFace,
  component,
  dialog,
  heading,
  heroUrl,
  label,
  look,
  moonDisc,
  motion,
  night,
  part,
  picture,
  ribbon,
  rulesButton,
  tabFace,
  text,
  type,
  uiPackage,
} from '../../kit'

const ivory = cardFace('ivory')
/**
 * The right half. It ends at 1142, which leaves 38 pixels to the edge of the dialog.
 */
const RIGHT = { x: 520, w: 622 }
const line = { x: RIGHT.x + 40, w: RIGHT.w - 80, align: 'center' } as const
/**
 * Used for both the pig's place and the end of its entrance, so the pig comes to rest where the
 * layout puts it. It starts 40 lower, at 190, and transparent.
 */
const PIG_Y = 150

/** The phases of the moon on the tabs: the larger the piggy bank, the fuller the moon. */
const PHASES = [1, 2, 4] as const

/**
 * The ribbon is hidden on page 0 of `badge`, reads 可取出 on page 1 and changes its text to 已存满 on
 * page 2. It reaches above and to the left of the tab.
 */
function tierTab(phase: (typeof PHASES)[number]) {
  const face = tabFace('', {
    w: 201,
    h: 66,
    size: 26,
    left: 56,
    children: [
      moonDisc(phase, { x: 24, y: 17, w: 32 }),
      ribbon('txt_badge', '可取出', {
        x: -10,
        y: -23,
        size: type.embedded,
        pages: { badge: ['1', '2'] },
        on: { badge: { 2: { text: '已存满' } } },
      }),
    ],
  })
  // The controllers that the tab face brings are kept and `badge` is added. Writing `badge` alone
  // would drop them, and the tab would lose the states they drive.
  return { ...face, controllers: { ...face.controllers, badge: ['0', '1', '2'] } }
}

/**
 * The pages of `c_tier` are positions 0 to 2, not the phases 1, 2 and 4. The tabs are 201 wide and
 * step by 205, so they start at 525, 730 and 935 and end at 1136, inside the trough. The two
 * `node_` boxes are untouchable and have no size or look, so they only mark places by name. The
 * speech bubble starts hidden.
 */
export default uiPackage('actPiggyBank', {
  Main: dialog(1180, 592, {
    controllers: { c_tier: PHASES.map((_, i) => String(i)) },
    transitions: {
      enter: {
        auto: true,
        steps: [
          {
            target: 'img_bigPig',
            from: { y: PIG_Y + 40, alpha: 0 },
            to: { y: PIG_Y, alpha: 1 },
            for: motion.moon,
            ease: 'quartOut',
          },
        ],
      },
    },
    children: [
      night({
        x: 22,
        y: 22,
        w: 470,
        h: 548,
        glow: 270,
        behind: box({ ...look.fullMoon, x: 65, y: 106, w: 340, h: 340 }),
      }),
      box({ name: 'node_startPos', touchable: false, x: 270, y: 150 }),
      box({ name: 'node_endPos', touchable: false, x: 272, y: 320 }),
      picture(heroUrl('piggy-bank-pig'), { name: 'img_bigPig', x: 84, y: PIG_Y, w: 354, h: 354, pivot: [0.5, 0.8] }),
      part(
        'comp_bubble',
        component(446, 70, { children: bubble('title', '', { x: 0, y: 0, w: 446, size: type.embedded }) }),
        {
          x: 34,
          y: 44,
          pivot: [0.5, 0.5],
          visible: false,
        },
      ),
      rulesButton('btn_rule', { x: 203, y: 502 }),
      heading('储蓄罐', RIGHT),
      box({ ...look.trough, ...RIGHT, y: 114, h: 76 }),
      PHASES.map((phase, i) =>
        part(`btn_tier${i}`, tierTab(phase), {
          x: RIGHT.x + 5 + i * 205,
          y: 119,
          pivot: [0.5, 0.5],
          turns: { controller: 'c_tier', page: String(i) },
        }),
      ),
      ivory.ground({ ...RIGHT, y: 214, h: 210 }),
      label('已存金币', { ...line, ...ivory.second, y: 239, h: 30, size: type.embedded, bold: true }),
      amount('curSaveWealth', { ...line, ...ivory.won, text: '0', y: 260, high: 74 }),
      text('needEgg', {
        ...line,
        ...ivory.second,
        text: '最多可存{most=0}',
        vars: true,
        y: 373,
        h: 30,
        size: type.embedded,
      }),
      button('btn_buy', '取出', { x: 651, y: 462, w: 360, h: 76, size: type.title }),
    ],
  }),
})
