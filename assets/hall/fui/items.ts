import type { PictureDef } from '../../../src/platform/ui/package'
import { dressUpPictures } from '../../dressUp/drawn'
import { drawing, type OfferName, offerUrl, uiPackage } from '../../kit'
import numerals from '../../kit/art/numerals.json'

/**
 * The pictures of items by their ids, three digits at least. The drawings are flat, in the red, gold and ivory of the
 * offers, lit from above with a darker foot.
 */

const ink = { red: '#D63A2A', dark: '#9E1F18', light: '#F0705A', gold: '#F3B94A', amber: '#D98A25', shine: '#FFE29A' }
const { red, dark, light, gold, amber, shine } = ink
const ivory = '#FBF1DA'
const rice = '#DCC795'
const brown = '#8F4E12'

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
const round = (x: number, y: number, r: number, fill: string) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"/>`
const rect = (x: number, y: number, w: number, h: number, r: number, fill: string) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" fill="${fill}"/>`
const at = (transform: string, ...parts: string[]) => `<g transform="${transform}">${parts.join('')}</g>`

const heart =
  'M32 54C22 45 8 35 8 22.500C8 15 13.500 10 20 10c5 0 9.500 2.500 12 7 2.500-4.500 7-7 12-7 6.500 0 12 5 12 12.500C56 35 42 45 32 54z'

/** A card of the game, upright in the middle. */
const card = (face: string, foot: string, ...print: string[]) =>
  rect(13, 7, 38, 52, 6, foot) + rect(13, 5, 38, 51, 6, face) + print.join('')

type Glyph = keyof typeof numerals.glyphs

const glyph = (name: Glyph, x: number, y: number, scale: number, color: string) =>
  `<path transform="translate(${x} ${y}) scale(${scale})" d="${numerals.glyphs[name].path}" fill="none" stroke="${color}" stroke-width="${numerals.stroke}"/>`

const times = (digit: Glyph, color: string) => glyph('x', 18, 22, 0.32, color) + glyph(digit, 30, 18, 0.42, color)

const thumb = (more = '') =>
  svg(
    more +
      rect(8, 29, 12, 27, 4, dark) +
      rect(8, 27, 12, 26, 4, red) +
      path('M22 30l9-20c6-1 9 3 8 9l-2 8h13c5 0 7 4 6 8l-4 16c-1 4-4 6-8 6H29c-3 0-5-1-7-3z', amber) +
      path('M22 28l9-20c6-1 9 3 8 9l-2 8h13c5 0 7 4 6 8l-4 15c-1 4-4 6-8 6H29c-3 0-5-1-7-3z', gold),
  )

const pictures: Record<number, PictureDef> = {
  // Of use at the table and for the score.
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
  20201010: offer('calendar'),
  21804091: svg(
    card(
      red,
      dark,
      path('M13 11a6 6 0 0 1 6-6h26a6 6 0 0 1 6 6z', gold),
      at('translate(15.500 14) scale(.52)', path(heart, ivory)),
    ),
  ),

  // Passes and rights.
  21801001: offer('month-card'),
  21801002: offer('crown'),
  21801003: offer('gift'),
  21801004: offer('sunflower'),
  21801005: offer('lantern'),
  21801006: offer('star-task'),
  21801007: offer('star-task'),
  21801009: offer('chest'),
  21801011: offer('rocket'),

  // Thrown at others.
  1011: thumb(),
  1012: svg(
    path('M32 6c11 0 19 17 19 29s-8 23-19 23-19-11-19-23S21 6 32 6z', rice) +
      path('M32 6c11 0 19 17 19 28 0 12-8 20-19 20s-19-8-19-20C13 23 21 6 32 6z', ivory) +
      line('M22 23c1.500-4 3-7 6-9', '#FFFFFF', 3.5),
  ),
  1013: svg(
    line('M32 34c1 9 0 16-3 25', '#2E7A54', 3.5) +
      path('M30 50c-7 1-12-2-13-8 7-1 12 2 13 8z', '#3F9A6C') +
      path('M32 40c-11 0-17-7-16-18l7 3 9-14 9 14 7-3c1 11-5 18-16 18z', dark) +
      path('M32 37c-10 0-16-6-16-16l7 3 9-14 9 14 7-3c0 10-6 16-16 16z', red) +
      path('M32 37c-5-3-7-9-4-15l4-5 4 5c3 6 1 12-4 15z', light),
  ),
  1014: svg(
    at(
      'rotate(-14 32 32)',
      rect(5, 22, 54, 26, 4, dark),
      rect(5, 18, 54, 26, 4, '#C9543B'),
      line('M6 31h52M24 19v12M42 32v11', '#E9A58F', 2.5),
    ),
  ),
  1015: svg(path(heart, dark) + at('translate(0 -2)', path(heart, red), line('M15 25c0-5 2-8 6-9', '#FFFFFF', 3.5))),
  1016: svg(
    round(30, 39, 19, '#1F3B2C') +
      round(30, 37, 19, '#3F7A54') +
      line('M12 37h36M30 18v38', '#1F3B2C', 2.5) +
      rect(23, 10, 14, 9, 3, amber) +
      line('M37 13c8-2 13 3 12 12', gold, 3.5) +
      `<circle cx="20" cy="12" r="5" fill="none" stroke="${shine}" stroke-width="3"/>`,
  ),
  1023: svg(
    line('M24 6c-3 4 3 6 0 11M34 6c-3 4 3 6 0 11', rice) +
      line('M46 30c9-2 11 12-1 13', amber, 4) +
      path('M9 24h38c0 18-6 28-19 28S9 42 9 24z', rice) +
      path('M9 22h38c0 18-6 27-19 27S9 40 9 22z', ivory) +
      `<ellipse cx="28" cy="23" rx="19" ry="4" fill="${brown}"/>` +
      rect(12, 53, 32, 5, 2.5, red),
  ),
  1024: svg(
    round(32, 38, 21, dark) +
      round(32, 36, 21, red) +
      line('M17 34c1-5 4-8 8-9', light, 3.5) +
      path('M32 20l-4-8 8-6-1 7 10-1-7 7 6 6-11-2-6 5 0-6-9 0z', '#3F7A54'),
  ),
  1027: thumb(line('M13 14l-5-6M21 11l0-7M50 12l5-6M56 20l6-2', shine)),
  1028: svg(
    path('M14 28c-6 0-9-4-8-9s6-7 10-6c2-6 8-9 15-8 6 1 10 4 11 9 7-2 14 1 14 8 0 4-4 6-8 6z', '#5C7A84') +
      path('M36 24L20 44h11l-5 18 20-25H34l9-13z', amber) +
      path('M35 23L19 42h11l-4 17 19-23H33l9-13z', shine),
  ),

  ...dressUpPictures,
}

export const itemPictures: Record<string, PictureDef> = Object.fromEntries(
  Object.entries(pictures).map(([id, picture]) => [id.padStart(3, '0'), picture]),
)

export default uiPackage('items', itemPictures)
