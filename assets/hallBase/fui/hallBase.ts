import type { ComponentDef } from '../../../src/platform/ui/package'
import {
  breath,
  type Children,
  component,
  drawing,
  iconButton,
  loader,
  part,
  picture,
  text,
  type,
  uiPackage,
} from '../../kit'
import { entryLayout, entryLayouts } from '../entries'
import { roomTabs } from '../room-tabs'

/** The picture of a game's card, which now and then grows a little. */
const emblem = (animation: string, children: Children): ComponentDef => {
  const art = component(256, 256, { children })
  return component(256, 256, {
    children: part('art', art, { pivot: [0.5, 0.9], touchable: false }),
    transitions: {
      [animation]: {
        steps: [breath('art', 1.03)],
      },
    },
  })
}

const suit = (name: string) => picture(`kit/art/cards/${name}-landscape.svg`, { w: 256, h: 256 })

/** The hearts lie as on a real card: the lowest three are upside down. */
const eightHearts = [0, 1, 2, 3, 4].flatMap((row) =>
  (row % 2 ? [95] : [25, 165]).map((x) =>
    picture('kit/art/cards/hearts-large.svg', {
      x,
      y: row * 47,
      w: 66,
      h: 66,
      pivot: [0.5, 0.5],
      rotation: row > 2 ? 180 : 0,
    }),
  ),
)

const otherGame = drawing('kit/art/cards/joker-red.svg', 204, 204)

export default uiPackage('hallBase', {
  ...entryLayouts(entryLayout),
  tb_jingdian: emblem('ani_tb_jingdian', suit('spades')),
  tb_bxp: emblem('ani_tb_bxp', suit('clubs')),
  tb_8laizi: emblem('ani_tb_8laizi', eightHearts),
  入口图标_232_大: otherGame,
  入口图标_232_小: otherGame,

  /** The way back from the rooms, with the game's title beside it. */
  btn_return: component(200, 60, {
    as: 'button',
    button: { label: '返回' },
    children: [
      iconButton('arrow', 'back', { button: { sound: '', label: '返回' } }),
      loader('icon', { x: 76, y: 6, w: 105, h: 48, url: 'ui://hallBase/218_title' }),
      text('txt_game', { x: 80, w: 240, h: 60, size: type.title, bold: true }),
    ],
  }),
  ...roomTabs,
  '218_title': drawing('kit/art/wordmark-light.svg', 105, 48),

  /** The rabbit that sits before the hall's moon. */
  RoleComp: component(120, 120, { children: picture('kit/art/rabbit.svg', { w: 120, h: 120 }) }),
})
