import type { PartDef } from '../../src/platform/ui/package'
import { type AnyIcon, anyIcon, icon } from './art'
import { box, type Children, component, type PartOptions, part, placed, type Spot, text } from './build'
import { faces, look } from './looks'
import { color, radius, type } from './tokens'

interface TileLook {
  w: number
  h?: number
  icon?: AnyIcon
}

/**
 * The icon and the title of a tile. A line icon is small, a picture as high as the tile allows. `free` pixels at the
 * right stay empty.
 */
function caption(name: string, title: string, { w, h = 76, icon: picture }: TileLook, free: number): Children {
  const drawn = picture?.includes('/')
  const size = drawn ? h - 16 : 36
  const x = drawn ? 12 : 20
  const left = picture ? x + size + 16 : 24
  return [
    picture && anyIcon(picture, { ...(name && { name: 'icon' }), x, y: (h - size) / 2, size }),
    text(name, { text: title, x: left, w: w - left - free, h, size: type.value, bold: true }),
  ]
}

/**
 * The background and the title of a setting, 76 pixels high. The setting's switch belongs 112 pixels before the right
 * end, at y 14.
 */
export const tile = (title: string, { w, h = 76, icon, ...spot }: TileLook & Spot): Children =>
  placed(spot, [box({ ...look.tile, w, h }), caption('', title, { w, h, icon }, 124)])

/**
 * A button that opens another page, with an arrow at its end. It looks like a tile and belongs in a dark window. With
 * `lacquer` it has a dark background of its own, and can also lie on a landscape or on ivory.
 */
export function wayButton(
  name: string,
  title: string,
  {
    w,
    h = 76,
    icon: picture,
    lacquer,
    children,
    ...place
  }: TileLook & PartOptions & { lacquer?: boolean; children?: Children },
): PartDef {
  const { up, down } = lacquer ? faces.lacquer : { up: look.tile, down: look.rowLit }
  return part(
    name,
    component(w, h, {
      as: 'button',
      controllers: { button: ['up', 'down'] },
      children: [
        box({
          ...up,
          radius: radius.button,
          w,
          h,
          on: { button: { down: { style: { ...down, radius: radius.button } } } },
        }),
        caption('title', title, { w, h, icon: picture }, 44),
        icon('next', { x: w - 42, y: h / 2 - 14, size: 28, color: lacquer ? color.text : color.second }),
        children,
      ],
    }),
    place,
  )
}
