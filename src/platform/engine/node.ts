import { Emitter, type Listener } from '../base/emitter'
import type { Point, Rect } from '../base/geometry'
import type { Component } from './component'
import { componentAdded, componentRemoved, nodeAdded } from './lifecycle'
import type { Visual } from './visual'

/** What the renderer has to look at again. */
export const CHANGE = { place: 1, visual: 2, children: 4, access: 8 } as const

/** Who keeps the page in step hears of every change; without a page nobody listens and nothing is kept. */
export interface TreeWatcher {
  changed(node: Node, what: number): void
}

let watcher: TreeWatcher | null = null

export function watchTree(next: TreeWatcher | null): void {
  watcher = next
}

/** What assistive tools and tests call a node, as in a button "确定". Without a name it goes by the words in it. */
export interface Access {
  role: string
  name: string
  checked?: boolean
}

type ComponentClass<T extends Component = Component> = new () => T

/**
 * One thing on screen, or a place for others. x and y lead right and down from the parent's top left
 * corner to this node's own, or to its pivot when the pivot is the anchor. Scale and rotation turn
 * around the pivot.
 */
export class Node {
  name = ''
  /** Free for whoever uses the node. */
  data: unknown = undefined
  /** Whether touches reach it and its children. */
  touchable = true

  private parentNode: Node | null = null
  private readonly childNodes: Node[] = []
  private readonly componentList: Component[] = []
  /** Most nodes are never listened to. */
  private emitter: Emitter | null = null
  private disposed = false

  private left = 0
  private top = 0
  private wide = 0
  private high = 0
  private scaleH = 1
  private scaleV = 1
  private turn = 0
  private opacity = 1
  private shown = true
  private gray = false
  private cut = false
  private order = 0
  private pivotH = 0
  private pivotV = 0
  private anchored = false
  private picture: Visual | null = null
  private accessRole: Access | null = null
  private mobile = false

  constructor(name = '') {
    this.name = name
  }

  /** The engine's node behind an object on screen: one tree, so it is the object itself. */
  get node(): Node {
    return this
  }

  // Place and looks

  get x(): number {
    return this.left
  }
  set x(value: number) {
    this.setPosition(value, this.top)
  }
  get y(): number {
    return this.top
  }
  set y(value: number) {
    this.setPosition(this.left, value)
  }
  setPosition(x: number, y: number): void {
    if (x === this.left && y === this.top) return
    this.left = x
    this.top = y
    this.changed(CHANGE.place)
    this.onPlaced()
  }

  get width(): number {
    return this.wide
  }
  set width(value: number) {
    this.setSize(value, this.high)
  }
  get height(): number {
    return this.high
  }
  set height(value: number) {
    this.setSize(this.wide, value)
  }
  setSize(width: number, height: number): void {
    if (width === this.wide && height === this.high) return
    const before = { width: this.wide, height: this.high }
    this.wide = width
    this.high = height
    this.changed(CHANGE.place)
    this.onResized(before.width, before.height)
  }

  get scaleX(): number {
    return this.scaleH
  }
  set scaleX(value: number) {
    this.setScale(value, this.scaleV)
  }
  get scaleY(): number {
    return this.scaleV
  }
  set scaleY(value: number) {
    this.setScale(this.scaleH, value)
  }
  setScale(x: number, y = x): void {
    if (x === this.scaleH && y === this.scaleV) return
    this.scaleH = x
    this.scaleV = y
    this.changed(CHANGE.place)
  }

  /** Both directions at once. */
  get scale(): number {
    return this.scaleH
  }
  set scale(value: number) {
    this.setScale(value, value)
  }

  /** Degrees, clockwise. */
  get rotation(): number {
    return this.turn
  }
  set rotation(value: number) {
    if (value === this.turn) return
    this.turn = value
    this.changed(CHANGE.place)
  }

  /** 0 to 1; holds for the children too. */
  get alpha(): number {
    return this.opacity
  }
  set alpha(value: number) {
    if (value === this.opacity) return
    this.opacity = value
    this.changed(CHANGE.place)
  }

  get visible(): boolean {
    return this.shown
  }
  set visible(value: boolean) {
    if (value === this.shown) return
    this.shown = value
    this.changed(CHANGE.place)
    this.onShown()
  }

  get grayed(): boolean {
    return this.gray
  }
  set grayed(value: boolean) {
    if (value === this.gray) return
    this.gray = value
    this.changed(CHANGE.place)
  }
  /** Whether it is drawn without colours. Those that have looks of their own for being off are not. */
  get faded(): boolean {
    return this.gray
  }

