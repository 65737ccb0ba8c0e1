import type { Point, Size } from '../base/geometry'
import type { Node } from '../engine/node'
import { UiButton } from './button'
import { UiComponent } from './component'
import { ItemPool, type ItemSource } from './item-pool'
import { type ItemKeeper, ListContent } from './list-content'
import { arrange, type ListArrangement } from './list-layout'
import { HIDDEN, type UiObject } from './object'
import type { ListDef } from './package'
import { findItem } from './packages'
import { Scroller } from './scroller'
import type { TouchPhase, UiTouch } from './touch'

/** Seconds that scrolling by code takes when it is animated. */
const SCROLL = 0.3

/**
 * Items in columns, rows or pages. Methods for children, such as `getChild` and `numChildren`, work on the items. Sends
 * 'itemClick' (item, index, touch), 'scroll' and 'scrollEnd'.
 */
export class UiList extends UiComponent implements ItemKeeper {
  /** The component from which items are built, unless `addItem` is given another. */
  itemSource: ItemSource = ''
  /** Fills an item. Setting `numItems` calls it for every item that is built. */
  itemRenderer: ((index: number, item: UiComponent) => void) | null = null
  /** What a click does to the selection. */
  select: NonNullable<ListDef['select']> = 'single'
  readonly scroller: Scroller

  private isChoice = false
  private readonly content: ListContent
  private readonly pool = new ItemPool()
  private readonly selection = new Set<number>()
  private arrangement: ListArrangement = { layout: 'column', gap: [0, 0], align: 'left', valign: 'top' }
  private busy = false

  /** Whether the list is virtual, which means that it builds only the items in sight. */
  private sparse = false
  /** The number of all items, built or not. */
  private count = 0
  private places: Point[] = []
  /** The items that are built, by index. */
  private readonly inSight = new Map<number, UiComponent>()
  /** The sizes of filled items, by index, if they differ from the size in the package. */
  private readonly measuredSizes = new Map<number, Size>()

  constructor() {
    super()
    this.content = new ListContent(this)
    this.scroller = new Scroller(this, this.content)
    super.addChildAt(this.content, 0)
  }

  setUp(def: ListDef): void {
    const { layout = 'column', gap = 0, align = 'left', valign = 'top' } = def
    const sideways = layout === 'row' || layout === 'wrapColumns' || layout === 'paged'
    const scroll = def.scroll ?? (def.virtual || layout === 'paged' ? (sideways ? 'horizontal' : 'vertical') : 'none')
    this.arrangement = { layout, gap: typeof gap === 'number' ? [gap, gap] : gap, align, valign }
    this.itemSource = def.item ?? ''
    this.select = def.select ?? 'single'
    this.isChoice = def.choice ?? false
    this.scrollsBy(scroll)
    if (def.virtual) this.virtual = true
    this.together(() => {
      for (const { name, title, icon, src, start } of def.items ?? []) {
        const item = this.addItem(src)
        if (name) item.name = name
        if (title !== undefined) item.title = title
        if (icon !== undefined) item.icon = icon
        for (const controller in start) item.setPage(controller, start[controller]!)
      }
    })
  }

  scrollsBy(scroll: NonNullable<ListDef['scroll']>): void {
    this.scroller.horizontal = scroll === 'horizontal' || scroll === 'both'
    this.scroller.vertical = scroll === 'vertical' || scroll === 'both'
    this.scroller.paged = this.arrangement.layout === 'paged'
    this.clipped = this.opaque = scroll !== 'none'
  }

  get virtual(): boolean {
    return this.sparse
  }
  set virtual(value: boolean) {
    if (value === this.sparse) return
    this.removeItems()
    this.sparse = value
    if (value) this.on('scroll', this.showItemsInSight, this)
    else this.off('scroll', this.showItemsInSight, this)
  }

  get layout(): ListArrangement['layout'] {
    return this.arrangement.layout
  }
  set layout(layout: ListArrangement['layout']) {
    this.rearrange({ layout })
  }
  rearrange(values: Partial<ListArrangement>): void {
    this.arrangement = { ...this.arrangement, ...values }
    this.refreshLayout()
  }

  /** The items in their order. A virtual list gives only those that are built. */
  get items(): UiComponent[] {
    if (!this.sparse) return [...this.content.children] as UiComponent[]
    return [...this.inSight].sort(([a], [b]) => a - b).map(([, item]) => item)
  }

  /** Shows one item for each value. `render` fills the item. */
  fill<T>(values: readonly T[], render: (item: UiComponent, value: T, index: number) => void): void {
    this.itemRenderer = (index, item) => render(item, values[index]!, index)
    this.numItems = values.length
  }

  get numItems(): number {
    return this.sparse ? this.count : this.content.numChildren
  }
  /** Adds or removes items at the end, and fills all of them anew. */
  set numItems(value: number) {
    const count = Math.max(0, Math.floor(value))
    for (const index of this.selection) if (index >= count) this.selection.delete(index)
    if (this.sparse) {
      this.count = count
      this.dropBuilt()
      this.measuredSizes.clear()
      this.refreshLayout()
      return
    }
    this.together(() => {
      while (this.numItems > count) this.removeItemAt(this.numItems - 1)
      while (this.numItems < count) this.addItem()
      this.render()
    })
  }

