import { guarded } from '../base/errors'
import type { Component } from './component'
import type { Node } from './node'
import { unscheduleAll } from './scheduler'

/** Which methods of a component have already been called. `over`: the component was removed. */
interface Life {
  component: Component
  loaded: boolean
  started: boolean
  active: boolean
  over: boolean
}

const lives = new Map<Component, Life>()
let scene: Node | null = null

/** Sets the root of the scene. Components run only while their node is in this tree. */
export function setScene(root: Node): void {
  scene = root
}

export function componentAdded(component: Component): void {
  const life = { component, loaded: false, started: false, active: false, over: false }
  lives.set(component, life)
  refresh(life)
}

/**
 * Activates the components of this node and its descendants if the node is in the scene. This function is called for
 * every node that is added anywhere, so it returns early if there is nothing to activate.
 */
export function nodeAdded(node: Node): void {
  if (lives.size === 0 || !isAlive(node)) return
  for (const life of [...lives.values()]) {
    const home = life.component.node
    if (!life.active && (home === node || node.isAncestorOf(home))) refresh(life)
  }
}

export function componentRemoved(component: Component): void {
  const life = lives.get(component)
  if (!life) return
  lives.delete(component)
  life.over = true
  unscheduleAll(component)
  if (life.active) call(life, 'onDisable')
  call(life, 'onDestroy')
}

/** Runs one frame of all components. A component that is added during the frame starts with the next one. */
export function runFrame(seconds: number, betweenUpdates: () => void): void {
  const present = [...lives.values()]
  for (const life of present) refresh(life)
  for (const life of present) {
    if (!life.active || life.started || life.over) continue
    life.started = true
    call(life, 'start')
  }
  const each = (hook: 'update' | 'lateUpdate') => {
    for (const life of present) if (life.active && life.started && !life.over) call(life, hook, seconds)
  }
  each('update')
  betweenUpdates()
  each('lateUpdate')
}

const isAlive = (node: Node) => !!scene && (node === scene || scene.isAncestorOf(node))

function refresh(life: Life): void {
  if (life.over) return
  const alive = isAlive(life.component.node)
  if (alive && !life.loaded) {
    life.loaded = true
    call(life, 'onLoad')
  }
  const active = alive && life.component.enabled
  if (active === life.active || life.over) return
  life.active = active
  call(life, active ? 'onEnable' : 'onDisable')
}

type Hook = 'onLoad' | 'start' | 'onEnable' | 'onDisable' | 'update' | 'lateUpdate' | 'onDestroy'

function call({ component }: Life, hook: Hook, seconds = 0): void {
  if (component[hook]) guarded(`${component.name || 'component'} ${hook}`, () => component[hook]?.(seconds))
}
