/** The moments at which the table is measured, with the number of frames that each takes. */
export const FRAMES = { deal: 44, slide: 40, 'first bomb': 78, 'next bomb': 78, tap: 8, 'next deal': 32 }
export const FRAME = 16

export type Moment = keyof typeof FRAMES
/**
 * Each function does what happens in one frame of its moment. `rest` lets the table come to rest before the next
 * moment.
 */
export type Moments = Record<Moment, (frame: number) => void> & { rest(): Promise<void> }

/**
 * Two bombs, whose effects shake the table. The first one is also the first play of all, so its code hasn't run before.
 */
export const BOMBS = ['♠5 ♠5 ♥5 ♥5 ♣5 ♦5', '♠J ♠J ♥J ♥J ♣J ♦J'] as const
export const HAND = `●R ●B ♥2 ♣2 ♠A ♥A ♦A ♠K ♥K ♠Q ${BOMBS[1]} ♠T ♠9 ♣7 ${BOMBS[0]} ♣4 ♥3`

export const NEXT_HAND = '●R ♠2 ♦2 ♣A ♣K ♦K ♥Q ♣Q ♦Q ♥T ♣T ♥9 ♦9 ♠8 ♥8 ♣8 ♦8 ♠7 ♥7 ♠6 ♥6 ♦6 ♠4 ♦4 ♠3 ♣3 ♦3'

/**
 * Where the finger is in a frame of the slide. It starts beside the first card and ends above the last, so that the
 * slide selects all 27 cards.
 */
export function slideAt(frame: number) {
  const share = frame / (FRAMES.slide - 1)
  return { x: 100 + share * 1160, y: 690 - share * 380, isLast: share === 1 }
}
