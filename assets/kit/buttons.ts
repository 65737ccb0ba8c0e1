import type { BoxStyle } from '../../src/platform/engine/visual'
import type { ButtonDef, ComponentDef, PartDef } from '../../src/platform/ui/package'
import { type AnyIcon, anyIcon, type IconName, icon } from './art'
import {
  around,
  beside,
  box,
  type Children,
  component,
  type PartOptions,
  part,
  stretched,
  type TextOptions,
  text,
  widthOf,
} from './build'
import { facePages } from './faces'
import { type ButtonKind, faces, look, offFace } from './looks'
import { color, motion, radius, type } from './tokens'

export interface ButtonLook {
  kind?: ButtonKind
  /** 48 pixels high, for rows and cards. */
  small?: boolean
  w?: number
  h?: number
  /** Type size. */
  size?: number
  /**
   * An icon before the title. It stays beside the title when the words change. The page "none" of the controller
   * "c_icon" hides it.
   */
  icon?: AnyIcon
  /** A second, smaller line. */
  note?: string
  /** Whether the note is a former price, which is struck through. */
  struck?: boolean
  /** Other names for the children "title", "icon" and "note". */
  names?: Partial<Record<'title' | 'icon' | 'note', string>>
  /** More children, which lie on the button's face. */
  children?: Children
  button?: ButtonDef
}

const DEEP = 4
const NOTE_ON_GOLD = '#7A4A12'

/** Moves a child down with the button's face while the button is pressed. */
const sinks = (y: number) => ({ button: { down: { y: y + DEEP }, disabled: { alpha: 0.5 } } })

/**
 * The definition of a button, for lists and packages. A button of the kind "price" turns gold on the page "ivory" of
 * its controller "face".
 */
export function buttonFace(title: string, options: ButtonLook = {}): ComponentDef {
  const { kind = 'main', small = false, note, struck, children, button } = options
  const { h = small ? 48 : 64, size = small ? 22 : h >= 96 ? type.main : type.button } = options
  const names = { title: 'title', icon: 'icon', note: 'note', ...options.names }
  const iconSize = Math.round(size * 1.15)
  const iconRoom = options.icon ? iconSize + 10 : 0
  const spacing = size >= type.button ? 1.4 : 1
  const titleWidth = widthOf(title, size) + spacing * title.length
  const w = options.w ?? Math.max(small ? 86 : 132, titleWidth + iconRoom + 2 * (small ? 18 : 28))
  const padding = Math.min(12, Math.round(w / 16))
  const face = faces[kind]
  const corners = radius[small ? 'tab' : h >= 96 ? 'window' : 'button']
  const rounded = (style: BoxStyle): BoxStyle => ({ ...style, radius: corners })
  const top = note === undefined ? 0 : -Math.round(h * 0.12)
  const iconY = Math.round((h - iconSize) / 2) + top
  const noteY = Math.round(h * 0.6)
  const noteInk = kind === 'main' ? NOTE_ON_GOLD : color.second
  const turns = kind === 'price'
  const onGold = (ink: string) => turns && { face: { ivory: { color: ink } } }
  const ground = ({ up, down }: typeof face, page?: string) =>
    box({
      w,
      h,
      ...rounded(up),
      pages: page ? { face: [page] } : undefined,
      on: { button: { down: { y: DEEP, style: rounded(down) }, disabled: { style: rounded(offFace) } } },
      glide: motion.press,
      relations: stretched,
    })
  const hugging = { hug: 0, relations: [{ sides: ['width', 'height', 'center-center'] }] } satisfies TextOptions
  return component(w, h, {
    as: 'button',
    controllers: {
      button: ['up', 'down', 'disabled'],
      ...(turns && { face: facePages }),
      ...(options.icon && { c_icon: ['shown', 'none'] }),
    },
    ...(button && { button }),
    children: [
      turns ? [ground(face, 'felt'), ground(faces.main, 'ivory')] : kind !== 'bare' && ground(face),
      options.icon &&
        anyIcon(options.icon, {
          name: names.icon,
          x: padding,
          y: iconY,
          size: iconSize,
          color: face.text,
          pages: { c_icon: ['shown'] },
          on: { ...(!options.icon.includes('/') && onGold(color.goldInk)), button: { disabled: { alpha: 0.5 } } },
          ...beside(names.title),
        }),
      text(names.title, {
        text: title,
        // Letter spacing adds room after the last letter, too. Half of it is added before the first, so that the title
        // is centred.
        x: padding + iconRoom + spacing / 2,
        y: top,
        w: w - iconRoom - 2 * padding,
        h,
        size,
        bold: true,
        align: 'center',
        letterSpacing: spacing,
        color: face.text,
        on: {
          ...onGold(color.goldInk),
          ...(options.icon && { c_icon: { none: { x: w / 2 } } }),
          button: { down: { y: top + DEEP }, disabled: { color: color.off } },
        },
        glide: motion.press,
        ...(options.icon ? hugging : { relations: stretched }),
      }),
      note !== undefined &&
        text(names.note, {
          text: note,
          x: padding,
          y: noteY,
          w: w - 2 * padding,
          h: 26,
          bold: !struck,
          align: 'center',
          color: noteInk,
          hug: 0,
          on: { ...onGold(NOTE_ON_GOLD), ...sinks(noteY) },
          glide: motion.press,
          relations: [{ sides: ['width', 'center-center'] }],
        }),
      struck &&
        box({
          fill: noteInk,
          x: padding,
          y: noteY + 12,
          w: w - 2 * padding,
          h: 2,
          on: { ...onGold(NOTE_ON_GOLD) },
          ...around(names.note),
        }),
      children,
    ],
  })
}

