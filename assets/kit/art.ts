import type { LoaderDef } from '../../src/platform/ui/package'
import { type PictureOptions, picture } from './build'
import { color } from './tokens'

/** Line icons: they lead somewhere. The bold ones are for small places. */
export const icons = [
  'back',
  'bag',
  'chat',
  'check',
  'check-bold',
  'close',
  'close-bold',
  'count',
  'down',
  'exit',
  'gear',
  'grid',
  'head',
  'info',
  'mail',
  'menu',
  'mic',
  'minus',
  'next',
  'people',
  'phone',
  'play',
  'plus',
  'plus-bold',
  'rule',
  'shield',
  'shop',
  'sort',
  'swap',
  'task',
  'tick',
  'wand',
] as const

/** Coloured icons: offers and rewards. The coins are stacks, wider than high. */
export const offers = [
  'bag',
  'calendar',
  'chest',
  'clock',
  'coins-1',
  'coins-2',
  'coins-3',
  'coins-4',
  'coins-5',
  'coupon',
  'crown',
  'egg',
  'friends',
  'gift',
  'headset',
  'lantern',
  'megaphone',
  'month-card',
  'mooncake',
  'piggy',
  'red-packet',
  'rocket',
  'shop',
  'star-task',
  'sunflower',
  'ticket',
  'trophy',
  'video',
  'wheel',
] as const

/** The built-in heads, in the order of their numbers. */
export const heads = [
  'tiger',
  'fox',
  'panda',
  'rabbit',
  'cat',
  'dog',
  'bear',
  'owl',
  'frog',
  'pig',
  'chick',
  'koala',
] as const

export const currencies = { bean: 'kit/art/currency/hpbean.svg', z: 'kit/art/currency/zb.svg' } as const

export type IconName = (typeof icons)[number]
export type OfferName = (typeof offers)[number]
export type HeadName = (typeof heads)[number]

export const offerUrl = (name: OfferName) => `kit/art/offers/${name}.svg`
export const headUrl = (name: HeadName) => `kit/art/heads/${name}.svg`

type IconOptions = Omit<PictureOptions, 'w' | 'h'> & { size?: number }

/** A line icon, in the colour of the text unless another is given. */
export const icon = (name: IconName, { size = 40, ...options }: IconOptions = {}): LoaderDef =>
  picture(`kit/art/icons/${name}.svg`, { w: size, h: size, ...options, color: options.color ?? color.text })

export const offer = (name: OfferName, { size = 48, ...options }: IconOptions = {}): LoaderDef =>
  picture(offerUrl(name), { w: size, h: size, ...options })

/** A line icon by its name, or a picture by its address. */
export type AnyIcon = IconName | `${string}/${string}`

export const anyIcon = (name: AnyIcon, { size = 40, color, ...options }: IconOptions = {}): LoaderDef =>
  name.includes('/')
    ? picture(name, { w: size, h: size, ...options })
    : icon(name as IconName, { size, color, ...options })
