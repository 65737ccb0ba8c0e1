import type { ComponentDef } from '../../src/platform/ui/package'
import {
  box,
  button,
  type Children,
  type ComponentOptions,
  cardFace,
  color,
  component,
  label,
  look,
  moonDayUrl,
  onPages,
  type Place,
  picture,
  radius,
  type TextOptions,
  text,
} from '../kit'

// The states of a reward, for quests and for the days of a sign-in: it isn't due yet, can be claimed, or has been
// claimed.

export const claimState = { c_state: ['open', 'claimable', 'claimed'] }
export const claimed = { c_state: ['claimed'] }
const claimable = { c_state: ['claimable'] }

/** The colours of a reward's card, which is ivory while the reward can be claimed, and otherwise green. */
export const claimCard = cardFace(claimable)

/** A text colour that suits both colours of the card, and is grey when the reward has been claimed. */
export const fading = (ink: typeof claimCard.title): typeof claimCard.title => ({
  color: ink.color,
  on: { c_state: { ...ink.on?.c_state, claimed: { color: color.off } } },
})

export const fadingPicture = { on: onPages(claimed, { alpha: 0.45 }) }

export const questTitle = (name: string, options: TextOptions) =>
  text(name, { size: 24, bold: true, ...fading({ color: color.text }), ...options })

type Spot = Required<Pick<Place, 'x' | 'y' | 'w' | 'h'>>

const claimedWords = (place: Spot) => label('已领取', { ...place, align: 'center', color: color.off, pages: claimed })

/**
 * What stands at the end of a quest's row: `go`, a button that leads to the quest, `claim`, a button for its reward, or
 * the word "claimed".
 */
export const questButtons = (go: string, claim: string, place: Spot): Children => [
  button('btn_go', go, { kind: 'second', small: true, ...place, pages: { c_state: ['open'] } }),
  button('btn_recive', claim, { small: true, ...place, pages: claimable }),
  claimedWords(place),
]

export const claimGround = (w: number, h: number): Children => [
  { ...claimCard.ground({ w, h, corner: radius.button }), pages: { c_state: ['open', 'claimable'] } },
  box({ ...look.felt, radius: radius.button, w, h, alpha: 0.5, pages: claimed }),
]

/**
 * The card for one day of a sign-in. `moon` is a number from 1 to 7: the higher, the fuller the moon on the card.
 * `claim` is the name of the button. `children` are the day's rewards, which belong between y 46 and the button.
 */
export function dayCard(
  w: number,
  h: number,
  { day, moon, claim, children, controllers }: ComponentOptions & { day: number; moon: number; claim: string },
): ComponentDef {
  const place = { x: 14, y: h - 62, w: w - 28, h: 48 }
  return component(w, h, {
    controllers: { ...claimState, ...controllers },
    children: [
      claimGround(w, h),
      box({ fill: '#12383B', radius: radius.pill, x: 14, y: 13, w: 28, h: 28, pages: claimable }),
      picture(moonDayUrl(moon), { x: 16, y: 15, w: 24, h: 24 }),
      label(`第${day}天`, { ...fading(claimCard.title), x: 50, y: 13, h: 30, w: 100, bold: true }),
      children,
      button(claim, '领取', { small: true, ...place, pages: { c_state: ['open', 'claimable'] } }),
      claimedWords(place),
    ],
  })
}
