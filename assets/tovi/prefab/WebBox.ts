/*
 * Lays out a window of fixed size in the middle of the screen, with a web page between a heading
 * and two buttons. The frame, the paper and the spinner sit inside "bg" and count from its corner.
 * The web view and the buttons are its siblings in "Canvas", so they add `x` and `y` themselves.
 */
import {
  box,
  button,
  closeButton,
  color,
  component,
  heading,
  look,
  part,
  plate,
  radius,
  screen,
  spinner,
  stretched,
} from '../../kit'

const [w, h] = [960, 670]
/**
 * Whatever lies outside "bg" needs this offset. The buttons span 244 to 716 of the window's 960,
 * so the pair stands centred around 480.
 */
const [x, y] = [(screen.w - w) / 2, (screen.h - h) / 2]

/** The paper behind the web page. */
const paper = { x: 34, y: 96, w: w - 68, h: h - 208 }

/** An agreement in a window, to accept or refuse. */
export default component(screen.w, screen.h, {
  children: [
    part(
      'Canvas',
      component(screen.w, screen.h, {
        opaque: true,
        children: [
          box({ ...look.veil, name: 'Sprite-005', w: screen.w, h: screen.h, relations: stretched }),
          part(
            'bg',
            component(w, h, {
              children: [
                plate({ w, h }),
                heading('请仔细阅读', { w }),
                box({ fill: color.ivory, radius: radius.tab, ...paper }),
                part('waiting', spinner, { x: (w - 160) / 2, y: paper.y + (paper.h - 160) / 2 }),
              ],
            }),
            { x, y },
          ),
          box({
            name: 'WebView',
            fill: color.ivory,
            x: x + paper.x + 8,
            y: y + paper.y + 8,
            w: paper.w - 16,
            h: paper.h - 16,
          }),
          button('Refuse', '不同意', { x: x + 244, y: y + h - 94, w: 220, kind: 'quiet' }),
          button('Accept', '同意', { x: x + 496, y: y + h - 94, w: 220 }),
          closeButton('Close', { x: x + w - 38, y: y - 14 }),
        ],
      }),
      { relations: stretched },
    ),
  ],
})
