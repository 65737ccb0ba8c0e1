import type { ComponentDef, PartDef, StepDef } from '../../src/platform/ui/package'
import { type HeroName, heroUrl } from './art'
import { box, type Children, component, flat, label, type PartOptions, part, picture, placed, text } from './build'
import { look } from './looks'
import { color, motion, numerals, radius } from './tokens'
import { type DialogOptions, dialog, heading } from './windows'

/** Options of `night`, the dark landscape in the windows of offers and daily rewards. */
interface NightOptions {
  x?: number
  y?: number
  w: number
  h: number
  /** The height of the hills in pixels. */
  hills?: number
  /** Whether the hills are the low ones, which have no dark area below them. */
  low?: boolean
  /** Pixels from the top to the middle of the glow behind the "hero", the offer's large round picture. */
  glow?: number
  /** Whether the moon with the rabbit is shown, for windows without a large picture of their own. */
  moon?: boolean
  /** More children, which the hills partly cover. Their places are measured from the landscape's top left corner. */
  behind?: Children
}

export function night({
  x,
  y,
  w,
  h,
  low = false,
  hills = low ? 110 : 280,
  glow,
  moon,
  behind,
}: NightOptions): Children {
  const sky = 'linear-gradient(180deg,#0A262B,#17494A)'
  const light = `radial-gradient(circle ${low ? 170 : 230}px at 50% ${glow}px,rgba(250,232,190,.3) 20%,transparent)`
  const top = h - hills
  const share = hills / 280
  const square = (size: number, left: number, down: number) => ({
    x: w / 2 + left * share,
    y: top + down * share,
    w: size * share,
    h: size * share,
  })
  return placed({ x, y }, [
    box({ w, h, radius: radius.tab, fill: glow === undefined ? sky : `${light},${sky}` }),
    moon && [
      box({ ...look.fullMoon, shadow: '0 0 36px 4px rgba(250,232,190,.3)', ...square(120, -60, -56) }),
      picture('kit/art/rabbit-cut.svg', { ...square(72, -36, 24), color: color.deepFelt }),
    ],
    behind,
    picture(`kit/art/scene/ground${low ? '-low' : ''}.svg`, {
      y: top,
      w,
      h: hills,
      // In a wide landscape the hills are stretched, because otherwise their tops would be cut off.
      fit: w / hills > (low ? 640 / 120 : 640 / 280) ? 'fill' : 'cover',
      radius: `0 0 ${radius.tab}px ${radius.tab}px`,
    }),
    box({ w, h, radius: radius.tab, shadow: 'inset 0 0 0 1.5px rgba(168,212,204,.24)' }),
  ])
}

/** Animation steps that turn cards over, one after the other. The cards need their pivot in the middle. */
export const turnUp = (names: string[], at = 0, every = 0.1): StepDef[] =>
  names.flatMap((target, i) => [
    { target, to: { scaleX: 0 } },
    { target, at: at + i * every, from: { scaleX: 0 }, to: { scaleX: 1 }, for: motion.reward },
  ])

/**
 * The step of an endless animation for a button that waits to be pressed: it grows and shrinks. It needs its pivot in
 * the middle.
 */
export const breathe = (target: string, scale = 1.03): StepDef => ({
  target,
  from: { scale: 1 },
  to: { scale },
  for: 0.6,
  ease: 'sineInOut',
  repeat: -1,
  yoyo: true,
})

interface OfferOptions extends DialogOptions {
  hero: HeroName
  /** The names of the children that are turned over, one after the other, when the large picture has appeared. */
  cards?: string[]
}

/** A window in which first the large picture "hero" rises, and then the children named in `cards` are turned over. */
function staged(
  w: number,
  h: number,
  { hero, cards = [], title: _, children, transitions, ...rest }: OfferOptions,
  stage: { scenery: Children; x: number; y: number; size: number },
): ComponentDef {
  const { scenery, x, y, size } = stage
  const rise: StepDef = {
    target: 'hero',
    from: { y: y + 40, alpha: 0 },
    to: { y, alpha: 1 },
    for: motion.moon,
    ease: 'quartOut',
  }
  return dialog(w, h, {
    ...rest,
    transitions: { enter: { auto: true, steps: [rise, ...turnUp(cards, 0.16)] }, ...transitions },
    children: [
      scenery,
      picture(heroUrl(hero), { name: 'hero', x, y, w: size, h: size }),
      flat(children).map((child) => (cards.includes(child.name ?? '') ? { pivot: [0.5, 0.5], ...child } : child)),
    ],
  })
}

/** Places in `wideOffer`: for the contents, and for a rules button and a countdown in the dark area below the hills. */
export const wide = {
  content: { x: 350, y: 102, w: 792 },
  foot: { x: 34, y: 440, w: 276 },
  rules: { x: 118, y: 494 },
  countdown: { x: 34, y: 484, w: 276 },
  way: { x: 54, y: 468, w: 236 },
} as const

/**
 * The window of an offer with several contents, 1180 × 592 pixels. At the left are a night landscape and the offer's
 * large picture, the "hero". The contents begin 28 pixels beside them and end 38 pixels before the right edge.
 */
