import type { StepDef } from '../../../src/platform/ui/package'
import {
  box,
  button,
  color,
  component,
  dialog,
  label,
  look,
  motion,
  night,
  number,
  part,
  type,
  uiPackage,
} from '../../kit'

const CARD = { w: 135, h: 173 }
/** The fan turns round a point so far below the top of a card. */
const REACH = CARD.h * 2.4
const IVORY = '#FFF3D8'

const wildCard = (suit: string) =>
  component(CARD.w, CARD.h, {
    children: [
      box({
        ...CARD,
        radius: 13,
        fill: `linear-gradient(180deg,${color.gold} 7px,#D8402F 7px,#A3211A)`,
        shadow: '0 0 0 1.5px #B9A57C,-3px 0 8px rgba(0,0,0,.3)',
      }),
      number('', { text: '8', x: 6, y: 10, w: 46, h: 68, high: 58, align: 'center', color: IVORY }),
      number('', { text: suit, x: 4, y: 82, w: 46, h: 46, high: 37, align: 'center', color: IVORY }),
      number('', { text: suit, x: 50, y: 86, w: 80, h: 80, high: 68, align: 'center', color: IVORY }),
    ],
  })

const fan = [...'♠♣♦♥♠♣♦♥'].map((suit, i) => ({ suit, target: `card_${i}`, rotation: (i - 3.5) * 8.5 }))

const spread = fan.map(
  ({ target, rotation }): StepDef => ({
    ...{ target, from: { rotation: 0 }, to: { rotation } },
    ...{ for: motion.moon, ease: 'quartOut' },
  }),
)

const line = { x: 110, w: 600, align: 'center' } as const

export default uiPackage('actEightWildsGuide', {
  Main: dialog(820, 592, {
    transitions: { enter: { auto: true, steps: spread } },
    children: [
      night({
        ...{ x: 22, y: 22, w: 776, h: 548, hills: 340, glow: 250 },
        behind: box({ ...look.fullMoon, x: 238, y: 128, w: 300, h: 300 }),
      }),
      label('八红桃', { ...line, y: 38, h: 64, size: 48, bold: true, letterSpacing: 8 }),
      label('八张级牌，全是百搭', { ...line, y: 100, h: 34, size: type.value, color: color.won }),
      fan.map(({ suit, target, rotation }) =>
        part(target, wildCard(suit), { x: 410 - CARD.w / 2, y: 222, rotation, pivot: [0.5, REACH / CARD.h] }),
      ),
      button('btn_toGame', '去试试', { x: 240, y: 472, w: 340, h: 76, size: type.title }),
    ],
  }),
})
