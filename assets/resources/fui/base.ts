import { box, color, component, look, motion, soundItems, text, type, uiPackage } from '../../kit'
import sounds from '../sounds.json'

export default uiPackage('base', {
  ...soundItems(sounds),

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
