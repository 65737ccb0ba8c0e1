import { Emitter, type Listener } from '../base/emitter'
import type { Point, Rect } from '../base/geometry'
import type { Component } from './component'
import { componentAdded, componentRemoved, nodeAdded } from './lifecycle'
import type { Visual } from './visual'

/** Flags for what has changed on a node, so that the renderer updates only the changed parts. */
export const CHANGE = { place: 1, visual: 2, children: 4, access: 8 } as const

/** The methods of the renderer that nodes call when they change. Without a page there is no renderer. */
export interface TreeWatcher {
  changed(node: Node, what: number): void
}

let watcher: TreeWatcher | null = null

export function watchTree(next: TreeWatcher | null): void {
  watcher = next
}

/**
 * The role and name of a node for assistive tools and tests, as in a button "确定". If `name` is "", the node's text is
 * used as its name.
 */
export interface Access {
  role: string
  name: string
  checked?: boolean
}

type ComponentClass<T extends Component = Component> = new () => T

/**
 * One thing on screen, or a group of things. `x` and `y` are the position of the node's top left corner in its parent.
 * If `setPivot` was called with `asAnchor`, `x` and `y` are the position of the node's pivot instead. The node is
 * scaled and rotated around its pivot.
 */
export class Node {
  name = ''
  /** Anything that other code wants to keep with the node. */
  data: unknown = undefined
  /** Whether touches reach the node and its children. */
  touchable = true

  private parentNode: Node | null = null
  private readonly childNodes: Node[] = []
  private readonly componentList: Component[] = []
  /** Null until somebody listens, because most nodes never have a listener. */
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

  /** The node itself. Callers ask a UI object for its engine node, and here both are the same object. */
  get node(): Node {
    return this
  }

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

  /** The scale in both directions at once. */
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

  /** 0 (invisible) to 1. The children fade with the node. */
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
  /**
   * Whether the node is drawn without colours. A button that has a look of its own for "disabled" keeps its colours.
   */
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
  /**
   * Sets the point around which the node is scaled and rotated, as shares of its size, 0 to 1. With `asAnchor`, the
   * node's `x` and `y` are the position of this point instead of the top left corner. `x` and `y` keep their values, so
   * the node may move.
   */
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

  /**
   * Whether `willMove` was called. The renderer then lets the browser draw the node on a layer of its own, so that it
   * moves smoothly.
   */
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

  /** Adds the child on top. A child that is already in this node moves to the top. */
  addChild<T extends Node>(child: T): T {
    return this.addChildAt(child, this.childNodes.length)
  }

  /** Adds the child at this index, or at the end if the index is too large. */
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

  /** Takes the child out of the node. The child can be added again, unless `dispose` is true. */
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

  /** Null if the node has no child with this name. */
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

  /** Ends the node for good, with its children, components and listeners. */
  dispose(): void {
    if (this.disposed) return
    this.disposed = true
    this.removeFromParent()
    for (const child of [...this.childNodes]) child.dispose()
    for (const component of [...this.componentList]) this.removeComponent(component)
    this.onDisposed()
    this.emitter?.clear()
  }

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

  /** Removes the component from the node for good. */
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

  /** Converts a point from this node's coordinates to its parent's. */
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

  /** Converts a point from this node's coordinates to the window's. */
  localToGlobal(x = 0, y = 0): Point {
    let point = { x, y }
    for (let at: Node | null = this; at; at = at.parentNode) point = at.toParent(point)
    return point
  }

  globalToLocal(x = 0, y = 0): Point {
    const outer = this.parentNode ? this.parentNode.globalToLocal(x, y) : { x, y }
    return this.fromParent(outer)
  }

  /**
   * Converts a rectangle from this node's coordinates to those of `target`. If the rectangle is rotated there, the
   * result is the smallest upright rectangle around it.
   */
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

  /** The node's top left corner in its parent, before scale and rotation. */
  origin(): Point {
    return this.anchored
      ? { x: this.left - this.pivotH * this.wide, y: this.top - this.pivotV * this.high }
      : { x: this.left, y: this.top }
  }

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