  /** Whether children are cut at this node's edges. */
  get clipped(): boolean {
    return this.cut
  }
  set clipped(value: boolean) {
    if (value === this.cut) return
    this.cut = value
    this.changed(CHANGE.place)
  }

  get pivotX(): number {
    return this.pivotH
  }
  get pivotY(): number {
    return this.pivotV
  }
  get pivotAsAnchor(): boolean {
    return this.anchored
  }
  /** Shares of the size, 0 to 1. x and y keep their values; as an anchor the pivot is what they name. */
  setPivot(x: number, y: number, asAnchor = false): void {
    if (x === this.pivotH && y === this.pivotV && asAnchor === this.anchored) return
    this.pivotH = x
    this.pivotV = y
    this.anchored = asAnchor
    this.changed(CHANGE.place)
  }

  get visual(): Visual | null {
    return this.picture
  }
  set visual(value: Visual | null) {
    if (value === this.picture) return
    this.picture = value
    this.changed(CHANGE.visual)
  }

  /** Whether it has been said to move, which the renderer prepares for. */
  get moves(): boolean {
    return this.mobile
  }
  willMove(): void {
    if (this.mobile) return
    this.mobile = true
    this.changed(CHANGE.place)
  }

  get access(): Access | null {
    return this.accessRole
  }
  set access(value: Access | null) {
    this.accessRole = value
    this.changed(CHANGE.access)
  }

  // Tree

  get parent(): Node | null {
    return this.parentNode
  }
  get children(): readonly Node[] {
    return this.childNodes
  }
  get numChildren(): number {
    return this.childNodes.length
  }
  get isDisposed(): boolean {
    return this.disposed
  }

  /** Children with a higher order always stand above those with a lower one. */
  get sortingOrder(): number {
    return this.order
  }
  set sortingOrder(value: number) {
    if (value === this.order) return
    this.order = value
    this.parentNode?.place(this, this.parentNode.childNodes.length)
  }

  /** Adds on top; a child that is here already moves to the top. */
  addChild<T extends Node>(child: T): T {
    return this.addChildAt(child, this.childNodes.length)
  }

  /** An index beyond the end means the end. */
  addChildAt<T extends Node>(child: T, index: number): T {
    if (child === (this as Node) || child.isAncestorOf(this))
      throw new Error(`${child.name || 'node'} can't stand inside itself`)
    if (child.disposed) throw new Error(`${child.name || 'node'} is disposed`)
    const moved = child.parentNode !== this
    if (moved) {
      child.removeFromParent()
      child.parentNode = this
    }
    this.place(child, index)
    if (moved) {
      child.onAdded()
      nodeAdded(child)
    }
    return child
  }

  /** Takes the child out without disposing it. */
  removeChild<T extends Node>(child: T, dispose = false): T {
    const index = this.childNodes.indexOf(child)
    if (index >= 0) {
      this.childNodes.splice(index, 1)
      child.parentNode = null
      this.changed(CHANGE.children)
      child.onRemoved()
    }
    if (dispose) child.dispose()
    return child
  }

  removeChildren(dispose = false): void {
    for (const child of [...this.childNodes]) this.removeChild(child, dispose)
  }

  removeFromParent(): void {
    this.parentNode?.removeChild(this)
  }

  /** The child of that name, or null: a missing child is normal. */
  getChild(name: string): Node | null {
    return this.childNodes.find((child) => child.name === name) ?? null
  }

  getChildAt(index: number): Node | null {
    return this.childNodes[index] ?? null
  }

  getChildIndex(child: Node): number {
    return this.childNodes.indexOf(child)
  }

  setChildIndex(child: Node, index: number): void {
    if (child.parentNode === this) this.place(child, index)
  }

  isAncestorOf(node: Node | null): boolean {
    for (let at = node?.parentNode ?? null; at; at = at.parentNode) if (at === this) return true
    return false
  }

  private place(child: Node, index: number): void {
    const { childNodes } = this
    const old = childNodes.indexOf(child)
    if (old >= 0) childNodes.splice(old, 1)
    let low = 0
    while (low < childNodes.length && childNodes[low]!.order < child.order) low++
    let high = low
    while (high < childNodes.length && childNodes[high]!.order === child.order) high++
    const at = Math.min(Math.max(index, low), high)
    childNodes.splice(at, 0, child)
    if (at !== old) this.changed(CHANGE.children)
  }

