import type { Point } from '../../src/platform/base/geometry'
import type { Node } from '../../src/platform/engine/node'
import type { UiObject } from '../../src/platform/ui/object'
import type { World } from './world'

/** Something that a finger can reach. */
export interface Target extends Point {
  node: Node
  /** The screen that it belongs to. */
  screen: string
  /** The same each time that screen is opened. */
  key: string
}

const ID = 7

/** Where a thing is tried, as shares of its size: the middle of a mask lies under its window. */
const SPOTS = [
  [0.5, 0.5],
  [0.04, 0.1],
] as const
/** From there a drag leads anywhere, and a replay shows its result. */
const SLIDER_END = [0.999, 0.5] as const

const TEXTS = ['', '0', '123456', '99999999999999', '-1', 'abc123XYZ', '[b]<i>名字', '长'.repeat(300)]

const NONSENSE = /undefined|null|NaN|Infinity|\[object|\{\d\}|%[sd]/

const kindOf = (node: Node) => node.constructor.name

const answersTouches = (node: Node): boolean =>
  (node as UiObject).hearsClicks ||
  node.hasListener('click') ||
  node.hasListener('touchBegin') ||
  node.visual?.kind === 'input' ||
  ['button', 'slider', 'checkbox', 'radio', 'tab'].includes(node.access?.role ?? '') ||
  /^Ui(Button|Slider|List)$/.test(kindOf(node))

/** Finds what can be touched by looking at the screen, and knows nothing of what it is for. */
export class Finger {
  /** The classes of all that it has had before it. */
  readonly seen = new Set<string>()
  /** Texts that show a value which wasn't there. */
  readonly nonsense = new Set<string>()
  private readonly touches = new Map<string, number>()

  constructor(
    private readonly world: World,
    private readonly chance: () => number,
  ) {}

  /** From the bottom up. */
  targets(): Target[] {
    const found: Target[] = []
    const { covered } = this
    const walk = (node: Node, outer: string, path: string) => {
      if (!node.visible || covered.includes(node)) return
      const isScreen = kindOf(node).endsWith('Comp')
      if (isScreen) this.seen.add(kindOf(node))
      const [screen, key] = isScreen ? [kindOf(node), kindOf(node)] : [outer, path]
      const text = node.visual?.kind === 'text' ? (node as UiObject).text : ''
      if (NONSENSE.test(text)) this.nonsense.add(`${key} says: ${text}`)
      const spot = node.touchable && answersTouches(node) && this.spotOn(node)
      if (spot) found.push({ ...spot, node, screen, key: `${key}:${wordsOn(node)}` })
      for (const child of node.children) walk(child, screen, child.name ? `${key}.${child.name}` : key)
    }
    walk(this.world.app.stage.root, '', '')
    return found
  }

  /** What is new draws it; what is dull gets its turn when little of that is left. */
  choose(targets: readonly Target[], isDull: (target: Target) => boolean): Target | undefined {
    const lots = targets.map((target) => {
      const wish = isDull(target) ? 0.05 : 1 / (1 + (this.touches.get(target.key) ?? 0)) ** 3
      const alike = targets.filter(({ key }) => key === target.key).length
      return { target, lot: (-Math.log(1 - this.chance()) * alike) / wish }
    })
    const target = lots.sort((a, b) => a.lot - b.lot)[0]?.target
    if (target) this.touches.set(target.key, (this.touches.get(target.key) ?? 0) + 1)
    return target
  }

  tap({ x, y }: Point): void {
    const { touchBegin, touchEnd } = this.world.app.input
    touchBegin(ID, x, y)
    touchEnd(ID, x, y)
  }

  /** The screen goes on under it. */
  async drag({ x, y }: Point): Promise<void> {
    const { touchBegin, touchMove, touchEnd } = this.world.app.input
    const [dx, dy] = [this.chance() * 800 - 400, this.chance() * 600 - 300]
    touchBegin(ID, x, y)
    for (const share of [0.1, 0.5, 1]) {
      await this.world.run(60)
      touchMove(ID, x + dx * share, y + dy * share)
    }
    touchEnd(ID, x + dx, y + dy)
  }

  type({ node }: Target, known: readonly string[]): void {
    const texts = this.chance() < 0.5 ? known : TEXTS
    this.world.app.driver.type(node, texts[Math.floor(this.chance() * texts.length)]!, this.chance() < 0.3)
  }

  /** The screens below the lowest that is hit anywhere. Trying each of their buttons would take most of an evening. */
  private get covered(): readonly Node[] {
    const { stage, input, uiRoot } = this.world.app
    const { width, height } = stage.windowSize
    const screens = uiRoot()?.children ?? []
    const places = [0.01, 0.5, 0.99].map((share) => {
      const hit = input.hitTest(width * share, height * share)
      return screens.findIndex((screen) => screen === hit || screen.isAncestorOf(hit))
    })
    return screens.slice(0, Math.max(0, Math.min(...places)))
  }

  private spotOn(node: Node): Point | undefined {
    const { stage, input } = this.world.app
    const { width, height } = stage.windowSize
    const spots = kindOf(node) === 'UiSlider' ? [SLIDER_END, ...SPOTS] : SPOTS
    return spots
      .map(([x, y]) => node.localToGlobal(node.width * x, node.height * y))
      .find(({ x, y }) => {
        if (x < 0 || y < 0 || x > width || y > height) return false
        let hit = input.hitTest(x, y)
        // A list is dragged by its rows.
        while (hit && hit !== node && (kindOf(node) === 'UiList' || !answersTouches(hit))) hit = hit.parent
        return hit === node
      })
  }
}

/** Cards are all alike, and so are the seconds of a countdown. */
const wordsOn = (node: Node): string =>
  node.name === 'strip' ? '' : (node.access?.name || (node as UiObject).text || '').replace(/\d+/g, '').slice(0, 12)
