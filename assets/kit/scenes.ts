import { box, type Children, picture, stretched } from './build'
import { look } from './looks'
import { screen } from './tokens'

/** The landscape behind a full screen. Wider windows show more of it. */
export const landscape = (name: 'hall' | 'login' | 'plain') =>
  picture(`kit/art/scene/${name}.svg`, { w: screen.w, h: screen.h, fit: 'cover', relations: stretched })

/** The lacquer floor in front of the landscape. */
export const floor = (high = 186) =>
  box({
    ...look.floor,
    y: screen.h - high,
    w: screen.w,
    h: high,
    relations: [{ sides: ['width', 'bottom-bottom'] }],
  })

/**
 * The card table: a wide curve of felt in its lacquer rail, the moon over waves in its middle, and the
 * lacquer bar at the player's edge.
 */
export const cardTable = (): Children => [
  box({ fill: 'linear-gradient(180deg,#091E22,#08191D)', w: screen.w, h: screen.h, relations: stretched }),
  box({ ...look.table, x: -52, w: screen.w + 104, h: screen.h, relations: stretched }),
  picture('kit/art/scene/table-moon.svg', {
    x: screen.w / 2 - 233,
    w: 466,
    h: 466,
    relations: [{ sides: ['center-center'] }],
  }),
  box({
    ...look.tableBar,
    y: screen.h - 60,
    w: screen.w,
    h: 60,
    relations: [{ sides: ['width', 'bottom-bottom'] }],
  }),
]