/** `button('btn_ok', '确定', { x: 350, y: 290 })`. A screen has at most one button of the usual kind, "main". */
export function button(name: string, title: string, options: ButtonLook & Omit<PartOptions, 'icon'> = {}): PartDef {
  const { kind, small, w, h, size, icon, note, struck, names, children, button, ...place } = options
  return part(name, buttonFace(title, { kind, small, w, h, size, icon, note, struck, names, children, button }), place)
}

/** The button that opens the rules of an offer, 108 × 48 pixels. */
export const rulesButton = (name: string, place: Omit<PartOptions, 'icon'>): PartDef =>
  button(name, '规则', { kind: 'quiet', small: true, icon: 'rule', w: 108, ...place })

/** What assistive tools call a button that shows only this icon. */
const ICON_LABELS: Partial<Record<IconName, string>> = {
  back: '返回',
  chat: '聊天',
  close: '关闭',
  copy: '复制',
  erase: '删除',
  exit: '退出',
  gear: '设置',
  head: '客服',
  history: '记录',
  info: '说明',
  menu: '菜单',
  mic: '语音',
  minus: '减少',
  pause: '暂停',
  pen: '修改',
  play: '播放',
  plus: '增加',
  rule: '规则',
  share: '分享',
}

/** A square button with a line icon, usually dark brown ("lacquer"). */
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
  // The usual look of a disabled button would stand out too much on dark brown.
  const off = kind === 'lacquer' ? look.tile : offFace
  const label = ICON_LABELS[iconName]
  return part(
    name,
    component(size, size, {
      as: 'button',
      controllers: { button: ['up', 'down', 'disabled'] },
      button: { ...(label && { label }), ...button },
      children: [
        kind !== 'bare' &&
          box({
            w: size,
            h: size,
            ...rounded(face.up),
            on: { button: { down: { y: 2, style: rounded(face.down) }, disabled: { style: rounded(off) } } },
          }),
        icon(iconName, {
          name: 'icon',
          x: at,
          y: at,
          size: inner,
          color: face.text,
          on: { button: { down: { y: at + 2 }, disabled: { color: color.off, alpha: 0.6 } } },
        }),
      ],
    }),
    place,
  )
}

/** A button made of a picture and a word under it, for offers and for the hall's bottom bar. */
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
        text('title', { text: title, x: 2, y: iconSize + 2, w: w - 4, h: h - iconSize - 2, size, align: 'center' }),
        children,
      ],
    }),
    place,
  )
}
