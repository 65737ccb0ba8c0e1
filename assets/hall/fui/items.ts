/*
 * Makes the map from item ids to pictures. Some pictures are drawn here: small helpers return
 * pieces of SVG as strings, and `svg` wraps the joined pieces into one drawing. Others reuse the
 * drawings of offers, props and dress-up items. The finished map is published as the package
 * "items" and also exported, because the package of rewards lists the same pictures under other
 * names.
 */
import type { PictureDef } from '../../../src/platform/ui/package'
import { dressUpPictures } from '../../dressUp/drawn'
import { drawing, type OfferName, offerUrl, uiPackage } from '../../kit'
import numerals from '../../kit/art/numerals.json'

/**
 * The pictures of items. Their names are the items' ids, with at least three digits: "007". The drawings are flat, in
 * red, gold and ivory, and darker at the bottom.
 */

const ink = { red: '#D63A2A', dark: '#9E1F18', light: '#F0705A', gold: '#F3B94A', amber: '#D98A25', shine: '#FFE29A' }
const { red, dark, light, gold, amber, shine } = ink
const ivory = '#FBF1DA'
const rice = '#DCC795'
const brown = '#8F4E12'

/**
 * The body is encoded because its colours contain "#", which would otherwise start the fragment of
 * the data URL and cut the picture off. Pieces are painted in the order in which they are joined,
 * so a shadow has to come before the shape that covers it.
 */
const svg = (body: string): PictureDef =>
  drawing(
    `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64" viewBox="0 0 64 64">${body}</svg>`)}`,
    64,
    64,
  )

const offer = (name: OfferName): PictureDef => drawing(offerUrl(name), 64, 64)

const path = (d: string, fill: string) => `<path d="${d}" fill="${fill}"/>`
const line = (d: string, color: string, width = 3) =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`
const rect = (x: number, y: number, w: number, h: number, r: number, fill: string) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" fill="${fill}"/>`
/**
 * The transform applies to all the parts, so they can be drawn upright around the middle (32, 32)
 * and then turned, moved or scaled as one.
 */
const at = (transform: string, ...parts: string[]) => `<g transform="${transform}">${parts.join('')}</g>`

/**
 * Drawn for the full 64 by 64 square. Smaller copies go through `at` with a scale.
 */
const heart =
  'M32 54C22 45 8 35 8 22.500C8 15 13.500 10 20 10c5 0 9.500 2.500 12 7 2.500-4.500 7-7 12-7 6.500 0 12 5 12 12.500C56 35 42 45 32 54z'

/** A card of the game, upright in the middle. */
const card = (face: string, foot: string, ...print: string[]) =>
  rect(13, 7, 38, 52, 6, foot) + rect(13, 5, 38, 51, 6, face) + print.join('')

/**
 * Taken from the JSON, so a glyph that the numerals lack is an error when types are checked.
 */
type Glyph = keyof typeof numerals.glyphs

/**
 * The scale also thins the stroke: at 0.42 a line is 0.42 of numerals.stroke wide.
 */
const glyph = (name: Glyph, x: number, y: number, scale: number, color: string) =>
  `<path transform="translate(${x} ${y}) scale(${scale})" d="${numerals.glyphs[name].path}" fill="none" stroke="${color}" stroke-width="${numerals.stroke}"/>`

/**
 * The multiplication sign is smaller and starts 4 lower than the digit, so that the two read as
 * "x2" or "x4".
 */
const times = (digit: Glyph, color: string) => glyph('x', 18, 22, 0.32, color) + glyph(digit, 30, 18, 0.42, color)

const prop = (name: string): PictureDef => drawing(`kit/art/props/${name}.svg`, 64, 64)

/**
 * The dress-up pictures are spread last, so they win if an id occurs twice.
 */
const pictures: Record<number, PictureDef> = {
  // Items for the table and for the score.
  5: svg(card(red, dark, times('2', shine))),
  7: svg(
    at(
      'rotate(-32 32 32)',
      rect(6, 22, 52, 24, 6, dark),
      rect(6, 19, 52, 24, 6, red),
      path('M6 25a6 6 0 0 1 6-6h14v24H12a6 6 0 0 1-6-6z', ivory),
      rect(24, 19, 5, 24, 0, gold),
    ) + line('M10 58h26', rice),
  ),
  34: svg(card(gold, amber, times('4', dark))),
  35: svg(path(heart, dark) + at('translate(0 -2)', path(heart, light), glyph('0', 23.5, 15, 0.43, ivory))),
  2003: svg(
    rect(8, 12, 48, 46, 6, amber) +
      rect(8, 10, 48, 45, 6, ivory) +
      path('M8 16a6 6 0 0 1 6-6h36a6 6 0 0 1 6 6v6H8z', red) +
      line('M24 23v31M40 23v31M9 33h46M9 44h46', rice, 2) +
      line('M13 28h6M29 28h6M45 28h6M13 39h6M45 39h6M29 50h6', brown) +
      line('M29 39h6M13 50h6M45 50h6', red),
  ),
  2012: svg(card(red, dark, times('2', shine)) + path('M47 38l4 8 9 1-6 6 1 9-8-4-8 4 1-9-6-6 9-1z', gold)),
  20205: offer('red-packet'),
  1000101: offer('piggy'),
  20201010: offer('all-sign'),
  21804091: svg(
    card(
      red,
      dark,
      path('M13 11a6 6 0 0 1 6-6h26a6 6 0 0 1 6 6z', gold),
      at('translate(15.500 14) scale(.52)', path(heart, ivory)),
    ),
  ),

  // Passes and privileges.
  21801001: offer('month-card'),
  21801002: offer('crown'),
  21801003: offer('gift'),
  21801004: offer('sunflower'),
  21801005: offer('lantern'),
  21801006: offer('star-task'),
  21801007: offer('star-task'),
  21801009: offer('chest'),
  21801011: offer('rocket'),

  // Props that players throw at each other.
  1011: prop('like'),
  1012: prop('egg'),
  1013: prop('flowers'),
  1014: prop('brick'),
  1015: prop('heart'),
  1016: prop('grenade'),
  1023: prop('tea'),
  1024: prop('tomato'),
  1027: prop('like-more'),
  1028: prop('thunder'),

  ...dressUpPictures,
}

export const itemPictures: Record<string, PictureDef> = Object.fromEntries(
  Object.entries(pictures).map(([id, picture]) => [id.padStart(3, '0'), picture]),
)

export default uiPackage('items', itemPictures)
