/*
 * Describes the panel shown while the game updates, from its heading down to a quiet button, with
 * a percentage on the bar.
 */
import { button, component, heading, part, picture, plate, progressBar, text, uiPackage } from '../../kit'

/**
 * Centred children derive x from this width: the 480-wide bar starts at (620 - 480) / 2 = 70.
 */
const w = 620

export default uiPackage('download', {
  DownloadComp: component(w, 372, {
    opaque: true,
    children: [
      plate({ w, h: 372 }),
      part('frame', component(w, 90, { children: heading('游戏更新', { w }) }), { touchable: false }),
      picture('kit/art/rabbit-cut.svg', { x: w / 2 - 36, y: 96, w: 72, h: 72, color: '#E9DDC0' }),
      text('title', { text: '正在更新游戏，请稍候...', x: 40, y: 172, w: w - 80, h: 36, size: 24, align: 'center' }),
      part('progressbar', progressBar(480, 26, '{percent}%'), { x: (w - 480) / 2, y: 222 }),
      button('btn_cancle', '取消', { x: (w - 200) / 2, y: 278, w: 200, h: 60, kind: 'quiet' }),
    ],
  }),
})
