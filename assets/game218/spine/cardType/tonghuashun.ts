/*
 * Sends a light across the cards from left to right, then strikes the word onto a red cloud below
 * them. The light arrives at 0.06 + 0.34 = 0.4 seconds, exactly when the word lands and the hearts
 * fly.
 */
import { BELOW, burst, cloud, effect, fadeIn, flash, gone, grow, light, strike, word } from '../effects'

/**
 * As there is only one sign, `burst` colours every second heart gold.
 */
const hearts = burst({ signs: '♥', count: 7, y: 10, oval: [125, 70], far: 90, at: 0.4, seconds: 0.6 })

export default effect(
  [
    light('runner', 0, [300, 140]),
    light('light', 50, [640, 360]),
    hearts.children,
    cloud('cloud-red', BELOW),
    word('word', 'straight-flush', 3, { y: BELOW + 3 }),
  ],
  {
    tonghuashun: [
      fadeIn('runner', 0.06, 0.06),
      { target: 'runner', at: 0.06, for: 0.34, from: { x: -280 }, to: { x: 280 }, ease: 'sineInOut' },
      gone(0.4, ['runner']),
      grow('cloud', 0.14, 0.22, 0.6),
      strike('word', 0.4),
      flash('light', 0.4, 0.7),
      hearts.steps,
      gone(1.08, ['cloud', 'word']),
    ],
  },
)
