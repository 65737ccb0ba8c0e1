/*
 * Shows a guide to the wild cards with a fan that spreads by itself when the dialog opens. The
 * steps of the transition are derived from the fan's own parts, so a change in `wildFan` carries
 * over to the animation.
 */
import type { StepDef } from '../../../src/platform/ui/package'
import { box, button, color, dialog, label, look, motion, night, type, uiPackage } from '../../kit'
import { wildFan } from '../wild-fan'

const fan = wildFan({ x: 410, y: 222 })

/**
 * Each card turns from 0 to the angle at which it was laid out. No step has a start time, so they
 * all run together. The fan must stay a direct child of the dialog, because the steps find its
 * cards by name.
 */
const spread = fan.map(
  ({ name: target, rotation }): StepDef => ({
    target,
    from: { rotation: 0 },
    to: { rotation },
    for: motion.moon,
    ease: 'quartOut',
  }),
)

const line = { x: 110, w: 600, align: 'center' } as const

export default uiPackage('actEightWildsGuide', {
  Main: dialog(820, 592, {
    transitions: { enter: { auto: true, steps: spread } },
    children: [
      night({
        x: 22,
        y: 22,
        w: 776,
        h: 548,
        hills: 340,
        glow: 250,
        behind: box({ ...look.fullMoon, x: 238, y: 128, w: 300, h: 300 }),
      }),
      label('八红桃', { ...line, y: 38, h: 64, size: 48, bold: true, letterSpacing: 8 }),
      label('八张级牌，全是百搭', { ...line, y: 100, h: 34, size: type.value, color: color.won }),
      fan,
      button('btn_toGame', '去试试', { x: 240, y: 472, w: 340, h: 76, size: type.title }),
    ],
  }),
})
