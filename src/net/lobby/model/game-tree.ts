/*
 * Builds the tree of `GameTreeNode` objects and keeps the player counts in it up to date. Each
 * node stores its own total, and a change below travels upward through `parent`, so reading a
 * count needs no walk over the tree. `parentId` is only the number that a list gave; the link
 * itself comes into being in `addChild`. Type and sort key must be set before the node gets its
 * item and its parent, because `setItemPtr` and `addChild` read them at that moment.
 */
import { GameDefine } from '../../defs/game-define'
import type { CategoryInfo, GameInfo, StationInfo } from './game-info'
import type { RoomInfo } from './room-info'

export type GameTreeItem = GameInfo | RoomInfo | StationInfo | CategoryInfo

/**
 * A category, game, station or room in the tree that the hall shows. A node counts the players of all
 * the rooms below it.
 */
export class GameTreeNode {
  private parentId = 0
  private type = GameDefine.GTI_UNKNOWN
  private data = 0
  private sort = 0
  private name = ''
  private url = ''
  private option = 0
  private textColor = 0
  private uiBehaveId = 0
  private unlockAchievementId = 0
  private validTimeRange = ''
  private appNameSuffix = ''
  private validWealthRange = ''
  private blackChannel: string | null = null
  private extendProperties: string | null = null
  private population = 0
  private item: GameTreeItem | null = null
  private parent: GameTreeNode | null = null
  private children: GameTreeNode[] = []

  constructor(private readonly id: number) {}

  getId(): number {
    return this.id
  }
  getParentId(): number {
    return this.parentId
  }
  getType(): number {
    return this.type
  }
  /** The id of the game, room, station or category that the node stands for. */
  getData(): number {
    return this.data
  }
  getSort(): number {
    return this.sort
  }
  getName(): string {
    return this.name
  }
  getUrl(): string {
    return this.url
  }
  getOption(): number {
    return this.option
  }
  /**
   * True only if the node has all of the bits in `flags`. With option 6, asking for 2 leaves 2 &
   * ~6 = 0, so true; asking for 3 leaves bit 1, so false. Asking for 0 is true for any node.
   */
  hasOption(flags: number): boolean {
    return (flags & ~this.option) === 0
  }
  getTextColor(): number {
    return this.textColor
  }
  getUiBehaveId(): number {
    return this.uiBehaveId
  }
  getUnlockAchievementId(): number {
    return this.unlockAchievementId
  }
  getValidTimeRange(): string {
    return this.validTimeRange
  }
  getAppNameSuffix(): string {
    return this.appNameSuffix
  }
  getValidWealthRange(): string {
    return this.validWealthRange
  }
  getBlackChannel(): string | null {
    return this.blackChannel
  }
  getExtendProperties(): string | null {
    return this.extendProperties
  }
  getOnlineCount(): number {
    return this.population
  }
  getItemPtr(): GameTreeItem | null {
    return this.item
  }
  getParent(): GameTreeNode | null {
    return this.parent
  }
  hasChildren(): boolean {
    return this.children.length > 0
  }
  getChildCount(): number {
    return this.children.length
  }
  getChild(i: number): GameTreeNode | null {
    return this.children[i] ?? null
  }

  setParentId(id: number): void {
    this.parentId = id
  }

  setType(type: number): void {
    this.type = type
  }

  setData(data: number): void {
    this.data = data
  }

  setSort(sort: number): void {
    this.sort = sort
  }

  setName(name: string): void {
    this.name = name
  }

  setUrl(url: string): void {
    this.url = url
  }

  setOption(option: number): void {
    this.option = option
  }

  setTextColor(color: number): void {
    this.textColor = color
  }

  setUiBehaveId(id: number): void {
    this.uiBehaveId = id
  }

  setUnlockAchievementId(id: number): void {
    this.unlockAchievementId = id
  }

  setValidTimeRange(range: string): void {
    this.validTimeRange = range
  }

  setAppNameSuffix(suffix: string): void {
    this.appNameSuffix = suffix
  }

  setValidWealthRange(range: string): void {
    this.validWealthRange = range
  }

  setBlackChannel(channels: string | null): void {
    this.blackChannel = channels
  }

  setExtendProperties(properties: string | null): void {
    this.extendProperties = properties
  }

  /**
   * Only a node of type GTI_ROOM registers itself with its item, and the casts to `RoomInfo` rest
   * on that type. Setting the same item again returns early, so the room isn't told twice.
   */
  setItemPtr(item: GameTreeItem | null): void {
    if (item === this.item) return
    const previous = this.item
    this.item = item
    if (this.type !== GameDefine.GTI_ROOM) return
    ;(previous as RoomInfo | null)?.removeTreeNode(this)
    ;(item as RoomInfo | null)?.addTreeNode(this)
  }

  setPopulation(population: number): void {
    // The parent receives the difference, not the new total: a room that goes from 30 to 50 adds
    // 20 to each node above it. `| 0` makes the difference a signed 32-bit integer.
    const change = (population - this.population) | 0
    this.population = population
    if (change) this.parent?.updatePopulation(change)
  }

  /** Adds `change` to the number of players of this node and of all nodes above it. */
  updatePopulation(change: number): void {
    // Ends at the node whose `parent` is null, so a node must never become its own ancestor.
    for (let node: GameTreeNode | null = this; node; node = node.parent) node.population += change
  }

  /**
   * Adds a child. Children are ordered by `sort`; those with the same `sort` stay in the order in which they were
   * added.
   */
  addChild(child: GameTreeNode): void {
    child.parent = this
    // Passes on the child's whole total, so players added below the child beforehand are included
    // once.
    this.updatePopulation(child.population)
    let place = this.children.length
    // Searches from the end and stops at an equal key: with keys 1 and 2 present, a new 2 goes
    // last and a new 0 first. A later `setSort` doesn't move the child.
    while (place > 0 && this.children[place - 1]!.sort > child.sort) place--
    this.children.splice(place, 0, child)
  }

  /** Takes the child off the list of children. The child's `parent` and the `population` of this node don't change. */
  removeChild(child: GameTreeNode): boolean {
    // Removing the same child twice gives false the second time: its `parent` still matches, but
    // `indexOf` finds nothing.
    const place = child.parent === this ? this.children.indexOf(child) : -1
    if (place >= 0) this.children.splice(place, 1)
    return place >= 0
  }

  /**
   * Leaves `population` as it was, so a caller that refills the node must also set that to 0.
   */
  clearChildren(): void {
    this.children = []
  }

  /**
   * Searches depth first, the node itself before its children.
   */
  findNode(id: number): GameTreeNode | null {
    if (id === this.id) return this
    for (const child of this.children) {
      const found = child.findNode(id)
      if (found) return found
    }
    return null
  }

  map<T>(fn: (child: GameTreeNode) => T): T[] {
    return this.children.map((child) => fn(child))
  }

  filter(test: (child: GameTreeNode) => boolean): GameTreeNode[] {
    return this.children.filter((child) => test(child))
  }
}
