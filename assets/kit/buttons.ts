import type { BoxStyle } from '../../src/platform/engine/visual'
import type { ButtonDef, ComponentDef, PartDef } from '../../src/platform/ui/package'
import { type AnyIcon, anyIcon, type IconName, icon } from './art'
import { box, type Children, component, type PartOptions, part, stretched, text, widthOf } from './build'
import { type ButtonKind, faces, offFace } from './looks'
import { color, motion, radius, type } from './tokens'

export interface ButtonLook {
  kind?: ButtonKind
  /** 48 high, for rows and cards. */
  small?: boolean
  w?: number
  h?: number
  /** Type size. */
  size?: number
  /** Stands before the title. */
  icon?: AnyIcon
  /** A second, smaller line. */
  note?: string
  /** What else lies on the face. */
  children?: Children
  button?: ButtonDef
}

const DEEP = 4

/** Pressed, everything on the face goes down with it. */
const sinks = (y: number) => ({ button: { down: { y: y + DEEP }, disabled: { alpha: 0.5 } } })

/** A button as a definition, for lists and packages. */
export function buttonFace(title: string, options: ButtonLook = {}): ComponentDef {
  const { kind = 'main', small = false, note, children, button } = options
  const { h = small ? 48 : 64, size = small ? 22 : h >= 96 ? type.main : type.button } = options
  const iconSize = Math.round(size * 1.15)
  const iconRoom = options.icon ? iconSize + 10 : 0
  const spacing = size >= type.button ? 1.4 : 1
  const titleWidth = widthOf(title, size) + spacing * title.length
  const w = options.w ?? Math.max(small ? 86 : 132, titleWidth + iconRoom + 2 * (small ? 18 : 28))
  const face = faces[kind]
  const corners = radius[small ? 'tab' : h >= 96 ? 'window' : 'button']
  const rounded = (style: BoxStyle): BoxStyle => ({ ...style, radius: corners })
  const top = note ? -Math.round(h * 0.12) : 0
  const iconX = Math.round((w - titleWidth - iconRoom) / 2)
  const iconY = Math.round((h - iconSize) / 2) + top
  const noteY = Math.round(h * 0.6)
  return component(w, h, {
    as: 'button',
    controllers: { button: ['up', 'down', 'disabled'] },
    button,
    children: [
      kind !== 'bare' &&
        box({
          w,
          h,
          ...rounded(face.up),
          on: { button: { down: { y: DEEP, style: rounded(face.down) }, disabled: { style: rounded(offFace) } } },
          glide: motion.press,
          relations: stretched,
        }),
      options.icon &&
        anyIcon(options.icon, {
          name: 'icon',
          x: iconX,
          y: iconY,
          size: iconSize,
          color: face.text,
          on: sinks(iconY),
          glide: motion.press,
        }),
      text('title', {
        text: title,
        // The room behind the last letter is none that is seen.
        x: iconRoom + spacing / 2,
        y: top,
        w: w - iconRoom,
        h,
        size,
        bold: true,
        align: 'center',
        letterSpacing: spacing,
        color: face.text,
        on: { button: { down: { y: top + DEEP }, disabled: { color: color.off } } },
        glide: motion.press,
        relations: stretched,
      }),
      note &&
        text('note', {
          text: note,
          y: noteY,
          w,
          h: 26,
          size: type.body,
          bold: true,
          align: 'center',
          color: kind === 'main' ? '#7A4A12' : color.second,
          on: sinks(noteY),
          glide: motion.press,
          relations: [{ sides: ['width'] }],
        }),
      children,
    ],
  })
}

/** `button('btn_ok', '确定', { x: 350, y: 290 })`. Kinds: main (one a screen), second, quiet, danger. */
export function button(name: string, title: string, options: ButtonLook & PartOptions = {}): PartDef {
  const { kind, small, w, h, size, icon, note, children, button, ...place } = options
  return part(name, buttonFace(title, { kind, small, w, h, size, icon, note, children, button }), place)
}

/** A square lacquer button with a line icon. */
export function iconButton(
  name: string,
  iconName: IconName,
  {
    size = 60,
    kind = 'lacquer',
    button,
    ...place
  }: PartOptions & Pick<ButtonLook, 'kind' | 'button'> & { size?: number },
): PartDef {
  const inner = Math.round(size * 0.6)
  const at = (size - inner) / 2
  const rounded = (style: BoxStyle): BoxStyle => ({ ...style, radius: Math.round(size * 0.26) })
  const face = faces[kind]
  return part(
    name,
    component(size, size, {
      as: 'button',
      controllers: { button: ['up', 'down', 'disabled'] },
      button,
      children: [
        kind !== 'bare' &&
          box({
            w: size,
            h: size,
            ...rounded(face.up),
            on: { button: { down: { y: 2, style: rounded(face.down) }, disabled: { style: rounded(offFace) } } },
          }),
        icon(iconName, {
          name: 'icon',
          x: at,
          y: at,
          size: inner,
          color: face.text,
          on: { button: { down: { y: at + 2 }, disabled: { color: color.off } } },
        }),
      ],
    }),
    place,
  )
}

/** A picture with a word under it: offers, and the places of the bottom bar. */
export function entry(
  name: string,
  title: string,
  options: PartOptions & {
    icon: AnyIcon
    w?: number
    h?: number
    iconSize?: number
    size?: number
    children?: Children
  },
): PartDef {
  const { icon: picture, w = 88, h = 84, iconSize = 48, size = type.label, children, ...place } = options
  return part(
    name,
    component(w, h, {
      as: 'button',
      controllers: { button: ['up', 'down'] },
      children: [
        anyIcon(picture, {
          name: 'icon',
          x: (w - iconSize) / 2,
          size: iconSize,
          pivot: [0.5, 0.5],
          on: { button: { down: { scale: 0.92 } } },
          glide: motion.press,
        }),
        text('title', { text: title, y: iconSize + 2, w, h: h - iconSize - 2, size, align: 'center' }),
        children,
      ],
    }),
    place,
  )
}
