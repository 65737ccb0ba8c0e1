import type { ComponentDef, InputDef, PartDef } from '../../src/platform/ui/package'
import { type IconName, icon } from './art'
import { around, beside, box, type Children, component, type PartOptions, part, text } from './build'
import { knob, look } from './looks'
import { color, radius } from './tokens'

/** A field to write in. `name` is the name of the input itself; its frame moves and hides with it. */
export function field(
  name: string,
  {
    x,
    y,
    w,
    h = 64,
    icon: iconName,
    right = 0,
    size = 26,
    align,
    ...input
  }: Omit<InputDef, 'kind' | 'name' | 'style'> & {
    x: number
    y: number
    w: number
    icon?: IconName
    /** Pixels that are kept free at the end, for a button or a countdown. */
    right?: number
    size?: number
    align?: 'center'
  },
): Children {
  const left = iconName ? 62 : 20
  const frame = { x, y, w, h, ...around(name) }
  return [
    box({ ...look.field, ...frame }),
    box({ ...look.fieldFocused, name: `${name}_focus`, touchable: false, visible: false, ...frame }),
    iconName && icon(iconName, { x: x + 20, y: y + (h - 28) / 2, size: 28, ...beside(name) }),
    {
      kind: 'input',
      name,
      x: x + left,
      y,
      w: w - left - (right || 20),
      h,
      style: { size, color: color.text, ...(align && { align }) },
      focus: `${name}_focus`,
      ...input,
    },
  ]
}

/** A progress bar. It shows "{value}/{max}" unless other words are given. */
export function progress(
  name: string,
  { w, h = 26, words = '{value}/{max}', ...place }: PartOptions & { w: number; words?: string },
): PartDef {
  return part(name, progressBar(w, h, words), place)
}

/** A dark rim of shadows, which keeps light words readable on the gold of a bar. */
const RIM = [-1.5, 0, 1.5].flatMap((x) => [-1.5, 0, 1.5].map((y) => `${x}px ${y}px 1px #2A1604`)).join()

export const progressBar = (w: number, h = 26, words = '{value}/{max}'): ComponentDef =>
  component(w, h, {
    as: 'progress',
    children: [
      box({ ...look.groove, w, h, relations: [{ sides: ['width'] }] }),
      box({ ...look.bar, name: 'bar', touchable: false, x: 3, y: 3, w: w - 6, h: h - 6 }),
      words !== '' &&
        text('title', {
          text: words,
          vars: true,
          w,
          h,
          bold: true,
          align: 'center',
          shadow: RIM,
          relations: [{ sides: ['width'] }],
        }),
    ],
  })

export function slider(name: string, { w, h = 36, ...place }: PartOptions & { w: number }): PartDef {
  const top = (h - 12) / 2
  return part(
    name,
    component(w, h, {
      as: 'slider',
      children: [
        box({ ...look.groove, y: top, w, h: 12, relations: [{ sides: ['width'] }] }),
        box({ name: 'bar', touchable: false, fill: '#E9DDBE', radius: radius.pill, y: top, w, h: 12 }),
        box({ ...knob, name: 'grip', touchable: false, y: (h - 36) / 2, w: 36, h: 36 }),
      ],
    }),
    place,
  )
}