  /** Leaves the parent, takes the children and components along, and falls silent. */
  dispose(): void {
    if (this.disposed) return
    this.disposed = true
    this.removeFromParent()
    for (const child of [...this.childNodes]) child.dispose()
    for (const component of [...this.componentList]) this.removeComponent(component)
    this.onDisposed()
    this.emitter?.clear()
  }

  // Components

  get components(): readonly Component[] {
    return this.componentList
  }

  addComponent<T extends Component>(type: ComponentClass<T>): T {
    const component = new type()
    component.node = this
    this.componentList.push(component)
    componentAdded(component)
    return component
  }

  /** Ends the component; the node stays. */
  removeComponent(component: Component): void {
    const index = this.componentList.indexOf(component)
    if (index < 0) return
    this.componentList.splice(index, 1)
    componentRemoved(component)
  }

  getComponent<T extends Component>(which: ComponentClass<T> | string): T | null {
    const found = this.componentList.find((c) => (typeof which === 'string' ? c.name === which : c instanceof which))
    return (found as T | undefined) ?? null
  }

  // Coordinates

  /** From this node's own space to its parent's. */
  toParent(point: Point): Point {
    const px = this.pivotH * this.wide
    const py = this.pivotV * this.high
    const x = (point.x - px) * this.scaleH
    const y = (point.y - py) * this.scaleV
    const angle = (this.turn * Math.PI) / 180
    const cos = Math.cos(angle)
    const sin = Math.sin(angle)
    const origin = this.origin()
    return { x: origin.x + px + x * cos - y * sin, y: origin.y + py + x * sin + y * cos }
  }

  fromParent(point: Point): Point {
    const px = this.pivotH * this.wide
    const py = this.pivotV * this.high
    const origin = this.origin()
    const x = point.x - origin.x - px
    const y = point.y - origin.y - py
    const angle = (-this.turn * Math.PI) / 180
    const cos = Math.cos(angle)
    const sin = Math.sin(angle)
    return { x: (x * cos - y * sin) / (this.scaleH || 1e-9) + px, y: (x * sin + y * cos) / (this.scaleV || 1e-9) + py }
  }

  /** From this node's own space to that of the window. */
  localToGlobal(x = 0, y = 0): Point {
    let point = { x, y }
    for (let at: Node | null = this; at; at = at.parentNode) point = at.toParent(point)
    return point
  }

  globalToLocal(x = 0, y = 0): Point {
    const outer = this.parentNode ? this.parentNode.globalToLocal(x, y) : { x, y }
    return this.fromParent(outer)
  }

  /** The upright rectangle around a rectangle of this node, in another node's space. */
  rectIn(target: Node, rect: Rect = { x: 0, y: 0, width: this.wide, height: this.high }): Rect {
    const corners = [
      [rect.x, rect.y],
      [rect.x + rect.width, rect.y],
      [rect.x, rect.y + rect.height],
      [rect.x + rect.width, rect.y + rect.height],
    ].map(([x, y]) => {
      const global = this.localToGlobal(x, y)
      return target.globalToLocal(global.x, global.y)
    })
    const xs = corners.map((c) => c.x)
    const ys = corners.map((c) => c.y)
    const x = Math.min(...xs)
    const y = Math.min(...ys)
    return { x, y, width: Math.max(...xs) - x, height: Math.max(...ys) - y }
  }

  /** The top left corner in the parent, before scale and rotation. */
  origin(): Point {
    return this.anchored
      ? { x: this.left - this.pivotH * this.wide, y: this.top - this.pivotV * this.high }
      : { x: this.left, y: this.top }
  }

  // Events

  on(name: string, listener: Listener, owner?: unknown): void {
    this.emitter ??= new Emitter()
    this.emitter.on(name, listener, owner)
  }
  once(name: string, listener: Listener, owner?: unknown): void {
    this.emitter ??= new Emitter()
    this.emitter.once(name, listener, owner)
  }
  off(name: string, listener: Listener, owner?: unknown): void {
    this.emitter?.off(name, listener, owner)
  }
  offAll(owner: unknown): void {
    this.emitter?.offAll(owner)
  }
  hasListener(name: string): boolean {
    return this.emitter?.has(name) ?? false
  }
  emit(name: string, ...args: unknown[]): void {
    this.emitter?.emit(name, ...args)
  }

  // For derived classes

  protected changed(what: number): void {
    watcher?.changed(this, what)
  }
  protected onPlaced(): void {
    this.emit('moved')
  }
  protected onResized(_oldWidth: number, _oldHeight: number): void {
    this.emit('resized')
  }
  protected onShown(): void {}
  protected onAdded(): void {}
  protected onRemoved(): void {}
  protected onDisposed(): void {}
}
