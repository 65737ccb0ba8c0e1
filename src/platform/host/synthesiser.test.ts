/*
 * Measures the computed samples themselves: their pitch, their loudness over time and how a loop
 * wraps around.
 */
import { expect, test } from 'vitest'
import { RATE, synthesise } from './synthesiser'

const loudest = (samples: Float32Array, from: number, to: number) =>
  Math.max(...samples.slice(from * RATE, to * RATE).map(Math.abs))

/** How much of this pitch the samples contain. */
function strength(samples: Float32Array, pitch: number): number {
  // Compares with both a sine and a cosine, so that the phase of the sound doesn't matter.
  const along = (wave: (angle: number) => number) =>
    samples.reduce((sum, value, at) => sum + value * wave((2 * Math.PI * pitch * at) / RATE), 0)
  return Math.hypot(along(Math.sin), along(Math.cos))
}

test.each([
  ['sine', 587.3],
  ['string', 73.4],
  ['string', 1174.7],
] as const)('a %s of %d Hz is in tune and dies away', (wave, pitch) => {
  const samples = synthesise([{ at: 0, for: 2, pitch, wave, volume: 0.5 }])
  // 0.6 percent is about a tenth of a semitone.
  for (const off of [0.994, 1.006]) expect(strength(samples, pitch)).toBeGreaterThan(strength(samples, pitch * off))
  expect(loudest(samples, 0, 0.05)).toBeGreaterThan(0.15)
  // At 1.95 of 2 seconds the volume has fallen to 0.5 / 30 ** 0.975, about 0.018, just under the
  // limit of 0.02.
  expect(loudest(samples, 1.95, 2)).toBeLessThan(0.5 / 25)
})

test('what rings on at the end of a loop is heard over its beginning', () => {
  const samples = synthesise([{ at: 0.9, for: 0.5, pitch: 440 }], 1)
  expect(samples.length).toBe(RATE)
  // The note lasts from 0.9 to 1.4, so its last 0.4 seconds land at the start and silence follows
  // until 0.9.
  expect(loudest(samples, 0, 0.1)).toBeGreaterThan(0.2)
  expect(loudest(samples, 0.41, 0.89)).toBe(0)
})
