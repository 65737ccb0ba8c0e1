import type { ComponentDef } from '../ui/package'
import type { Component } from './component'
import type { Node } from './node'

/** Describes a tree of nodes, with the components of its root. */
export interface PrefabDef extends ComponentDef {
  /** Names of component classes, as passed to `registerComponent`. */
  components?: string[]
}

const classes = new Map<string, new () => Component>()

export function registerComponent(name: string, type: new () => Component): void {
  classes.set(name, type)
}

let build = (_def: ComponentDef): Node => {
  throw new Error('nothing is there that builds prefabs')
}

/** Sets the function that builds a prefab's nodes. The UI runtime passes its own. */
export function usePrefabBuilder(next: (def: ComponentDef) => Node): void {
  build = next
}

/** Builds the nodes of a prefab. The prefab's components begin to run when the returned node is added to the scene. */
export function instantiate(prefab: PrefabDef, name = ''): Node {
  const missing = prefab.components?.find((each) => !classes.has(each))
  if (missing) throw new Error(`no component class "${missing}"`)
  const node = build(prefab)
  if (name) node.name = name
  for (const each of prefab.components ?? []) node.addComponent(classes.get(each)!).name ||= each
  return node
}
