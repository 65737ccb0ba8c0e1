/** What the table is measured at, with how many frames each takes. */
export const FRAMES = { deal: 44, slide: 40, 'first bomb': 78, 'next bomb': 78, tap: 8, 'next deal': 32 }
export const FRAME = 16

export type Moment = keyof typeof FRAMES
/** Each does what happens in that frame. Between two, the table comes to rest. */
export type Moments = Record<Moment, (frame: number) => void> & { rest(): Promise<void> }

/** Both shake the table. The first is also the first play of all, for which no code is warm yet. */
export const BOMBS = ['♠5 ♠5 ♥5 ♥5 ♣5 ♦5', '♠J ♠J ♥J ♥J ♣J ♦J'] as const
export const HAND = `●R ●B ♥2 ♣2 ♠A ♥A ♦A ♠K ♥K ♠Q ${BOMBS[1]} ♠T ♠9 ♣7 ${BOMBS[0]} ♣4 ♥3`

export const NEXT_HAND = '●R ♠2 ♦2 ♣A ♣K ♦K ♥Q ♣Q ♦Q ♥T ♣T ♥9 ♦9 ♠8 ♥8 ♣8 ♦8 ♠7 ♥7 ♠6 ♥6 ♦6 ♠4 ♦4 ♠3 ♣3 ♦3'

/** The finger comes down beside the first card, and ends above the last with all 27 in its box. */
export function slideAt(frame: number) {
  const share = frame / (FRAMES.slide - 1)
  return { x: 100 + share * 1160, y: 690 - share * 380, isLast: share === 1 }
}