  /** Calls `itemRenderer` again for all items that the list has built, so that they show the data as it is now. */
  refresh(): void {
    this.together(() => this.render())
  }

  /** Adds an item at the end. An item that was removed earlier is used again, if there is one. */
  addItem(source: ItemSource = this.itemSource): UiComponent {
    return this.content.addChild(this.pool.take(source || this.itemSource))
  }

  /** Removes an item. The pool keeps it for later use. */
  removeItem(item: UiComponent): void {
    if (item.parent === this.content) this.pool.put(item)
  }
  removeItemAt(index: number): void {
    const item = this.getChildAt<UiComponent>(index)
    if (item) this.removeItem(item)
  }
  removeItems(): void {
    this.together(() => {
      if (this.sparse) this.numItems = 0
      else for (const item of this.items) this.removeItem(item)
    })
    this.selection.clear()
  }

  override get numChildren(): number {
    return this.numItems
  }
  override addChild<T extends Node>(child: T): T {
    return this.content.addChild(child)
  }
  override addChildAt<T extends Node>(child: T, index: number): T {
    return this.content.addChildAt(child, index)
  }
  override removeChild<T extends Node>(child: T, dispose = false): T {
    return child === (this.content as Node)
      ? super.removeChild(child, dispose)
      : this.content.removeChild(child, dispose)
  }
  override removeChildren(dispose = false): void {
    this.together(() => this.content.removeChildren(dispose))
  }
  override getChild<T extends UiObject = UiObject>(name: string): T | null {
    return this.content.getChild(name) as T | null
  }
  /** Null for items of a virtual list that are out of sight. */
  override getChildAt<T extends UiObject = UiObject>(index: number): T | null {
    return (this.sparse ? (this.inSight.get(index) ?? null) : this.content.getChildAt(index)) as T | null
  }
  override getChildIndex(child: Node): number {
    if (child === this.content) return 0
    if (!this.sparse) return this.content.getChildIndex(child)
    for (const [index, item] of this.inSight) if (item === child) return index
    return -1
  }
  override setChildIndex(child: Node, index: number): void {
    this.content.setChildIndex(child, index)
  }

  /** The first selected index, or -1. */
  get selectedIndex(): number {
    return this.selection.size > 0 ? Math.min(...this.selection) : -1
  }
  set selectedIndex(index: number) {
    this.selection.clear()
    if (index >= 0 && index < this.numItems) this.selection.add(index)
    this.showSelection()
  }
  clearSelection(): void {
    this.selectedIndex = -1
  }

  private showSelection(): void {
    for (const item of this.items)
      if (item instanceof UiButton) item.selected = this.selection.has(this.getChildIndex(item))
  }

  override touched(phase: TouchPhase, touch: UiTouch): void {
    if (phase === 'touchBegin') this.scroller.begin(touch)
    else if (phase === 'touchMove') this.scroller.drag(touch)
    else if (phase === 'touchEnd') this.scroller.release(touch)
    else this.clicked(touch)
    super.touched(phase, touch)
  }

  override wheeled(dx: number, dy: number): boolean {
    return this.scroller.wheel(dx, dy)
  }

  private clicked(touch: UiTouch): void {
    const item = touch.path.find((node) => node.parent === this.content)
    if (!item) return
    const index = this.getChildIndex(item)
    if (this.select === 'single') this.selectedIndex = index
    else if (this.select === 'multiple') {
      if (!this.selection.delete(index)) this.selection.add(index)
      this.showSelection()
    }
    this.emit('itemClick', item, index, touch)
  }

  get scrollX(): number {
    return this.scroller.x
  }
  get scrollY(): number {
    return this.scroller.y
  }

  /** Scrolls until the item can be seen. With `toStart` the item is then at the beginning of the view. */
  scrollToItem(index: number, animated = false, toStart = false): void {
    const item = this.getChildAt(index)
    const place = this.sparse ? this.places[index] : item?.origin()
    if (!place) return
    if (this.arrangement.layout === 'paged') {
      this.scrollToPage(Math.floor(place.x / this.width), animated)
      return
    }
    const { width, height } = item ?? this.sizeOf(index)
    const near = (at: number, view: number, from: number, size: number) =>
      toStart || from < at ? from : from + size > at + view ? from + size - view : at
    const x = near(this.scrollX, this.width, place.x, width)
    const y = near(this.scrollY, this.height, place.y, height)
    this.scroller.scrollTo(x, y, animated ? SCROLL : 0)
  }
  scrollToTop(animated = false): void {
    this.scroller.scrollTo(0, 0, animated ? SCROLL : 0)
  }

  /** The number of the page that is shown, from 0. A page is as wide as the list. */
  get page(): number {
    return this.width > 0 ? Math.round(this.scrollX / this.width) : 0
  }
  get pageCount(): number {
    return this.width > 0 ? Math.ceil(this.content.width / this.width) : 0
  }
  scrollToPage(page: number, animated = false): void {
    this.scroller.scrollTo(page * this.width, this.scrollY, animated ? SCROLL : 0)
  }

