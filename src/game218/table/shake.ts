import { random } from '../../platform/base/random'
import type { UiObject } from '../../platform/ui/object'
import { type Tween, tweenValue } from '../../platform/ui/tween'
import { GameShare } from '../client/global-def'

const AMPLITUDE = 8

/**
 * How many milliseconds after a play the table begins to shake, and for how long it shakes. Null if the table doesn't
 * shake.
 */
export function shakeOf(cardType: number, cards: number): { delay: number; duration: number } | null {
  if (cardType === GameShare.CARD_TYPE_FOUR_KING) return { delay: 600, duration: 1000 }
  if (cardType !== GameShare.CARD_TYPE_BOMB || cards < 6) return null
  return { delay: 0, duration: Math.min(700 + 150 * (cards - 6), 1000) }
}

/**
 * Shakes an object that fills the screen. The shaking grows weaker, and the object always ends at the position (0, 0).
 */
export function shake(screen: UiObject, duration: number): Tween {
  const within = (amplitude: number) => (2 * random() - 1) * amplitude || 0
  const place = (amplitude: number) => screen.setPosition(within(amplitude), within(amplitude))
  return tweenValue(screen, duration / 1000, AMPLITUDE, 0, place, { ease: 'linear' })
}
