import { box, type Children, color, component, label, look, part, playedCard, radius, tabbed, type } from '../kit'

/** The room that the rules' window has for a page. */
export const PAGE = { w: tabbed.page.w, h: tabbed.page.h }

const TILE = 220
const [GAP_ACROSS, GAP_DOWN] = [12, 16]

const SUITS: Record<string, { id: number; ink: 'r' | 'b' }> = {
  '♦': { id: 16, ink: 'r' },
  '♣': { id: 32, ink: 'b' },
  '♥': { id: 48, ink: 'r' },
  '♠': { id: 64, ink: 'b' },
}
const RANKS: Record<string, number> = { A: 1, J: 11, Q: 12, K: 13 }
const JOKERS: Record<string, [name: string, picture: number]> = { 小王: ['b14', 94], 大王: ['r15', 95] }

const SCALE = 0.8
const CARD_WIDTH = 100 * SCALE

/** "♠8" is a card, "+♠8" one of the level, "*♥8" a wild one, "大王" a joker. */
function card(code: string, x: number): Children {
  const name = code.replace(/^[*+]/, '')
  const { id, ink } = SUITS[name[0]!] ?? {}
  const [value, suit] = JOKERS[name] ?? [`${ink}${RANKS[name.slice(1)] ?? name.slice(1)}`, id]
  const page = (holds: boolean) => (holds ? '1' : '0')
  return part('', playedCard({ value: `ui://gameRule218/${value}`, suit: `ui://gameRule218/${suit}` }), {
    x,
    y: 64,
    scale: SCALE,
    touchable: false,
    start: { cJoker: page(name in JOKERS), cWild: page(code[0] === '*'), cMain: page(code[0] === '+') },
  })
}

/** What a tile shows between its title and its caption. `w` is the width of the tile. */
export type Figure = (w: number) => Children

/** Cards side by side, in the middle. */
export const cards =
  (codes: string, step = 32): Figure =>
  (w) => {
    const all = codes.split(' ')
    const left = (w - CARD_WIDTH - (all.length - 1) * step) / 2
    return all.map((code, index) => card(code, left + index * step))
  }

export const words =
  (text: string): Figure =>
  (w) =>
    label(text, { x: 28, y: 58, w: w - 56, h: 146, size: 22, leading: 6, wrap: true, align: 'center' })

export type Tile = [title: string, figure: Figure, caption?: string]

const tile = ([title, figure, caption]: Tile, w: number) =>
  component(w, TILE, {
    children: [
      box({ ...look.felt, radius: radius.button, shadow: 'inset 0 0 0 2px rgba(168,212,204,.32)', w, h: TILE }),
      label(title, { y: 14, w, h: 38, size: type.value, bold: true, align: 'center' }),
      figure(w),
      caption &&
        label(caption, { x: 12, y: 182, w: w - 24, h: 30, align: 'center', fit: 'shrink', color: color.second }),
    ],
  })

/** A page with two rows of tiles. The tiles of a row are equally wide and fill it. */
export const page = (...rows: [Tile[], Tile[]]) =>
  component(PAGE.w, PAGE.h, {
    children: rows.map((tiles, row) => {
      const w = (PAGE.w + GAP_ACROSS) / tiles.length - GAP_ACROSS
      return tiles.map((each, column) =>
        part('', tile(each, w), { x: column * (w + GAP_ACROSS), y: row * (TILE + GAP_DOWN) }),
      )
    }),
  })
