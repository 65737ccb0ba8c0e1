import { mountPage } from '../src/platform/dom/page'
import { Node } from '../src/platform/engine/node'
import { STAGE_EVENT, stage } from '../src/platform/engine/stage'
import type { Visual } from '../src/platform/engine/visual'

/** A full card table: what lies and what flies. The same things are built from nodes and from plain elements. */
const FLYING = 27
const PLAYED = 40
const OTHERS = 150

interface Thing {
  x: number
  y: number
  w: number
  h: number
  visual?: Visual
  parts?: Thing[]
}

const label = (text: string, size: number, color: string): Visual => ({
  kind: 'text',
  runs: [{ text }],
  style: { size, color, bold: true },
})

const card = (x: number, y: number, index: number): Thing => {
  const ink = index % 2 ? '#C4291F' : '#1B2226'
  const suit = '♥♠♦♣'[index % 4]!
  const face = {
    fill: 'linear-gradient(#FFFDF4, #F1E4C6)',
    radius: 10,
    line: '1px solid #B9A57C',
    shadow: '0 2px 4px rgba(0,0,0,.4)',
  }
  return {
    x,
    y,
    w: 100,
    h: 140,
    parts: [
      { x: 6, y: 8, w: 88, h: 122, visual: { kind: 'box', style: face } },
      { x: 13, y: 15, w: 40, h: 40, visual: label('A23456789JQK'[index % 12]!, 37, ink) },
      { x: 55, y: 18, w: 30, h: 30, visual: label(suit, 26, ink) },
      { x: 34, y: 60, w: 58, h: 60, visual: label(suit, 58, ink) },
    ],
  }
}

const other = (index: number): Thing => {
  const [x, y] = [(index % 15) * 90, Math.floor(index / 15) * 70]
  if (index % 3 === 0)
    return {
      x,
      y,
      w: 80,
      h: 48,
      visual: { kind: 'box', style: { fill: '#30201B', radius: 12, line: '1px solid #554' } },
    }
  return { x, y: y + 10, w: 80, h: 24, visual: label(`玩家${index}`, 17, '#BFCFC4') }
}

const flying = Array.from({ length: FLYING }, (_, i) => card(i * 44, 560, i))
const still = [
  ...Array.from({ length: OTHERS }, (_, i) => other(i)),
  ...Array.from({ length: PLAYED }, (_, i) => card(150 + (i % 20) * 50, 100 + Math.floor(i / 20) * 160, i)),
]

/** Where a flying thing is in a frame. */
const place = (index: number, frame: number) => ({
  x: 640 + Math.cos(frame / 30 + index) * 600,
  y: 320 + Math.sin(frame / 40 + index * 2) * 260,
  turn: frame % 360,
})

function buildNodes(): (frame: number) => void {
  const build = ({ x, y, w, h, visual, parts = [] }: Thing): Node => {
    const node = new Node()
    node.setPosition(x, y)
    node.setSize(w, h)
    if (visual) node.visual = visual
    for (const part of parts) node.addChild(build(part))
    return node
  }
  const table = new Node()
  for (const thing of still) table.addChild(build(thing))
  const movers = flying.map((thing) => table.addChild(build(thing)))
  for (const mover of movers) mover.setPivot(0.5, 0.5)
  stage.root.addChild(table)
  return (frame) =>
    movers.forEach((mover, index) => {
      const { x, y, turn } = place(index, frame)
      mover.setPosition(x, y)
      mover.rotation = turn
    })
}

function buildElements(): (frame: number) => void {
  const build = ({ x, y, w, h, visual, parts = [] }: Thing): HTMLElement => {
    const element = document.createElement('div')
    element.style.cssText = `position:absolute;left:0;top:0;box-sizing:border-box;width:${w}px;height:${h}px;transform:translate(${x}px,${y}px)`
    if (visual?.kind === 'box') {
      const { fill, radius, line, shadow = '' } = visual.style
      element.style.cssText += `;background:${fill};border-radius:${radius}px;border:${line};box-shadow:${shadow}`
    } else if (visual?.kind === 'text') {
      element.style.cssText += `;font:700 ${visual.style.size}px sans-serif;color:${visual.style.color}`
      element.textContent = visual.runs[0]!.text
    }
    element.append(...parts.map(build))
    return element
  }
  const movers = flying.map(build)
  for (const mover of movers) mover.style.willChange = 'transform'
  document.getElementById('stage')!.append(...still.map(build), ...movers)
  return (frame) =>
    movers.forEach((mover, index) => {
      const { x, y, turn } = place(index, frame)
      mover.style.transform = `translate(${x}px, ${y}px) rotate(${turn}deg)`
    })
}

const nextFrame = () => new Promise(requestAnimationFrame)

const withNodes = location.search !== '?plain'
let frame = 0
let move: ((frame: number) => void) | null = null

if (withNodes) {
  mountPage(stage.root, document.getElementById('stage')!)
  stage.on(STAGE_EVENT.update, () => move?.(frame++))
  stage.start()
} else {
  const run = () => {
    requestAnimationFrame(run)
    move?.(frame++)
  }
  run()
}

Object.assign(window, {
  /** Builds the table and waits until it is on screen. */
  async buildTable() {
    const moving = withNodes ? buildNodes() : buildElements()
    await nextFrame()
    await nextFrame()
    move = moving
  },
  /** Lets the cards fly and tells how long the frames took. */
  async fly(frames: number): Promise<number> {
    const start = performance.now()
    for (let i = 0; i < frames; i++) await nextFrame()
    return (performance.now() - start) / frames
  },
})
