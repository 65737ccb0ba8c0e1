import {
  box,
  button,
  color,
  component,
  label,
  look,
  motion,
  type Place,
  panelWidth,
  part,
  screen,
  spinner,
  text,
  type,
  veil,
} from '../../kit'
import { scenePanel } from './frames'

const [x, y, w] = [(screen.w - 330) / 2, 239, 330]

/** The overlay for requests. It becomes visible only after a moment, because most answers come before. */
export const loading = component(screen.w, screen.h, {
  controllers: { showCancel: ['shown', 'hidden'] },
  children: [
    veil(),
    box({ ...look.window, x, y, w, h: 372, on: { showCancel: { hidden: { h: 290 } } } }),
    part('n0', spinner, { x: x + 85, y: y + 35 }),
    label('请稍候…', { x, y: y + 216, w, h: 46, size: 26, bold: true, align: 'center' }),
    button('btnCancel', '取消', {
      x: x + 75,
      y: y + 281,
      w: 180,
      h: 60,
      kind: 'quiet',
      size: 24,
      pages: { showCancel: ['shown'] },
    }),
  ],
  transitions: {
    appear: { auto: true, steps: [{ at: 0.3, from: { alpha: 0 }, to: { alpha: 1 }, for: motion.windowIn }] },
  },
})

/** Places the toast so high that even two lines end above the title of a login window. */
const fromTop = { x: screen.w / 2, pivot: [0.5, 0, true] } satisfies Place

export const toast = component(screen.w, screen.h, {
  children: [
    box({ ...look.notice, name: 'bg', radius: 36, y: 20, w: 200, h: 60, ...fromTop }),
    text('txt', { y: 40, size: type.value, bold: true, align: 'center', color: color.ink, ...fromTop }),
  ],
  transitions: {
    appear: {
      auto: true,
      steps: ['bg', 'txt'].map((target) => ({
        target,
        from: { alpha: 0, dy: -14 },
        to: { alpha: 1, dy: 0 },
        for: motion.windowIn,
      })),
    },
  },
})

/** Shown in the place of an advertiser's video. */
export const localAd = scenePanel({
  title: '广告',
  h: 208,
  service: false,
  children: text('count_down_txt', { y: 92, w: panelWidth, h: 76, size: type.value, align: 'center' }),
})
