import shapes from './shapes.json'

/** Each tone as a dark, a middle and a light colour. */
const tones = {
  green: ['#1F5A3E', '#3F9A6C', '#8AD3A5'],
  teal: ['#2E7A74', '#6FB3A6', '#C5EBDF'],
  blue: ['#27607E', '#5FA9C9', '#BFE6F2'],
  violet: ['#4D5AA8', '#8C9BE0', '#CDD5FF'],
  pink: ['#C25E55', '#F3A394', '#FFDACD'],
  red: ['#8E1C15', '#D63A2A', '#F58A72'],
  amber: ['#8F4512', '#E58A2E', '#FFC77A'],
  gold: ['#B06C1B', '#F3B94A', '#FFE9AE'],
  ivory: ['#C9B48A', '#FBF1DA', '#FFFFFF'],
  ink: ['#1B2226', '#55626A', '#A9B6BA'],
} as const

export type Tone = keyof typeof tones
export type Motif = keyof typeof shapes.motifs

/** The tone in which each motif is drawn in "shapes.json". */
const ownTones: Record<Motif, Tone> = {
  bamboo: 'green',
  palm: 'green',
  pine: 'green',
  wave: 'blue',
  orchid: 'violet',
  star: 'violet',
  blossom: 'red',
  koi: 'red',
  peaks: 'red',
  lotus: 'pink',
  gem: 'amber',
  maple: 'amber',
  mum: 'gold',
  ruyi: 'gold',
  cloud: 'ivory',
  crane: 'ivory',
  rabbit: 'ivory',
  snow: 'ivory',
} as const

const COLOR = /#[0-9A-F]{6}/g

/** A motif in the given tone, about 40 pixels wide, with its middle at the origin. */
function painted(motif: Motif, tone: Tone): string {
  const own: readonly string[] = tones[ownTones[motif]]
  return shapes.motifs[motif].replace(COLOR, (color) => tones[tone][own.indexOf(color)] ?? color)
}

/** A motif in a single colour. */
export const silhouette = (motif: Motif, color: string): string => shapes.motifs[motif].replace(COLOR, color)

/** Only the lines of a motif. They take their colours from the element around them. */
export const outline = (motif: Motif): string => shapes.motifs[motif].replace(/ (fill|stroke)[a-z-]*='[^']*'/g, '')

/** A motif with a rim, so that it stands out on any background. */
export function rimmed(motif: Motif, tone: Tone | undefined, rim: string, width: number): string {
  const thick = silhouette(motif, rim).replace(/stroke-width='([\d.]+)'/g, (_, own) => `stroke-width='${+own + width}'`)
  const face = painted(motif, tone ?? ownTones[motif])
  return `<g stroke='${rim}' stroke-width='${width}' stroke-linejoin='round'>${thick}</g>${face}`
}

export const at = (x: number, y: number, scale: number, body: string): string =>
  `<g transform='translate(${x} ${y}) scale(${scale})'>${body}</g>`

/** Gives the SVG drawing `body` as a data URL. */
export const svg = (w: number, h: number, body: string): string =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns='http://www.w3.org/2000/svg' width='${w}' height='${h}' viewBox='0 0 ${w} ${h}' preserveAspectRatio='none'>${body}</svg>`)}`
