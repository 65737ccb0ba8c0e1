import { box, color, component, look, motion, text, type, uiPackage } from '../../kit'

export default uiPackage('base', {
  /** Short, dry and a little wooden, like a card on the table. */
  fui_click: {
    type: 'sound',
    notes: [
      { at: 0, for: 0.05, pitch: 880, to: 520, wave: 'triangle', volume: 0.5 },
      { at: 0, for: 0.015, wave: 'noise', volume: 0.12 },
    ],
  },

  ToastComp: component(800, 60, {
    children: [
      box({
        ...look.toast,
        radius: 30,
        x: 400,
        y: 30,
        w: 60,
        h: 60,
        pivot: [0.5, 0.5, true],
        relations: [{ to: 'title', sides: ['width', 'height', 'center-center', 'middle-middle'] }],
      }),
      text('title', {
        x: 400,
        y: 30,
        pivot: [0.5, 0.5, true],
        size: type.value,
        bold: true,
        align: 'center',
        color: color.ink,
      }),
    ],
    transitions: {
      show: {
        steps: [{ from: { alpha: 0, scale: 0.92 }, to: { alpha: 1, scale: 1 }, for: motion.windowIn, ease: 'backOut' }],
      },
    },
  }),
})
