import type { LoaderDef } from '../../src/platform/ui/package'
import { type PictureOptions, picture } from './build'
import { color } from './tokens'

/** Line icons, mostly for buttons. The bold ones are for small sizes. */
export const icons = [
  'agreement',
  'back',
  'bag',
  'bill',
  'chat',
  'check',
  'check-bold',
  'close',
  'close-bold',
  'copy',
  'count',
  'cup',
  'dial',
  'down',
  'erase',
  'exit',
  'gear',
  'grid',
  'head',
  'history',
  'id',
  'info',
  'leave',
  'lock',
  'mail',
  'menu',
  'mic',
  'minus',
  'music',
  'mute',
  'next',
  'number',
  'paper',
  'pause',
  'pen',
  'people',
  'phone',
  'play',
  'plus',
  'plus-bold',
  'repair',
  'restart',
  'rule',
  'share',
  'shield',
  'shop',
  'smile',
  'sort',
  'sound',
  'step-back',
  'step-next',
  'swap',
  'sync',
  'task',
  'tick',
  'ticket',
  'up',
  'user',
  'wand',
  'wifi',
] as const

/** Coloured icons: offers and rewards. The coins are stacks, wider than high. */
export const offers = [
  'all-sign',
  'bag',
  'calendar',
  'card-double',
  'card-hearts',
  'card-score',
  'chest',
  'clock',
  'coins-1',
  'coins-2',
  'coins-3',
  'coins-4',
  'coins-5',
  'counter',
  'coupon',
  'crown',
  'egg',
  'friends',
  'gift',
  'headset',
  'lantern',
  'letter-new',
  'letter-read',
  'megaphone',
  'month-card',
  'mooncake',
  'piggy',
  'red-packet',
  'rocket',
  'shop',
  'star',
  'star-task',
  'sunflower',
  'ticket',
  'trophy',
  'video',
  'wheel',
] as const

/** Round pictures, which tell the windows of offers and daily rewards apart. */
export const heroes = [
  'active-star',
  'ad-welfare',
  'currency-update',
  'daily-surprise',
  'egg-cap',
  'egg-shell',
  'eight-wilds',
  'first-recharge',
  'great-rebate',
  'hour-night',
  'hour-noon',
  'hourly-benefits',
  'luck-sign',
  'member-card',
  'month-card',
  'newcomer-gift',
  'piggy-bank',
  'piggy-bank-pig',
  'relief',
  'relief-rain',
  'room-entry',
  'super-saver',
  'unlimited-play',
  'version-perks',
  'video-coins',
  'week-card',
  'welcome-gate',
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
export type HeroName = (typeof heroes)[number]
export type HeadName = (typeof heads)[number]

export const offerUrl = (name: OfferName) => `kit/art/offers/${name}.svg` as const
export const heroUrl = (name: HeroName) => `kit/art/heroes/${name}.svg` as const
export const iconUrl = (name: IconName) => `kit/art/icons/${name}.svg` as const
/** The picture of the moon for a day from 1 to 7. The moon grows from day to day. */
export const moonDayUrl = (day: number) => `kit/art/moon/day-${day}.svg` as const
export const headUrl = (name: HeadName) => `kit/art/heads/${name}.svg` as const

type IconOptions = Omit<PictureOptions, 'w' | 'h'> & { size?: number }

/** A line icon, in the colour of the text unless another is given. */
export const icon = (name: IconName, { size = 40, ...options }: IconOptions = {}): LoaderDef =>
  picture(iconUrl(name), { w: size, h: size, ...options, color: options.color ?? color.text })

export const offer = (name: OfferName, { size = 48, ...options }: IconOptions = {}): LoaderDef =>
  picture(offerUrl(name), { w: size, h: size, ...options })

/** A line icon by its name, or a picture by its address. */
export type AnyIcon = IconName | `${string}/${string}`

export const anyIcon = (name: AnyIcon, { size = 40, color, ...options }: IconOptions = {}): LoaderDef =>
  name.includes('/')
    ? picture(name, { w: size, h: size, ...options })
    : icon(name as IconName, { size, color, ...options })
