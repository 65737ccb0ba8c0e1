/*
 * Darkens the table, lets two jokers rise behind a red cloud and strikes three signs onto it one
 * by one. The third sign lands at 0.6 seconds, and the light, the ring and the suits start at that
 * same moment, so these times must change together. Everything has faded by 1.19 seconds.
 */
import type { StepDef } from '../../../../src/platform/ui/package'
import { color } from '../../../kit'
import { art, burst, cloud, effect, fadeIn, flash, gone, grow, light, shape, strike, word } from '../effects'

const CLOUD = -96
const JOKERS = CLOUD - 62
const SIGNS = ['sign1', 'sign2', 'sign3']

/**
 * With four signs, every second suit is a diamond or a club. `burst` draws those smaller and sends
 * them only 62% as far: about 130 pixels instead of 210.
 */
const suits = burst({ signs: '♥♦♠♣', count: 12, y: CLOUD + 30, oval: [170, 100], far: 210, at: 0.6, seconds: 0.55 })

const rise = (target: string, at: number): StepDef[] => [
  fadeIn(target, at, 0.1),
  { target, at, for: 0.4, from: { y: JOKERS + 130 }, to: { y: JOKERS }, ease: 'quartOut' },
]

/**
 * The jokers come before the cloud in the list, so that it covers their lower edge. The steps say
 * `cloud` because that is the piece's name for either kind of cloud.
 */
export default effect(
  [
    shape('dusk', [0, 0, 100, 100], { fill: color.night, radius: 0, scale: 50 }),
    light('light', -30, [1000, 680]),
    shape('ring', [0, CLOUD, 300, 300], { line: '2px solid #FFE9AE' }),
    suits.children,
    art('sun', 'kit/art/cards/joker-red.svg', [-68, JOKERS, 128, 128]),
    art('moon', 'kit/art/cards/joker-black.svg', [76, JOKERS, 128, 128], '#F6E9C6'),
    cloud('cloud-red', CLOUD, 380),
    SIGNS.map((name, i) =>
      word(name, `jokers-${i + 1}`, 1, { x: (i - 1) * 70, y: CLOUD + 4, high: 64, ink: color.won }),
    ),
  ],
  {
    qifei: [
      fadeIn('dusk', 0, 0.24, 0.8),
      grow('cloud', 0.04, 0.24, 0.5),
      rise('sun', 0.06),
      rise('moon', 0.14),
      SIGNS.flatMap((name, i) => strike(name, 0.32 + 0.14 * i, 2)),
      flash('light', 0.6),
      gone(0.9, ['dusk'], 0.3),
      fadeIn('ring', 0.6, 0.04),
      { target: 'ring', at: 0.6, for: 0.5, from: { scale: 0.6 }, to: { scale: 2.6 } },
      gone(1.1, ['ring'], 0.35),
      suits.steps,
      gone(1.19, ['cloud', 'sun', 'moon', ...SIGNS]),
    ],
  },
)
