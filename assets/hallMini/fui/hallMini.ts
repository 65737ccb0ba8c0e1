/*
 * Builds the UI package "hallMini" from the screens of the box, two titles, the paper window and
 * the loading screen. The titles are items of their own, so that the loader in the window's head
 * can take one by its address. It starts with the title of the user agreement. The loading screen
 * fixes its bar and tip to the bottom edge.
 */
import {
  box,
  closeButton,
  color,
  component,
  label,
  landscape,
  list,
  loader,
  part,
  picture,
  plate,
  progressBar,
  screen,
  spinner,
  text,
  type,
  uiPackage,
} from '../../kit'
import boxScreens from '../screens/box'

const [w, h] = [1080, 660]

/**
 * As large as the loader that shows it, 400 × 52, so a change of size has to be made in both
 * places.
 */
const title = (words: string) =>
  component(400, 52, {
    children: label(words, { w: 400, h: 52, size: type.window, bold: true, align: 'center', letterSpacing: 3 }),
  })

/**
 * The list of the paper window is inset from the paper: the paper starts at 32 and 96, the list at
 * 64 and 108, which leaves margins of 32 at the sides and 12 above and below.
 */
export default uiPackage('hallMini', {
  ...boxScreens,

  user_agreement_title: title('用户服务协议'),
  privacy_title: title('隐私政策'),

  /** The window that shows a document on paper. */
  ProtocolTipComp: component(w, h, {
    opaque: true,
    children: [
      part(
        'bg',
        component(w, h, {
          children: [
            plate({ w, h }),
            picture('kit/art/ridge-line.svg', {
              x: 60,
              y: 62,
              w: w - 120,
              h: 18,
              fit: 'none',
              color: 'rgba(243,221,176,.5)',
            }),
            box({ fill: color.ivory, radius: 12, x: 32, y: 96, w: w - 64, h: h - 128 }),
            closeButton('btn_close', { x: w - 38, y: -14 }),
          ],
        }),
      ),
      loader('title', { url: 'ui://hallMini/user_agreement_title', x: (w - 400) / 2, y: 15, w: 400, h: 52 }),
      list('content', { x: 64, y: 108, w: w - 128, h: h - 152, gap: 6, scroll: 'vertical', select: 'none' }),
    ],
  }),

  ResLoadingComp: component(screen.w, screen.h, {
    opaque: true,
    children: [
      landscape('plain'),
      part('spinner', spinner, {
        x: screen.w / 2 - 80,
        y: 170,
        relations: [{ sides: ['center-center', 'middle-middle'] }],
      }),
      part('progressbar', progressBar(760, 26, ''), {
        x: (screen.w - 760) / 2,
        y: 640,
        relations: [{ sides: ['center-center', 'bottom-bottom'] }],
      }),
      text('txt_tip', {
        text: '正在进入牌桌...',
        y: 674,
        w: screen.w,
        h: 30,
        align: 'center',
        relations: [{ sides: ['width', 'bottom-bottom'] }],
      }),
    ],
  }),
})
