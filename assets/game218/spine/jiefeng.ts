/*
 * Sweeps three thin streaks across the cards from left to right, and a cloud with a word follows
 * them in. Both stand still from 0.46 to 1.8 seconds, long enough to be read, and then drift off
 * to the right.
 */
import type { StepDef } from '../../../src/platform/ui/package'
import { color } from '../../kit'
import { cloud, effect, fadeIn, gone, shape, word } from './effects'

const GUSTS = [-34, 4, 42].map((y, i) => ({ name: `gust${i}`, y, at: 0.02 + 0.06 * i }))

/**
 * The duration is counted back from 0.46, so that pieces with different starts arrive together:
 * the cloud takes 0.4 seconds, the word 0.36. `at` must stay below 0.46.
 */
const blownIn = (target: string, at: number): StepDef[] => [
  fadeIn(target, at, 0.1),
  { target, at, for: 0.46 - at, from: { x: -130 }, to: { x: 0 }, ease: 'quartOut' },
  { target, at: 1.8, for: 0.2, to: { x: 50, alpha: 0 }, ease: 'quadIn' },
]

/** Shown when a player leads because his partner has no cards left: the wind blows in the word for it. */
export default effect(
  [
    GUSTS.map(({ name, y }) => shape(name, [0, y, 170, 3], { fill: 'linear-gradient(90deg,transparent,#FFF6DE)' })),
    cloud('cloud', 0),
    word('word', 'takeover', 2, { y: 2, ink: color.won }),
  ],
  {
    jiefeng: [
      ...GUSTS.map(({ name: target, at }): StepDef[] => [
        fadeIn(target, at),
        { target, at, for: 0.5, from: { x: -240 }, to: { x: 240 }, ease: 'cubicOut' },
        ...gone(at + 0.5, [target], 0.25),
      ]),
      blownIn('cloud', 0.06),
      blownIn('word', 0.1),
    ],
  },
)
