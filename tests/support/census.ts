import type { Emitter } from '../../src/platform/base/emitter'
import type { Node } from '../../src/platform/engine/node'
import type { World } from './world'

/** How many nodes, listeners, timers and other things of each kind the app holds. */
export type Census = Map<string, number>

/** How often a count must have risen, without ever falling, to be taken for a leak. A cache stops growing sooner. */
const RISES = 3

const nameOf = (owner: unknown): string =>
  typeof owner === 'function'
    ? owner.name
    : `${(owner as Node | undefined)?.isDisposed ? 'disposed ' : ''}${owner?.constructor.name}`

/** Counts what the app holds. Reads private fields, so that the app needs no counters for this. */
export async function takeCensus(world: World): Promise<Census> {
  const { Emitter } = await import('../../src/platform/base/emitter')
  const { everythingMoving } = await import('../../src/platform/ui/frames')
  const { timer } = await import('../../src/framework/core/timer')
  const { FuiComp } = await import('../../src/framework/ui/fui-comp')
  const { FuiPackageManager } = await import('../../src/framework/ui/fui-package-manager')
  const { mvc, stage } = world.app
  const census: Census = new Map()
  const count = (kind: string, more = 1) => census.set(kind, (census.get(kind) ?? 0) + more)

  const walk = (node: Node, screen: string) => {
    count(`nodes in ${screen}`)
    for (const child of node.children) walk(child, /Comp$/.test(nameOf(child)) ? nameOf(child) : screen)
  }
  walk(stage.root, 'the scene')
  for (const screen of Reflect.get(FuiComp, 'attached')) count(`mounted ${nameOf(screen)}`)

  const emitters: Emitter[] = [stage]
  const { offAll } = Emitter.prototype
  Emitter.prototype.offAll = function () {
    emitters.push(this)
  }
  mvc.offAll(census)
  Emitter.prototype.offAll = offAll
  for (const emitter of emitters)
    for (const [event, list] of Reflect.get(emitter, 'lists'))
      for (const { owner } of list) count(`listeners to ${event} of ${nameOf(owner)}`)

  for (const entry of Reflect.get(timer, 'slots')) if (entry) count(`timers of ${nameOf(entry.caller)}`)
  for (const ms of world.timeOuts) count(`time-outs of ${ms > 600_000 ? 'hours' : ms}`)
  for (const each of everythingMoving()) if (!each.done) count(`movements of ${nameOf(Reflect.get(each, 'target'))}`)
  for (const [name, users] of Reflect.get(FuiPackageManager, 'users')) count(`users of the package ${name}`, users)
  return census
}

/** Finds leaks by comparing censuses that were taken in the same place, one after the other. */
export function leaksIn(censuses: readonly Census[]): string[] {
  return [...(censuses.at(-1)?.keys() ?? [])].flatMap((kind) => {
    const counts = censuses.map((census) => census.get(kind) ?? 0)
    const steps = counts.slice(1).map((count, index) => Math.sign(count - counts[index]!))
    const grows = !steps.includes(-1) && steps.filter((step) => step > 0).length >= RISES
    return grows || kind.includes(' disposed ') ? [`left behind: ${kind}: ${counts}`] : []
  })
}
