import { GameDefine } from '../../defs/game-define'
import { CategoryInfo, GameInfo, StationInfo } from './game-info'
import { type GameTreeItem, GameTreeNode } from './game-tree'
import { ItemPrototype, QuestPrototype } from './prototypes'
import { RoomInfo } from './room-info'

export interface PlazaSysMsg {
  content: string
  timeRange: string
  priority: number
  repeatTimes: number
}

export interface MatchReward {
  rewardId: number
  rewardName: string
  rewardType: number
}

function obtain<T>(store: Map<number, T>, id: number, make: (id: number) => T): T {
  const element = store.get(id) ?? make(id)
  store.set(id, element)
  return element
}

/** Keeps the lobby's games and rooms, the tree that arranges them, and the descriptions of items and quests. */
export class ObjectMgr {
  private readonly games = new Map<number, GameInfo>()
  private readonly rooms = new Map<number, RoomInfo>()
  private readonly stations = new Map<number, StationInfo>()
  private readonly categories = new Map<number, CategoryInfo>()
  private readonly itemPrototypes = new Map<number, ItemPrototype>()
  private readonly questPrototypes = new Map<number, QuestPrototype>()
  private readonly matchRewards = new Map<number, MatchReward>()
  private sysMsgs: PlazaSysMsg[] = []

  /** Nodes of a game tree that is still arriving. `buildTree` arranges the nodes when all of them have arrived. */
  private readonly pendingNodes = new Map<number, GameTreeNode>()
  private readonly gameNodes = new Map<number, GameTreeNode>()
  private root: GameTreeNode | null = null

  /** The objects that the nodes of the game tree stand for, by id: one map for each type of node. */
  private readonly itemsOfType: { [type: number]: ReadonlyMap<number, GameTreeItem> } = {
    [GameDefine.GTI_CATEGORY]: this.categories,
    [GameDefine.GTI_GAME]: this.games,
    [GameDefine.GTI_STATION]: this.stations,
    [GameDefine.GTI_ROOM]: this.rooms,
  }

  createGame(id: number): GameInfo {
    return obtain(this.games, id, (id) => new GameInfo(id))
  }

  createRoom(id: number): RoomInfo {
    return obtain(this.rooms, id, (id) => new RoomInfo(id))
  }

  createStation(id: number): StationInfo {
    return obtain(this.stations, id, (id) => new StationInfo(id))
  }

  createCategory(id: number): CategoryInfo {
    return obtain(this.categories, id, (id) => new CategoryInfo(id))
  }

  createGameTreeNode(id: number): GameTreeNode {
    return obtain(this.pendingNodes, id, (id) => new GameTreeNode(id))
  }

  createItemPrototype(id: number): ItemPrototype {
    return obtain(this.itemPrototypes, id, () => new ItemPrototype())
  }

  createQuestPrototype(id: number): QuestPrototype {
    return obtain(this.questPrototypes, id, (id) => new QuestPrototype(id))
  }

  getGame = (id: number): GameInfo | null => this.games.get(id) ?? null
  getRoom = (id: number): RoomInfo | null => this.rooms.get(id) ?? null
  getStation = (id: number): StationInfo | null => this.stations.get(id) ?? null
  getCategory = (id: number): CategoryInfo | null => this.categories.get(id) ?? null
  findItemPrototype = (id: number): ItemPrototype | null => this.itemPrototypes.get(id) ?? null
  findQuestPrototype = (id: number): QuestPrototype | null => this.questPrototypes.get(id) ?? null
  getMatchRewardInfo = (id: number): MatchReward | null => this.matchRewards.get(id) ?? null

  getGameInfoMap = (): Map<number, GameInfo> => this.games
  getRoomInfoMap = (): Map<number, RoomInfo> => this.rooms
  getCategoryInfoMap = (): Map<number, CategoryInfo> => this.categories
  getItemPrototypeMap = (): Map<number, ItemPrototype> => this.itemPrototypes
  getQuestPrototypeMap = (): Map<number, QuestPrototype> => this.questPrototypes

  getRoomsByGameId(gameId: number): Map<number, RoomInfo> {
    return new Map([...this.rooms].filter(([, room]) => room.getGameId() === gameId))
  }

  setItemPrototype(template: ItemPrototype): void {
    this.itemPrototypes.set(template.itemId, template)
  }

  getGameTreeRoot(): GameTreeNode | null {
    return this.root
  }

  /** The node that stands for this game, or the first of several such nodes; null if the tree has none. */
  getGameTreeNodeByGameId(gameId: number): GameTreeNode | null {
    return this.gameNodes.get(gameId) ?? null
  }

  /** Builds the game tree from the nodes that have arrived. Nodes without a connection to the root are dropped. */
  buildTree(): void {
    const root = this.root ?? new GameTreeNode(0)
    this.root = root
    root.clearChildren()
    root.setPopulation(0)
    this.gameNodes.clear()
    for (const room of this.rooms.values()) room.clearTreeNode()

    // Drop a node with the root's id, because it would be its own ancestor.
    this.pendingNodes.delete(root.getId())
    const childrenOf = new Map<number, GameTreeNode[]>()
    for (const node of [...this.pendingNodes.values()].sort((a, b) => a.getId() - b.getId()))
      obtain<GameTreeNode[]>(childrenOf, node.getParentId(), () => []).push(node)
    this.pendingNodes.clear()

    // Attach a node's children before the node itself. `addChild` adds the node's population to its parent, and this
    // number must already include the children's players.
    const attachChildren = (parent: GameTreeNode): void => {
      for (const node of childrenOf.get(parent.getId()) ?? []) {
        attachChildren(node)
        this.linkItem(node)
        parent.addChild(node)
      }
    }
    attachChildren(root)
  }

  private linkItem(node: GameTreeNode): void {
    const id = node.getData()
    node.setItemPtr(this.itemsOfType[node.getType()]?.get(id) ?? null)
    if (node.getType() === GameDefine.GTI_GAME) obtain(this.gameNodes, id, () => node)
  }

  addPlazaSysMsg(message: PlazaSysMsg | null): void {
    if (message) this.sysMsgs.push(message)
  }

  sortPlazaSysMsg(): void {
    this.sysMsgs.sort((a, b) => a.priority - b.priority)
  }

  getPlazaSysMsg(): PlazaSysMsg[] {
    return this.sysMsgs
  }

  clearPlazaSysMsg(): void {
    this.sysMsgs = []
  }

  clearGames(): void {
    this.games.clear()
  }

  clearRooms(): void {
    this.rooms.clear()
  }

  clearGameTree(): void {
    this.root = null
    this.gameNodes.clear()
    this.pendingNodes.clear()
  }

  clear(): void {
    this.clearGames()
    this.clearRooms()
    this.clearGameTree()
  }

  clearQuestPrototypes(): void {
    this.questPrototypes.clear()
  }
}

export const theObjectMgr = new ObjectMgr()
