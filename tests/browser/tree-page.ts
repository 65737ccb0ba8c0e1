import { seeded } from '../../src/platform/base/random'
import { owners } from '../../src/platform/dom/owners'
import { mountPage } from '../../src/platform/dom/page'
import { Node } from '../../src/platform/engine/node'
import { STAGE_EVENT, stage } from '../../src/platform/engine/stage'
import type { Visual } from '../../src/platform/engine/visual'

/** Changes the tree at random and reports where the page shows something else. */

const FRAMES = 120
const random = seeded(5)
const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]!
const { root } = stage
const nodes: Node[] = []
const parents = (child: Node) =>
  [root, ...nodes].filter(
    (node) => (node === root || root.isAncestorOf(node)) && node !== child && !child.isAncestorOf(node),
  )

const broken: Visual = {
  kind: 'box',
  style: {
    get fill(): string {
      throw new Error('this box cannot be drawn')
    },
  },
}

const changes: ((node: Node) => void)[] = [
  (node) => (node.visible = !node.visible),
  (node) => (node.visible = !node.visible),
  (node) => (node.x = Math.floor(random() * 500)),
  (node) => (node.visual = { kind: 'text', runs: [{ text: `${random()}` }], style: {} }),
  (node) => (node.visual = null),
  (node) => (node.visual = broken),
  (node) => node.parent?.setChildIndex(node, Math.floor(random() * 5)),
  (node) => pick(parents(node)).addChildAt(node, Math.floor(random() * 5)),
  (node) => random() < 0.2 && node.removeFromParent(),
]

function change(): void {
  const made = new Node(`${nodes.length}`)
  made.visible = random() < 0.5
  if (nodes.length < 100) nodes.push(pick(parents(made)).addChild(made))
  for (let i = 0; i < 8; i++) pick(changes)(pick(nodes))
}

const words = ({ visual }: Node) => (visual?.kind === 'text' ? visual.runs[0]!.text : '')

const inTree = (node: Node): string =>
  `${node.name} at ${node.x} ${words(node)}(${node.children.filter((child) => child.visible).map(inTree)})`

function onPage(element: HTMLElement): string {
  const children = [...element.children].filter((child): child is HTMLElement => owners.has(child))
  const { left, transform } = element.style
  const x = Number.parseFloat(transform.replace('translate(', '') || left || '0')
  const own = [...element.childNodes].filter((part) => !children.includes(part as HTMLElement))
  const text = own.map((part) => part.textContent).join('')
  return `${owners.get(element)!.name} at ${x} ${text}(${children.filter((child) => !child.hidden).map(onPage)})`
}

mountPage(root, document.getElementById('stage')!)
const faults: string[] = []
let frame = 0
stage.on(STAGE_EVENT.update, change)
stage.on(STAGE_EVENT.draw, () =>
  queueMicrotask(() => {
    const [wanted, found] = [inTree(root), onPage(document.querySelector<HTMLElement>('#stage > div')!)]
    if (wanted !== found) faults.push(`frame ${frame}: ${found} instead of ${wanted}`)
    if (++frame < FRAMES) return
    stage.stop()
    Object.assign(window, { faults })
  }),
)
stage.start()
