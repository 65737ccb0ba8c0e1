/*
 * Builds the effects of props that hit a picture, each as a set of children and one animation
 * named `hit`. `gift` and `splash` make a new effect for a given drawing, while `explosion` and
 * `thunder` are made once, on import. Steps find their children by name, so names such as `thing`
 * must agree between the two. The times share one clock, on which the prop lands at `LANDS`.
 */
import type { StepDef } from '../../../src/platform/ui/package'
import { art, burst, effect, fadeIn, flash, gone, grow, light, shape } from '../../game218/spine/effects'

// Players throw props at each other, such as an egg or flowers. These effects are shown where a prop has hit a player's
// picture.

const LANDS = 0.16
/**
 * The slide in `splash` lasts `OVER - 0.46`, which is 0.74, so that it ends just as the prop is
 * taken away.
 */
const OVER = 1.2

const thing = (drawing: string) => art('thing', `kit/art/props/${drawing}.svg`, [0, 0, 72, 72])

/**
 * Starts wide and flat and springs back to full size, as if from the blow. It works only in an
 * effect that has a child named `thing`.
 */
const squash: StepDef = {
  target: 'thing',
  at: LANDS,
  for: 0.3,
  ease: 'backOut',
  from: { scaleX: 1.25, scaleY: 0.75 },
  to: { scaleX: 1, scaleY: 1 },
}

/** The prop appears in moonlight, and hearts or other signs rise from it. */
export function gift(drawing: string, signs = '♥', count = 3) {
  const rising = burst({ signs, count, y: -26, oval: [22, 22], far: 44, at: 0.36, seconds: 0.8 })
  return effect([light('light', 0, [220, 220]), rising.children, thing(drawing)], {
    hit: [flash('light', LANDS), fadeIn('thing', LANDS, 0.02), squash, rising.steps, gone(OVER, ['thing'])],
  })
}

/** The prop bursts into drops of the colour `fill`, and slides down the face. */
export function splash(drawing: string, fill: string) {
  const drops = Array.from({ length: 9 }, (_, i) => {
    // Steps of 0.7 radians spread nine drops from 0.3 to 5.9, just short of a full circle. Odd
    // drops are large and stay near, even ones are small and fly far. Drop 0 ends at x 69, y 21.
    const [angle, far, size] = [i * 0.7 + 0.3, i % 2 ? 52 : 72, i % 2 ? 18 : 11]
    const target = `drop${i}`
    const to = { x: Math.round(Math.cos(angle) * far), y: Math.round(Math.sin(angle) * far) }
    const flight: StepDef = { target, at: LANDS, for: 0.4, from: { x: 0, y: 0 }, to, ease: 'quartOut' }
    return {
      child: shape(target, [0, 0, size, size], { fill }),
      steps: [fadeIn(target, LANDS, 0.02), flight, ...gone(0.8, [target], 0.25)],
    }
  })
  return effect([drops.map(({ child }) => child), thing(drawing)], {
    hit: [
      ...drops.map(({ steps }) => steps),
      fadeIn('thing', LANDS, 0.02),
      squash,
      { target: 'thing', at: 0.46, for: OVER - 0.46, from: { y: 0 }, to: { y: 24 }, ease: 'quadIn' },
      gone(OVER, ['thing']),
    ],
  })
}

const suits = burst({ signs: '♥♣♦♠', count: 8, y: 0, oval: [40, 40], far: 80, at: LANDS, seconds: 0.7 })
const PUFFS = [
  [-42, 0],
  [42, 0],
  [0, -56],
].map(([x, y], i) => shape(`puff${i}`, [x!, y!, 64, 64], { fill: '#9FB0AC' }))
/**
 * The names are read back from the shapes, so the steps still fit if a puff is added or removed.
 */
const puffs = PUFFS.map(({ name = '' }) => name)

export const explosion = effect(
  [light('light', 0, [340, 340]), PUFFS, art('cloud', 'game218/art/bomb-cloud.svg', [0, 0, 136, 136]), suits.children],
  {
    hit: [
      flash('light', LANDS),
      grow('cloud', LANDS, 0.14, 0.5),
      suits.steps,
      puffs.map((puff) => fadeIn(puff, 0.32, 0.2, 0.55)),
      gone(0.7, ['cloud'], 0.26),
      gone(OVER, puffs, 0.5),
    ],
  },
)

/**
 * The shaking starts at 0.36, just when the growth that began at `LANDS` is done.
 */
export const thunder = effect([light('light', 0, [280, 280]), thing('thunder')], {
  hit: [
    fadeIn('thing', LANDS, 0.02),
    { target: 'thing', at: LANDS, for: 0.2, from: { y: 0, scale: 1 }, to: { y: -14, scale: 1.4 }, ease: 'backOut' },
    { target: 'thing', at: 0.36, for: 0.06, from: { x: -3 }, to: { x: 3 }, repeat: 7, yoyo: true },
    flash('light', LANDS),
    flash('light', 0.62),
    gone(OVER, ['thing']),
  ],
})
