/*
 * Announces that a currency has a new name, in two forms: a full-screen animation and an offer
 * window with a text and one button. In the animation an egg wobbles and breaks, a coin rises out
 * of it, and a card shows the old and new names. The steps are timed by three shared constants, so
 * that each stage starts after the one before it.
 */
import type { StepDef } from '../../../src/platform/ui/package'
import {
  button,
  cardFace,
  color,
  component,
  confetti,
  currencies,
  heroUrl,
  icon,
  label,
  moonrise,
  motion,
  part,
  picture,
  screen,
  slim,
  slimOffer,
  text,
  turnUp,
  type,
  uiPackage,
  veil,
} from '../../kit'

const ivory = cardFace('ivory')
const word = { y: 54, w: 120, h: 58, size: 44, bold: true, align: 'center' } as const

/**
 * Old name, arrow and new name are centred as a group: the words begin at 106 and end at 274 + 120
 * = 394, which leaves 106 on the right as well.
 */
const card = component(500, 132, {
  children: [
    ivory.ground({ w: 500, h: 132 }),
    label('换了名字，价值不变', { ...ivory.second, x: 20, y: 17, w: 460, h: 30, bold: true, align: 'center' }),
    label('银蛋', { ...word, ...ivory.second, x: 106 }),
    icon('next', { x: 228, y: 60, size: 44, color: color.inkGold }),
    label('金币', { ...word, ...ivory.won, x: 274 }),
  ],
})

/**
 * Shell and cap share this rectangle and the same pivot, so they look like one egg as long as they
 * turn together.
 */
const EGG = { x: 137, y: 116, w: 226, h: 226 }
const COIN_Y = 156
/** Seconds until the egg wobbles, breaks, and the card turns up. */
const [WOBBLE, BREAK, CARD] = [0.5, 0.9, 1.3]

/**
 * Turns shell and cap by the same angles at the same times. The four steps start at 0.5, 0.58,
 * 0.66 and 0.74 and end at 0.82, before the break at 0.9. The last one returns to 0, so the egg
 * stands upright when the cap flies off.
 */
const wobble = ['shell', 'cap'].flatMap((target) =>
  [4, -4, 4, 0].map((rotation, i): StepDef => ({ target, at: WOBBLE + i * 0.08, for: 0.08, to: { rotation } })),
)

/**
 * The coin comes before shell and cap in the children, so it lies behind the egg. It stays
 * transparent until the break, then rises from y 196 to 156 with a slight overshoot. The confetti
 * starts out invisible and is made visible, played and faded in only when the card turns up at 1.3
 * seconds.
 */
const hatching = component(500, 460, {
  transitions: {
    t0: {
      steps: [
        ...['shell', 'cap'].map((target) => ({ target, from: { alpha: 0 }, to: { alpha: 1 }, for: motion.moon })),
        ...wobble,
        { target: 'cap', at: BREAK, for: 0.3, to: { x: EGG.x + 68, y: EGG.y - 76, rotation: 36, scale: 0.62 } },
        { target: 'coin', to: { alpha: 0 } },
        { target: 'coin', at: BREAK, to: { alpha: 1 } },
        { target: 'coin', at: BREAK, for: motion.moon, from: { y: COIN_Y + 40 }, to: { y: COIN_Y }, ease: 'backOut' },
        ...turnUp(['card'], CARD),
        { target: 'suits', at: CARD, to: { visible: true }, play: 'fly' },
        { target: 'suits', at: CARD, for: 0.7, to: { alpha: 1 } },
      ],
    },
  },
  children: [
    moonrise('moon', '货币升级', { x: 20 }),
    picture(currencies.bean, { name: 'coin', x: 195, y: COIN_Y, w: 110, h: 110 }),
    picture(heroUrl('egg-shell'), { name: 'shell', ...EGG, pivot: [0.5, 0.75] }),
    picture(heroUrl('egg-cap'), { name: 'cap', ...EGG, pivot: [0.5, 0.75] }),
    part('card', card, { y: 306, pivot: [0.5, 0.5] }),
    confetti('suits', { x: 250, y: 230, visible: false }),
  ],
})

/**
 * Wraps words in bold and colour markup, so the text that takes them needs `markup`. The words may
 * contain placeholders such as `{count=0}`, which `vars` then fills in.
 */
const gold = (words: string) => `[b][color=${color.won}]${words}[/color][/b]`

export default uiPackage('actCurrencyUpdate', {
  CurrencyUpdateAniComp: component(screen.w, screen.h, {
    children: [
      veil(),
      part('comp_ani', hatching, { x: 432, y: 66, relations: [{ sides: ['center-center', 'middle-middle'] }] }),
    ],
  }),
  CurrencyUpdateComp: slimOffer({
    title: '货币升级',
    hero: 'currency-update',
    close: false,
    children: [
      text('txt_tips', {
        text: `原来的${gold('{currency=}')}现在叫${gold('金币')}，价值不变。\n送您${gold('{count=0}金币')}，祝您把把好牌！`,
        vars: true,
        markup: true,
        wrap: true,
        x: 36,
        y: 352,
        w: 448,
        h: 124,
        size: type.value,
        leading: 16,
        align: 'center',
      }),
      button('btn_ok', '我已知晓', slim.button),
    ],
  }),
})
