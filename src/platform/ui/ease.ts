import type { Ease } from './package'

type Curve = (share: number) => number

const back = 1.70158

const curves = {
  sine: (t: number) => 1 - Math.cos((t * Math.PI) / 2),
  quad: (t: number) => t ** 2,
  cubic: (t: number) => t ** 3,
  quart: (t: number) => t ** 4,
  expo: (t: number) => (t === 0 ? 0 : 2 ** (10 * (t - 1))),
  back: (t: number) => t * t * ((back + 1) * t - back),
}

const reversed =
  (curve: Curve): Curve =>
  (t) =>
    1 - curve(1 - t)

const bothWays =
  (curve: Curve): Curve =>
  (t) =>
    t < 0.5 ? curve(t * 2) / 2 : 1 - curve(2 - t * 2) / 2

/**
 * The bounces: the time at which each one ends, the time of its turning point, and the value at that point. All times
 * are on a scale from 0 to 2.75.
 */
const BOUNCES = [
  [1, 0, 0],
  [2, 1.5, 0.75],
  [2.5, 2.25, 0.9375],
  [3, 2.625, 0.984375],
] as const

function bounceOut(t: number): number {
  const time = t * 2.75
  const [, middle, low] = BOUNCES.find(([end]) => time < end)!
  return (time - middle) ** 2 + low
}

/** The curves by name. Each curve converts the elapsed share of the time, 0 to 1, into the progress of the movement. */
export const eases: Record<Ease, Curve> = {
  linear: (t) => t,
  sineIn: curves.sine,
  sineOut: reversed(curves.sine),
  sineInOut: bothWays(curves.sine),
  quadIn: curves.quad,
  quadOut: reversed(curves.quad),
  quadInOut: bothWays(curves.quad),
  cubicIn: curves.cubic,
  cubicOut: reversed(curves.cubic),
  cubicInOut: bothWays(curves.cubic),
  quartIn: curves.quart,
  quartOut: reversed(curves.quart),
  quartInOut: bothWays(curves.quart),
  expoIn: curves.expo,
  expoOut: reversed(curves.expo),
  expoInOut: bothWays(curves.expo),
  backIn: curves.back,
  backOut: reversed(curves.back),
  backInOut: bothWays(curves.back),
  elasticOut: (t) => (t === 0 || t === 1 ? t : 2 ** (-10 * t) * Math.sin(((t - 0.075) * 2 * Math.PI) / 0.3) + 1),
  bounceOut,
}
