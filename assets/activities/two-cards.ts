import type { ComponentDef } from '../../src/platform/ui/package'
import { type Children, cardFace, component, dialog, loader, part, text } from '../kit'

// The parts of small windows with two things to claim, side by side.

/** The place of the button on a card. */
export const claimButton = { x: 20, y: 288, w: 214, h: 64 } as const

interface ClaimCard {
  controllers: Record<string, string[]>
  /** The controller pages on which something can be claimed. The card is ivory on them, and otherwise green. */
  ready: Record<string, string[]>
  /** The names of the card's picture and words. */
  names?: [icon: string, title: string]
  icon?: string
  iconSize?: number
  children: Children
}

/** A card of 254 × 372 pixels, with a picture, words, and the given children below them. */
export function claimCard({
  controllers,
  ready,
  names = ['icon', 'title'],
  icon = '',
  iconSize = 180,
  children,
}: ClaimCard): ComponentDef {
  const card = cardFace(ready)
  return component(254, 372, {
    controllers,
    children: [
      card.ground({ w: 254, h: 372 }),
      loader(names[0], { url: icon, x: 127 - iconSize / 2, y: 118 - iconSize / 2, w: iconSize, h: iconSize }),
      text(names[1], { ...card.title, x: 12, y: 215, w: 230, h: 36, size: 24, bold: true, align: 'center' }),
      children,
    ],
  })
}

/** A window of 600 × 520 pixels with two cards. The keys of `cards` are their names. */
export const twoCards = (title: string, cards: Record<string, ComponentDef>, children?: Children): ComponentDef =>
  dialog(600, 520, {
    title,
    children: [Object.entries(cards).map(([name, card], i) => part(name, card, { x: 38 + i * 270, y: 104 })), children],
  })