export function wideOffer({
  w = 1180,
  h = 592,
  nightWidth = 300,
  hills = 280,
  ...options
}: OfferOptions & { w?: number; h?: number; nightWidth?: number; hills?: number }): ComponentDef {
  // The lower part of the large picture lies on the hills.
  const y = Math.round(h - 14 - 1.8 * hills)
  const scenery = [
    night({ x: 22, y: 22, w: nightWidth, h: h - 44, hills, glow: y + 118 }),
    options.title !== undefined && heading(options.title, { x: nightWidth + 50, w: w - nightWidth - 88 }),
  ]
  return staged(w, h, options, { scenery, x: nightWidth / 2 - 118, y, size: 280 })
}

/** Places in `slimOffer`, for a `prizeCard` and the gold button. */
export const slim = { card: { x: 90, y: 352 }, button: { x: 100, y: 508, w: 320, h: 68 } } as const

/** The window of an offer with one content, 520 × 616 pixels, with a night landscape and a large picture at the top. */
export function slimOffer({ w = 520, h = 616, ...options }: OfferOptions & { w?: number; h?: number }): ComponentDef {
  const scenery = [
    night({ x: 22, y: 22, w: w - 44, h: 236, low: true, glow: 120 }),
    heading(options.title ?? '', { y: 252, w }),
  ]
  return staged(w, h, options, { scenery, x: w / 2 - 110, y: 32, size: 220 })
}

/** Places in `nightDialog`: `tabs({ ... }, { ...side.tabs, controller })`. */
export const side = { tabs: { x: 34, y: 34, w: 212, upright: true }, content: { x: 286, y: 104, w: 856 } } as const

/** A window with a narrow night landscape at the left, over which upright tabs belong. */
export const nightDialog = (
  h: number,
  { w = 1180, hills, title, children, ...rest }: DialogOptions & { w?: number; hills?: number },
): ComponentDef =>
  dialog(w, h, {
    ...rest,
    children: [
      night({ x: 22, y: 22, w: 236, h: h - 44, hills, moon: true }),
      title !== undefined && heading(title, { x: side.content.x, w: w - side.content.x - 38 }),
      children,
    ],
  })

/** A full moon, 460 pixels wide. Each time that it is shown, its title rises on it. */
export const moonrise = (name: string, title: string, place: PartOptions): PartDef =>
  part(
    name,
    component(460, 460, {
      children: [
        // A dark haze around the moon. Without it, the words of the screen behind would disturb.
        box({
          x: -370,
          y: -170,
          w: 1200,
          h: 1000,
          fill: `radial-gradient(closest-side,${color.veil} 50%,transparent)`,
        }),
        box({ ...look.fullMoon, w: 460, h: 460, group: 'title' }),
        text('title', {
          text: title,
          x: 78,
          y: 46,
          w: 310,
          h: 76,
          size: 56,
          bold: true,
          align: 'center',
          letterSpacing: 6,
          color: color.ink,
        }),
      ],
      transitions: {
        rise: {
          auto: true,
          steps: [
            { from: { alpha: 0 }, to: { alpha: 1 }, for: motion.windowOut },
            { target: 'title', from: { y: 146 }, to: { y: 46 }, for: motion.moon, ease: 'quartOut' },
          ],
        },
      },
    }),
    { touchable: false, ...place },
  )

const [GOLD, CORAL, JADE] = [color.gold, '#E9573F', '#72BBA9']

/** For each suit: its sign, colour, the place (x, y) from the middle where it lands, size and rotation. */
const SUITS: [string, string, number, number, number, number][] = [
  ['♣', color.text, -191, -210, 20, 0],
  ['♦', CORAL, -346, -145, 28, -20],
  ['♦', JADE, -352, -84, 30, 35],
  ['♣', GOLD, -388, -13, 28, 20],
  ['♥', CORAL, -403, 9, 34, -25],
  ['♥', JADE, -432, 76, 28, 20],
  ['♠', GOLD, 273, -216, 22, -20],
  ['♦', color.text, 341, -158, 18, 30],
  ['♥', JADE, 392, -151, 36, 15],
  ['♣', GOLD, 370, -29, 36, 10],
  ['♣', GOLD, 408, 81, 26, -10],
  ['♠', color.text, 408, 129, 30, 90],
  ['♦', JADE, 376, 169, 30, 30],
  ['♦', CORAL, 368, 228, 32, -10],
]

/** Suits that fly out from one point, such as the middle of a moon, and stay where they land. */
export const confetti = (name: string, place: PartOptions): PartDef =>
  part(
    name,
    component(0, 0, {
      children: SUITS.map(([sign, ink, x, y, size, rotation], i) =>
        label(sign, {
          name: `suit_${i}`,
          x,
          y,
          w: 48,
          h: 48,
          size: size * 1.2,
          font: numerals,
          align: 'center',
          color: ink,
          rotation,
          pivot: [0.5, 0.5, true],
        }),
      ),
      transitions: {
        fly: {
          auto: true,
          steps: SUITS.map(([, , x, y, , rotation], i) => ({
            target: `suit_${i}`,
            from: { x: x * 0.4, y: y * 0.4, rotation: rotation - 120, alpha: 0 },
            to: { x, y, rotation, alpha: 1 },
            for: 0.7,
            ease: 'quartOut',
          })),
        },
      },
    }),
    { touchable: false, ...place },
  )
