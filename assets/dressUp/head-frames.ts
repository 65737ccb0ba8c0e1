import { at, type Motif, rimmed, svg, type Tone } from './motifs'
import shapes from './shapes.json'

/** The materials of head frames, from the commonest to the rarest. `size` is the scale of the motif. */
const materials = {
  silver: { edge: '#2F3E41', size: 1, twice: false },
  gold: { edge: '#5E3409', size: 1.06, twice: false },
  jade: { edge: '#0B312F', size: 1.12, twice: true },
  lacquer: { edge: '#350A07', size: 1.16, twice: true },
  moon: { edge: '#7A5A2C', size: 1, twice: true },
}

type Look = [material: keyof typeof materials, motif: Motif, tone?: Tone]

/** The looks of the head frames, by the number in their path and not by their name, because some have the same name. */
export const headFrames: Record<string, Look> = {
  2201: ['silver', 'bamboo'],
  2202: ['silver', 'blossom'],
  2203: ['silver', 'orchid'],
  2214: ['silver', 'cloud'],
  2215: ['gold', 'ruyi'],
  2216: ['silver', 'lotus', 'teal'],
  2217: ['gold', 'maple', 'red'],
  2218: ['gold', 'crane'],
  2219: ['jade', 'rabbit'],
  2220: ['gold', 'blossom', 'gold'],
  2221: ['silver', 'blossom', 'pink'],
  2222: ['lacquer', 'mum', 'pink'],
  2223: ['gold', 'gem'],
  2224: ['jade', 'gem', 'green'],
  2225: ['gold', 'palm', 'red'],
  2226: ['jade', 'gem', 'violet'],
  2227: ['silver', 'pine'],
  2229: ['gold', 'blossom'],
  2230: ['gold', 'orchid'],
  2231: ['gold', 'mum'],
  2232: ['silver', 'cloud', 'blue'],
  2233: ['gold', 'star'],
  2234: ['gold', 'cloud', 'red'],
  2235: ['silver', 'snow'],
  2236: ['silver', 'wave'],
  2237: ['silver', 'star', 'green'],
  2238: ['silver', 'crane', 'amber'],
  2239: ['gold', 'koi'],
  2240: ['jade', 'crane'],
  2241: ['gold', 'cloud'],
  2242: ['jade', 'ruyi'],
  2243: ['jade', 'lotus'],
  2244: ['silver', 'maple'],
  2245: ['silver', 'crane'],
  2639: ['lacquer', 'ruyi'],
  3200: ['jade', 'blossom', 'pink'],
  3201: ['lacquer', 'cloud', 'amber'],
  3202: ['jade', 'snow'],
  3203: ['jade', 'wave'],
  3204: ['jade', 'star', 'gold'],
  3205: ['lacquer', 'crane', 'gold'],
  3206: ['lacquer', 'koi'],
  3207: ['lacquer', 'crane'],
  21851: ['jade', 'orchid'],
  20201100: ['moon', 'star'],

  // The frames for VIP levels, lowest level first.
  2301: ['silver', 'peaks', 'ivory'],
  2302: ['gold', 'peaks', 'gold'],
  2303: ['jade', 'star'],
  2304: ['lacquer', 'gem', 'blue'],
  20201102: ['moon', 'cloud'],
  20201103: ['moon', 'mum'],
  20201104: ['moon', 'rabbit'],
}

const MOON =
  "<radialGradient id='m' cx='.38' cy='.3' r='.8'><stop stop-color='#FFFDF2'/><stop offset='1' stop-color='#EBCF95'/></radialGradient>" +
  "<circle r='24' fill='url(#m)' stroke='#0A1E22' stroke-width='2'/>"

/** A head frame of 128 × 128 pixels, for a portrait of 84 × 84. */
export function drawHeadFrame([material, motif, tone]: Look): string {
  const { edge, size, twice } = materials[material]
  const mark = material === 'moon' ? MOON + rimmed(motif, tone, edge, 3) : rimmed(motif, tone, edge, 5)
  const second = twice ? at(105, 104, size * 0.62, mark) : ''
  return svg(128, 128, shapes.rings[material] + at(26, 27, size, mark) + second)
}
