import type { Point } from '../../src/platform/base/geometry'
import type { Node } from '../../src/platform/engine/node'
import type { UiObject } from '../../src/platform/ui/object'
import type { World } from './world'

/** A node that a finger can touch, and the point where it is touched. */
export interface Target extends Point {
  node: Node
  /** The class of the screen on which the node lies. */
  screen: string
  /** Identifies the node. The key is the same each time the screen is opened. */
  key: string
}

const ID = 7

/**
 * The points at which a node is touched, as shares of its size. The second is for a mask, whose middle lies under its
 * window.
 */
const SPOTS = [
  [0.5, 0.5],
  [0.04, 0.1],
] as const
/** The end of a slider, where it is touched first: there a replay shows the result of its hand. */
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

/** Finds and touches whatever can be touched, without knowing what it is for. */
export class Finger {
  /** The classes of all screens that have been shown. */
  readonly seen = new Set<string>()
  /** Texts that were shown with a missing value, such as "undefined" or "NaN". */
  readonly nonsense = new Set<string>()
  /** How often each target has been chosen, by its key. */
  private readonly touches = new Map<string, number>()

  constructor(
    private readonly world: World,
    private readonly chance: () => number,
  ) {}

  /** All that can be touched at this moment, from the bottom up. */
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

  /**
   * Chooses a target by lot. Those that have been chosen often are unlikely, and so are those for which `isDull` holds.
   */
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

  /** Drags a finger from a point in any direction, while the app goes on. */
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

  /**
   * The screens that lie wholly under others. They are left out, because trying each of their buttons would take most
   * of an evening.
   */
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
        // A touch on a row counts as one on its list, because a list is dragged by its rows.
        while (hit && hit !== node && (kindOf(node) === 'UiList' || !answersTouches(hit))) hit = hit.parent
        return hit === node
      })
  }
}

/**
 * The words on a node, for its key. Without digits and the names of cards, or each second of a countdown and each card
 * would count as a new target.
 */
const wordsOn = (node: Node): string =>
  node.name === 'strip' ? '' : (node.access?.name || (node as UiObject).text || '').replace(/\d+/g, '').slice(0, 12)
