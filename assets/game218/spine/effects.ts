import type { ChildDef, ComponentDef, Pivot, StepDef } from '../../../src/platform/ui/package'
import { box, type Children, color, component, numerals, picture, radius, text } from '../../kit'

// The pieces that the effects for plays are made of. The place of a piece is that of its middle, counted from the
// middle of the played cards. A piece is invisible until a step shows it.

const MIDDLE: Pivot = [0.5, 0.5, true]
const piece = (name: string, x: number, y: number) => ({ name, x, y, pivot: MIDDLE, alpha: 0, touchable: false })

export const effect = (children: Children, animations: Record<string, (StepDef | StepDef[])[]>): ComponentDef =>
  component(0, 0, {
    children,
    transitions: Object.fromEntries(Object.entries(animations).map(([name, steps]) => [name, { steps: steps.flat() }])),
  })

export const art = (name: string, file: string, [x, y, w, h]: readonly number[], ink?: string): ChildDef =>
  picture(file, { ...piece(name, x!, y!), w, h, ...(ink && { color: ink }) })

export const cloud = (kind: 'cloud' | 'cloud-red', y: number, w = 260): ChildDef =>
  art('cloud', `game218/art/kind-${kind}.svg`, [0, y, w, w * 0.45])

/** A word as a drawing. `signs` is the number of its characters. */
export const word = (
  name: string,
  kind: string,
  signs: number,
  { x = 0, y = 0, high = 46, ink = color.ivory as string },
) => art(name, `game218/art/kind-${kind}.svg`, [x, y, Math.round((high * (236 * signs - 18)) / 212), high], ink)

export const shape = (name: string, [x, y, w, h]: readonly number[], style: Parameters<typeof box>[0]): ChildDef =>
  box({ ...piece(name, x!, y!), w, h, radius: radius.pill, ...style })

/** A soft light. It is drawn small and then enlarged, which can't be seen and is faster on a slow device. */
export const light = (name: string, y: number, [w, h]: readonly number[]): ChildDef =>
  box({
    ...piece(name, 0, y),
    w: w! / LIGHT_SCALE,
    h: h! / LIGHT_SCALE,
    scale: LIGHT_SCALE,
    fill: 'radial-gradient(closest-side,rgba(255,246,222,.9),rgba(255,246,222,.35) 45%,rgba(255,246,222,0))',
  })
const LIGHT_SCALE = 4

export const fadeIn = (target: string, at: number, seconds = 0.08, alpha = 1): StepDef => ({
  target,
  at,
  for: seconds,
  from: { alpha: 0 },
  to: { alpha },
})

export const grow = (target: string, at: number, seconds: number, from: number): StepDef[] => [
  fadeIn(target, at),
  { target, at, for: seconds, from: { scale: from }, to: { scale: 1 }, ease: 'backOut' },
]

/** Lets a piece fall on the cards, so that it lands after `lands` seconds. */
export const strike = (target: string, lands: number, from = 1.8): StepDef[] => [
  fadeIn(target, lands - 0.12, 0.1),
  { target, at: lands - 0.12, for: 0.12, from: { scale: from }, to: { scale: 1 }, ease: 'quadIn' },
]

export const flash = (target: string, at: number, alpha = 1): StepDef[] => [
  fadeIn(target, at, 0.04, alpha),
  { target, at: at + 0.04, for: 0.4, to: { alpha: 0 } },
]

/** Lets pieces fade, so that all of them are gone after `by` seconds. */
export const gone = (by: number, targets: readonly string[], seconds = 0.14): StepDef[] =>
  targets.map((target) => ({ target, at: by - seconds, for: seconds, to: { alpha: 0 } }))

const INKS: Record<string, string> = { '♥': '#E8503A', '♦': color.gold, '♠': '#F6E9C6', '♣': '#6FB8AE' }

interface Burst {
  signs: string
  count: number
  /** The suits start on the upper half of an oval and fly outwards. `y` is the height of the oval's middle. */
  y: number
  oval: readonly [across: number, up: number]
  far: number
  at: number
  seconds: number
}

/** Suits that fly apart, and the steps that move them. */
export function burst({ signs, count, y, oval, far, at, seconds }: Burst): { children: ChildDef[]; steps: StepDef[] } {
  const suits = Array.from({ length: count }, (_, i) => {
    const angle = Math.PI * (1.08 - (1.16 * i) / (count - 1))
    const [across, up] = [Math.cos(angle), -Math.sin(angle)]
    const target = `suit${i}`
    const sign = signs[i % signs.length]!
    const way = far * (i % 2 ? 0.62 : 1)
    const child = text(target, {
      ...piece(target, Math.round(across * oval[0]), Math.round(y + up * oval[1])),
      text: sign,
      w: 32,
      h: 32,
      size: i % 2 ? 22 : 30,
      font: numerals,
      align: 'center',
      color: signs.length === 1 && i % 2 ? color.gold : INKS[sign],
    })
    const to = { dx: Math.round(across * way), dy: Math.round(up * way), rotation: i % 3 ? 35 : -50 }
    const flight: StepDef = { target, at, for: seconds, from: { dx: 0, dy: 0, rotation: 0 }, to, ease: 'cubicOut' }
    return { child, steps: [fadeIn(target, at, 0.04), flight, ...gone(at + seconds, [target], 0.25)] }
  })
  return { children: suits.map(({ child }) => child), steps: suits.flatMap(({ steps }) => steps) }
}

/** Pixels from the middle of the cards down to the middle of the cloud with the word. */
export const BELOW = 74
