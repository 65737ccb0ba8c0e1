import { box, type Children, picture, stretched, text } from './build'
import { iconButton } from './buttons'
import { look } from './looks'
import { currencyPill } from './marks'
import { screen, space, type } from './tokens'

/** The landscape behind a full screen. Wider windows show more of it. */
export const landscape = (name: 'hall' | 'login' | 'plain') =>
  picture(`kit/art/scene/${name}.svg`, { w: screen.w, h: screen.h, fit: 'cover', relations: stretched })

/** The landscape in a haze, behind screens that are full of cards or rows. */
export const haze = (): Children => [
  landscape('plain'),
  box({
    fill: 'linear-gradient(180deg,rgba(10,34,39,.6),rgba(15,56,58,.62) 55%,rgba(11,42,45,.6))',
    w: screen.w,
    h: screen.h,
    relations: stretched,
  }),
]

interface HeadOptions {
  back?: string
  /** The name of the title. */
  name?: string
  /** For each currency the names of its value and of its plus button. The currencies keep to the right edge. */
  bean?: { value: string; plus?: string; text?: string }
  z?: { value: string; plus?: string; text?: string }
}

/** The head of a full screen, with back button, title and currencies. The contents of the screen begin at y 116. */
export function screenHead(title: string, { back = 'btn_back', name = 'title', ...pills }: HeadOptions = {}): Children {
  const shown = (['z', 'bean'] as const).flatMap((currency) =>
    pills[currency] ? { currency, ...pills[currency] } : [],
  )
  return [
    iconButton(back, 'back', { x: space.edge, y: 22 }),
    text(name, { text: title, x: 100, y: 22, w: 420, h: 60, size: type.title, bold: true, letterSpacing: 3 }),
    shown.map(({ currency, ...names }, i) =>
      currencyPill(currency, { ...names, x: screen.w - 220 - i * 227, y: 30, relations: [{ sides: ['right-right'] }] }),
    ),
  ]
}

/** The dark brown floor in front of the landscape, `high` pixels high. */
export const floor = (high = 186) =>
  box({
    ...look.floor,
    y: screen.h - high,
    w: screen.w,
    h: high,
    relations: [{ sides: ['width', 'bottom-bottom'] }],
  })

/**
 * The table: a wide curve of felt, with an edge around it and an ornament in the middle. `dress` replaces the colours
 * and the ornament.
 */
export const tableTop = (dress?: { felt: string; rail: string; ornament: string }): Children => [
  box({ fill: 'linear-gradient(180deg,#091E22,#08191D)', w: screen.w, h: screen.h, relations: stretched }),
  box({
    ...look.table,
    ...(dress && { fill: dress.felt, shadow: look.table.shadow.replace(/#\w{6}/, dress.rail) }),
    x: -52,
    w: screen.w + 104,
    h: screen.h,
    relations: stretched,
  }),
  picture(dress?.ornament ?? 'kit/art/scene/table-moon.svg', {
    x: screen.w / 2 - 233,
    w: 466,
    h: 466,
    relations: [{ sides: ['center-center'] }],
  }),
]

/** The table with the bar at its lower edge, where the player sits. */
export const cardTable = (): Children => [
  tableTop(),
  box({
    ...look.tableBar,
    y: screen.h - 60,
    w: screen.w,
    h: 60,
    relations: [{ sides: ['width', 'bottom-bottom'] }],
  }),
]
