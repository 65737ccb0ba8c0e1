import type { ComponentDef } from '../../src/platform/ui/package'
import {
  button,
  type Children,
  type ComponentOptions,
  cardFace,
  component,
  type HeroName,
  heroUrl,
  label,
  part,
  text,
  wayButton,
  wide,
  wideOffer,
} from '../kit'

/** The colours of a month card, which is ivory if the player holds it, and otherwise green. */
export const held = cardFace({ c_held: ['1'] })
export const across = { x: 8, w: 174, align: 'center' } as const
export const PHASES = [1, 2, 3, 4] as const

/** A month card. The coins that come with the purchase stand at `y`, above the heading of the daily rewards. */
export const monthCard = (y: number, { controllers, children }: ComponentOptions): ComponentDef =>
  component(190, 446, {
    controllers: { c_held: ['0', '1'], ...controllers },
    children: [
      held.ground({ w: 190, h: 446 }),
      text('txt_count', { ...across, ...held.won, y, h: 40, size: 27, bold: true }),
      held.line({ x: 16, y: y + 48, w: 158 }),
      label('每日可领', { ...across, ...held.second, y: y + 58, h: 26 }),
      button('btn_buy', '购买', { kind: 'price', x: 12, y: 374, w: 166, h: 56, size: 24, ...held.turned }),
      children,
    ],
  })

interface Generation {
  title: string
  hero: HeroName
}

export const cardsWindow = (own: Generation, other: Generation, cards: ComponentDef[], more?: Children): ComponentDef =>
  wideOffer({
    ...own,
    cards: cards.map((_, i) => `item_${i + 1}`),
    children: [
      more,
      wayButton('btn_new_card', other.title, { ...wide.way, lacquer: true, icon: heroUrl(other.hero) }),
      cards.map((card, i) => part(`item_${i + 1}`, card, { x: wide.content.x + i * 202, y: 104 })),
    ],
  })