  /**
   * Makes the list just large enough for its first `count` items, but at least `least` pixels. A list that grows to the
   * side changes only its width, any other only its height.
   */
  resizeToFit(count = Number.POSITIVE_INFINITY, least = 0): void {
    const { width, height } = arrange(this.sizes().slice(0, count), this, this.arrangement)
    const sideways = this.layout === 'row' || this.layout === 'wrapColumns'
    if (sideways) this.setSize(Math.max(least, width), this.height)
    else this.setSize(this.width, Math.max(least, height))
  }

  /** Moves all items to their places. The list does this by itself whenever an item changes. */
  refreshLayout(): void {
    const { places, width, height } = arrange(this.sizes(), this, this.arrangement)
    this.places = places
    this.scroller.paged = this.layout === 'paged'
    this.content.setSize(width, height)
    this.scroller.fit(this.content)
    if (this.isChoice) this.hideFor(HIDDEN.choice, this.numItems < 2)
    if (this.sparse) this.showItemsInSight()
    else for (const [index, item] of this.itemsThatTakeRoom().entries()) put(item, places[index]!)
  }

  itemsChanged(): void {
    if (!this.busy && (!this.sparse || this.measure())) this.refreshLayout()
  }

  /**
   * Called when an item was added or removed at the index `from`. The same items stay selected, although their indices
   * change.
   */
  itemsShifted(from: number, by: number): void {
    if (this.sparse || this.selection.size === 0) return
    const before = [...this.selection]
    this.selection.clear()
    for (const index of before) {
      if (by < 0 && index === from) continue
      this.selection.add(index >= from ? index + by : index)
    }
  }

  /** Runs code that changes several items, and arranges the items only once, at the end. */
  private together(run: () => void): void {
    this.withoutLayout(run)
    if (!this.busy) this.refreshLayout()
  }

  private withoutLayout(run: () => void): void {
    const outer = this.busy
    this.busy = true
    try {
      run()
    } finally {
      this.busy = outer
    }
  }

  private render(): void {
    for (const item of this.items) this.itemRenderer?.(this.getChildIndex(item), item)
    this.showSelection()
  }

  private itemsThatTakeRoom(): UiObject[] {
    return (this.content.children as readonly UiObject[]).filter((item) => item.visible)
  }

  private sizes(): readonly Size[] {
    if (!this.sparse) return this.itemsThatTakeRoom()
    const usual = this.itemSize()
    return Array.from({ length: this.count }, (_, index) => this.sizeOf(index, usual))
  }

  private sizeOf(index: number, usual = this.itemSize()): Size {
    return this.measuredSizes.get(index) ?? usual
  }

  /** Remembers the sizes of the items that are built. True if one of these sizes has changed. */
  private measure(): boolean {
    const changed = [...this.inSight].filter(([index, item]) => {
      const { width, height } = this.sizeOf(index)
      return item.width !== width || item.height !== height
    })
    for (const [index, { width, height }] of changed) this.measuredSizes.set(index, { width, height })
    return changed.length > 0
  }

  private itemSize(): Size {
    const source = typeof this.itemSource === 'string' ? findItem(this.itemSource)?.item : this.itemSource
    return source?.type === 'component' ? { width: source.w, height: source.h } : { width: 0, height: 0 }
  }

  private dropBuilt(): void {
    for (const item of this.inSight.values()) this.pool.put(item)
    this.inSight.clear()
  }

  private showItemsInSight(): void {
    this.withoutLayout(() => this.buildItemsInSight())
    if (this.measure()) this.refreshLayout()
  }

  private buildItemsInSight(): void {
    const usual = this.itemSize()
    const { width, height } = usual
    const near = ({ x, y }: Point, index: number) =>
      x + this.sizeOf(index, usual).width > this.scrollX - width &&
      x < this.scrollX + this.width + width &&
      y + this.sizeOf(index, usual).height > this.scrollY - height &&
      y < this.scrollY + this.height + height
    for (const [index, item] of this.inSight) {
      if (this.places[index] && near(this.places[index], index)) continue
      this.inSight.delete(index)
      this.pool.put(item)
    }
    this.places.forEach((place, index) => {
      if (!near(place, index)) return
      const standing = this.inSight.get(index)
      const item = standing ?? this.addItem()
      if (!standing) item.setSize(width, height)
      put(item, place)
      if (standing) return
      this.inSight.set(index, item)
      this.itemRenderer?.(index, item)
      if (item instanceof UiButton) item.selected = this.selection.has(index)
    })
  }

  protected override onResized(oldWidth: number, oldHeight: number): void {
    super.onResized(oldWidth, oldHeight)
    this.refreshLayout()
  }

  protected override onDisposed(): void {
    super.onDisposed()
    this.pool.dispose()
  }
}

/**
 * Moves the top left corner of an item to `place`. `item.x` and `item.y` may be the position of the item's pivot, so
 * the item is moved by the distance between its corner and `place`.
 */
function put(item: UiObject, place: Point): void {
  const { x, y } = item.origin()
  item.setPosition(item.x + place.x - x, item.y + place.y - y)
}
