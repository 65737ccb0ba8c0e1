/*
 * Draws the frames of playing cards as SVG data URLs, from a table of two colours, a motif and an
 * optional tone. The frame alone is laid over a real card, and the sample puts the same border on
 * a blank card. Without a tone, `rimmed` uses the motif's own.
 */
import { at, type Motif, rimmed, svg, type Tone } from './motifs'

type Look = [top: string, foot: string, motif: Motif, tone?: Tone]

export const cardFrames: Record<string, Look> = {
  海洋牌面: ['#5FB4C4', '#1D6479', 'wave'],
  锦绣牌面: ['#E7674B', '#8E1C15', 'mum'],
  青花牌面: ['#7F9BE0', '#2C479C', 'orchid'],
  水墨牌面: ['#8B979B', '#1B2226', 'peaks', 'ink'],
  祥云牌面: ['#F3C05C', '#A8661C', 'cloud'],
  星辰牌面: ['#5A5FA8', '#1C1F52', 'star', 'gold'],
  秋叶牌面: ['#E58A2E', '#8F4512', 'maple'],
  瑞雪牌面: ['#C9DCE6', '#5F7F94', 'snow'],
  翠竹牌面: ['#7FC79A', '#23694A', 'bamboo'],
  金玉牌面: ['#F3C05C', '#2F8478', 'gem', 'teal'],
  朱砂牌面: ['#B3241A', '#4A0C08', 'koi'],
  宝蓝牌面: ['#2F6FE0', '#12307A', 'gem', 'blue'],
  檀木牌面: ['#8A5A3A', '#3A1F12', 'ruyi'],
  霓虹牌面: ['#F06AB8', '#3A4FC0', 'star', 'pink'],
  琉璃牌面: ['#8FE3D2', '#6A4FA8', 'lotus', 'violet'],
  月白牌面: ['#F6E7C2', '#8A7A5A', 'rabbit'],
  春樱牌面: ['#F3A394', '#B04E5C', 'blossom', 'pink'],
}

/**
 * The stroke is 5 wide and its line lies 2.5 inside the edge, so it fills the outer 5 pixels of
 * the 88 × 122 card and nothing is cut off.
 */
const border = ([top, foot, motif, tone]: Look) =>
  `<linearGradient id='b' x2='0' y2='1'><stop stop-color='${top}'/><stop offset='1' stop-color='${foot}'/></linearGradient>` +
  "<rect x='2.5' y='2.5' width='83' height='117' rx='7.5' fill='none' stroke='url(#b)' stroke-width='5'/>" +
  `<rect x='6.5' y='6.5' width='75' height='109' rx='4.5' fill='none' stroke='${foot}' stroke-opacity='.5'/>` +
  at(14, 107, 0.58, rimmed(motif, tone, foot, 6))

/** The frame that is laid over a card's face. */
export const drawCardFrame = (look: Look): string => svg(88, 122, border(look))

/** A card that shows the motif in place of a suit. */
export function drawCardSample(look: Look): string {
  const [, foot, motif, tone] = look
  const face = `<rect width='88' height='122' rx='10' fill='#FBF4E2'/>${at(44, 56, 1.35, rimmed(motif, tone, foot, 3))}`
  // The offsets centre the card in the square: (128 - 88) / 2 is 20, and (128 - 122) / 2 is 3.
  return svg(128, 128, at(20, 3, 1, face + border(look)))
}
