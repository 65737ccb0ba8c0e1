/*
 * Shows the benchmark's moments with absolutely placed `div` elements and no engine. `hand` and
 * `bomb` outlive the single calls: frame 0 of a moment creates the elements, and later frames only
 * restyle them. A deal therefore has to come before `tap`, which needs a fifth card. Every pose
 * follows from the frame number, not from a clock.
 */
import cloud from '../assets/game218/art/bomb-cloud.svg'
import { BOMBS, FRAME, HAND, type Moments, slideAt } from './card-table-moments'

const PAPER = 'linear-gradient(#FFFDF4,#F1E4C6)'

function element(parent: Element, [x, y, w, h]: number[], style: string, text = ''): HTMLElement {
  const made = parent.appendChild(document.createElement('div'))
  made.style.cssText = `position:absolute;left:${x}px;top:${y}px;width:${w}px;height:${h}px;${style}`
  made.textContent = text
  return made
}

/** The yardstick for the card table: the same moments, shown by as few plain elements as possible. */
export function bareTable(): Moments {
  const felt = element(document.body, [0, 0, 1364, 768], 'background:radial-gradient(#227069,#071D21)')
  const card = (name: string, x: number, y: number) => {
    const paper = `background:${PAPER};border-radius:10px;box-shadow:0 0 0 1.5px #B9A57C,0 -3px 6px #0005`
    const made = element(felt, [x, y, 88, 122], `${paper};font-weight:700;will-change:transform,opacity`)
    // In '♠5' index 1 is the rank and index 0 the suit. This works because each sign is a single
    // UTF-16 unit.
    element(made, [7, 0, 40, 40], 'font-size:40px', name[1])
    element(made, [50, 8, 30, 30], 'font-size:26px', name[0])
    element(made, [20, 50, 58, 60], 'font-size:58px', name[0])
    return made
  }
  // Two cards share a column: index 0 is at (146, 528), 1 at (146, 578) and 2 at (228, 528).
  const placeOf = (index: number) => ({ x: 146 + 82 * Math.floor(index / 2), y: 528 + 50 * (index % 2) })
  // The finished part of an animation, kept within 0 and 1. Frame 10 is 160 ms, so `share(10, 0,
  // 200)` is 0.8.
  const share = (frame: number, from: number, ms: number) => Math.min(1, Math.max(0, (frame * FRAME - from) / ms))
  const pose = ({ style }: HTMLElement, x: number, y: number, scale: number, alpha = 1) => {
    style.transform = `translate(${x}px,${y}px) scale(${scale})`
    style.opacity = `${alpha}`
  }
  let hand: HTMLElement[] = []
  let bomb: HTMLElement[] = []
  function explode(frame: number) {
    if (frame === 0) {
      const picture = `background:url("${cloud}") center/contain;will-change:transform,opacity`
      const clouds = [414, 650, 532].map((x) => element(felt, [x, 60, 300, 300], picture))
      bomb = [...clouds, ...BOMBS[0].split(' ').map((name, index) => card(name, 560 + 30 * index, 250))]
    }
    // Grows for a second, then fades out by 1140 ms, before the last of the 78 frames (77 * 16 =
    // 1232).
    for (const each of bomb) pose(each, 0, 0, 0.4 + 0.6 * share(frame, 0, 1000), 1 - share(frame, 1000, 140))
    for (const each of hand) pose(each, 41 * share(frame, 0, 150), 0, 1)
  }
  function deal(frame: number) {
    // The old cards must go before `hand` is replaced, or nothing would refer to them any more and
    // they would stay on the felt.
    if (frame === 0) for (const each of hand) each.remove()
    if (frame === 0) hand = HAND.split(' ').map((name, index) => card(name, placeOf(index).x, placeOf(index).y))
    for (const [index, each] of hand.entries()) {
      // Card 26 starts at 182 ms and lands at 382, within the 32 frames of the shorter deal.
      const way = share(frame, index * 7, 200)
      const { x, y } = placeOf(index)
      // At `way` 0 the offset cancels the card's own place, so all start from (638, 385).
      pose(each, (638 - x) * (1 - way), (385 - y) * (1 - way), 0.8 + 0.2 * way, way)
    }
  }
  return {
    deal,
    slide(frame) {
      for (const [index, { style }] of hand.entries())
        style.background = placeOf(index).x < slideAt(frame).x ? 'linear-gradient(#FFF3C9,#FFE39B)' : PAPER
    },
    'first bomb': explode,
    'next bomb': explode,
    tap() {
      hand[4]!.style.background = PAPER
    },
    'next deal': deal,
    rest: async () => {},
  }
}
