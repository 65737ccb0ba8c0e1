import { box, color, component, icon, look, part, picture, roomy, screen, spinner, stretched } from '../../kit'

/** The height of the bar above the web page. It holds the close button, which the page must never cover. */
const BAR = 87.4

const close = part(
  'Close',
  component(34, 34, { as: 'button', button: { label: '关闭' }, children: [icon('close-bold', { size: 34 })] }),
  {
    x: screen.w - 55.6 - 34,
    y: 26.7,
    relations: [{ sides: ['right-right'] }],
  },
)

/** A web page on the whole screen. */
export default component(screen.w, screen.h, {
  children: [
    part(
      'Canvas',
      component(screen.w, screen.h, {
        opaque: true,
        children: [
          box({ name: 'Sprite', fill: color.night, w: screen.w, h: screen.h, relations: stretched }),
          box({ ...look.floor, w: screen.w, h: BAR, relations: [{ sides: ['width'] }] }),
          picture('kit/art/wordmark-light.svg', { x: 32, y: 22, w: 96, h: 44 }),
          part('waiting', spinner, {
            x: (screen.w - 160) / 2,
            y: (screen.h + BAR - 160) / 2,
            relations: [{ sides: ['center-center', 'middle-middle'] }],
          }),
          box({ name: 'WebView', y: BAR, w: screen.w, h: screen.h - BAR, relations: stretched }),
          roomy(close, 24),
        ],
      }),
      { relations: stretched },
    ),
  ],
})
