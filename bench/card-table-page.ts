import { cardPictures, handCard, label, playedCard } from '../assets/kit'
import { loadNumerals } from '../assets/kit/font'
import { mountPage } from '../src/platform/dom/page'
import { useAssets } from '../src/platform/engine/assets'
import { STAGE_EVENT, stage } from '../src/platform/engine/stage'
import { bundledAssets } from '../src/platform/host/bundled-assets'
import { addPackage, buildComponent, createObject } from '../src/platform/ui/factory'
import type { ChildDef } from '../src/platform/ui/package'
import { ensureUiRoot } from '../src/platform/ui/root'

/** A full card table: what lies and what flies. Built from the kit's cards, or from as few plain elements as show the like. */
const FLYING = 27
const PLAYED = 40
const OTHERS = 150

const flyingAt = (index: number) => ({ x: index * 44, y: 560 })
const playedAt = (index: number) => ({ x: 150 + (index % 20) * 50, y: 100 + Math.floor(index / 20) * 160 })
const otherAt = (index: number) => ({ x: (index % 15) * 90, y: Math.floor(index / 15) * 70 })

/** Where a flying card is in a frame. */
const place = (index: number, frame: number) => ({
  x: 640 + Math.cos(frame / 30 + index) * 600,
  y: 320 + Math.sin(frame / 40 + index * 2) * 260,
  turn: frame % 360,
})

const face = (index: number) => ({ suit: [48, 64, 16, 32][index % 4]!, rank: (index % 13) + 1 })

function buildCards(): (frame: number) => void {
  const table = ensureUiRoot()
  const others = Array.from({ length: OTHERS }, (_, index): ChildDef => {
    const at = otherAt(index)
    if (index % 3) return label(`玩家${index}`, { x: at.x, y: at.y + 10, w: 80, h: 24, size: 17, color: '#BFCFC4' })
    return { kind: 'box', ...at, w: 80, h: 48, style: { fill: '#30201B', radius: 12, line: '1px solid #554' } }
  })
  table.addChild(buildComponent({ type: 'component', w: 1364, h: 768, children: others }))
  const card = (item: string, index: number, { x, y }: { x: number; y: number }) => {
    const made = createObject('gCard', item)
    const { suit, rank } = face(index)
    const set = (loader: string, picture: string) => (made.getChild(loader)!.icon = `ui://gCard/${picture}`)
    set('loader_value', `${suit === 16 || suit === 48 ? 'r' : 'b'}${rank}`)
    set('loader_flower_small', `${suit}`)
    set('loader_flower_big', `${suit}`)
    made.setPosition(x, y)
    return table.addChild(made)
  }
  for (let i = 0; i < PLAYED; i++) card('OutCardNodeComp', i, playedAt(i))
  const movers = Array.from({ length: FLYING }, (_, i) => card('HandCardNodeComp', i, flyingAt(i)))
  for (const mover of movers) mover.setPivot(0.5, 0.5)
  return (frame) =>
    movers.forEach((mover, index) => {
      const { x, y, turn } = place(index, frame)
      mover.setPosition(x, y)
      mover.rotation = turn
    })
}

function buildElements(): (frame: number) => void {
  const element = (x: number, y: number, w: number, h: number, style: string, text = '') => {
    const made = document.createElement('div')
    made.style.cssText = `position:absolute;left:${x}px;top:${y}px;box-sizing:border-box;width:${w}px;height:${h}px;${style}`
    made.textContent = text
    return made
  }
  const letters = (size: number, color: string) => `font:700 ${size}px sans-serif;color:${color}`
  const card = ({ x, y }: { x: number; y: number }, index: number) => {
    const { suit, rank } = face(index)
    const sign = { 16: '♦', 32: '♣', 48: '♥', 64: '♠' }[suit]
    const ink = suit === 16 || suit === 48 ? '#C4291F' : '#1B2226'
    const paper =
      'background:linear-gradient(#FFFDF4,#F1E4C6);border-radius:10px;border:1px solid #B9A57C;box-shadow:0 2px 4px rgba(0,0,0,.4)'
    const made = element(x, y, 100, 140, '')
    made.append(
      element(6, 8, 88, 122, paper),
      element(13, 15, 40, 40, letters(37, ink), `${rank}`),
      element(55, 18, 30, 30, letters(26, ink), sign),
      element(34, 60, 58, 60, letters(58, ink), sign),
    )
    return made
  }
  const others = Array.from({ length: OTHERS }, (_, index) => {
    const { x, y } = otherAt(index)
    return index % 3
      ? element(x, y + 10, 80, 24, letters(17, '#BFCFC4'), `玩家${index}`)
      : element(x, y, 80, 48, 'background:#30201B;border-radius:12px;border:1px solid #554')
  })
  const played = Array.from({ length: PLAYED }, (_, i) => card(playedAt(i), i))
  const movers = Array.from({ length: FLYING }, (_, i) => card({ x: 0, y: 0 }, i))
  for (const mover of movers) mover.style.willChange = 'transform'
  const move = (frame: number) =>
    movers.forEach((mover, index) => {
      const { x, y, turn } = place(index, frame)
      mover.style.transform = `translate(${x}px, ${y}px) rotate(${turn}deg)`
    })
  move(0)
  document.getElementById('stage')!.append(...others, ...played, ...movers)
  return move
}

const nextFrame = () => new Promise(requestAnimationFrame)

const withKit = location.search !== '?plain'
let frame = 0
let move: ((frame: number) => void) | null = null

if (withKit) {
  await loadNumerals()
  useAssets(bundledAssets)
  addPackage({
    name: 'gCard',
    items: { ...cardPictures, HandCardNodeComp: handCard(), OutCardNodeComp: playedCard() },
  })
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
    const moving = withKit ? buildCards() : buildElements()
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
