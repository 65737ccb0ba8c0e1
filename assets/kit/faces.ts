import type { BoxStyle } from '../../src/platform/engine/visual'
import type { PageValues } from '../../src/platform/ui/package'
import { box, type Place } from './build'
import { look } from './looks'
import { color, radius } from './tokens'

/**
 * The colour of a card (a panel that looks like a playing card): ivory, dark green ("felt"), or ivory on some pages of
 * its component and otherwise green, as in `{ c_state: ['1'] }`.
 */
export type Face = 'ivory' | 'felt' | Record<string, string[]>

/** The pages of the controller "face", which tells a component on which colour of card it lies. */
export const facePages = ['felt', 'ivory']

/** Values that a child has only on the given pages, for its `on`. */
export const onPages = (pages: Record<string, string[]>, values: PageValues) =>
  Object.fromEntries(
    Object.entries(pages).map(([name, list]) => [name, Object.fromEntries(list.map((page) => [page, values]))]),
  )

/** The background of a card, and the colours for what lies on it: `text('txt_name', { ...card.title, x, y })`. */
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
    /** A sunken field for a picture or a number. */
    hollow: flat('rgba(3,16,18,.34)', 'rgba(160,126,66,.14)', radius.tab),
    line: (place: Place) => flat(color.hairline, 'rgba(160,126,66,.3)', 0)({ h: 1, ...place }),
    title: ink(color.text, color.ink),
    second: ink(color.second, color.inkSecond),
    won: ink(color.won, color.red),
    note: ink(color.won, color.inkGold),
    /** Options for a `cell` or a "price" button on the card. They give it the colours that suit the card's. */
    turned,
  }
}
