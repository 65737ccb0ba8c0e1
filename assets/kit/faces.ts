import type { BoxStyle } from '../../src/platform/engine/visual'
import type { PageValues } from '../../src/platform/ui/package'
import { box, type Place } from './build'
import { look } from './looks'
import { color, radius } from './tokens'

/** How a card lies: face up, face down, or face up on some pages of its component, as in `{ c_state: ['1'] }`. */
export type Face = 'ivory' | 'felt' | Record<string, string[]>

/** The pages of the controller "face", for components that lie on a card and turn with it. */
export const facePages = ['felt', 'ivory']

/** Values that a child has only on the given pages, for its `on`. */
export const onPages = (pages: Record<string, string[]>, values: PageValues) =>
  Object.fromEntries(
    Object.entries(pages).map(([name, list]) => [name, Object.fromEntries(list.map((page) => [page, values]))]),
  )

/** The ground of a card and the colours of what lies on it: `text('txt_name', { ...card.title, x, y })`. */
export function cardFace(face: Face) {
  const ink = (felt: string, ivory: string): Pick<Place, 'on'> & { color: string } =>
    typeof face === 'string'
      ? { color: face === 'felt' ? felt : ivory }
      : { color: felt, on: onPages(face, { color: ivory }) }
  const surface = (felt: BoxStyle, ivory: BoxStyle, place: Place) =>
    typeof face === 'string'
      ? box({ ...(face === 'felt' ? felt : ivory), ...place })
      : box({ ...felt, on: onPages(face, { style: ivory }), ...place })
  const flat = (felt: string, ivory: string, corner: number) => (place: Place) =>
    surface({ fill: felt, radius: corner }, { fill: ivory, radius: corner }, place)
  const turned: Pick<Place, 'on'> & { start?: Record<string, string> } =
    typeof face === 'string' ? { start: { face } } : { on: onPages(face, { face: 'ivory' }) }
  return {
    ground: ({ corner = radius.window, ...place }: Place & { corner?: number }) =>
      surface({ ...look.felt, radius: corner }, { ...look.ivory, radius: corner }, place),
    /** A hollow for a picture or a number. */
    hollow: flat('rgba(3,16,18,.34)', 'rgba(160,126,66,.14)', radius.tab),
    line: (place: Place) => flat(color.hairline, 'rgba(160,126,66,.3)', 0)({ h: 1, ...place }),
    title: ink(color.text, color.ink),
    second: ink(color.second, color.inkSecond),
    won: ink(color.won, color.red),
    note: ink(color.won, color.inkGold),
    /** Given to a cell, or to a button of the kind "price", it makes them turn with the card. */
    turned,
  }
}
