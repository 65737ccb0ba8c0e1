/*
 * Holds what the lobby tells the client about one game room and keeps the room's nodes in the game
 * tree in step with its population. A room starts with an id and defaults, is filled by
 * loadFromServer from a list record, and is changed later by updateField, which uses the table at
 * the end to match field ids with properties. The mask inherited from Updatable records which
 * fields an update touched, until whoever handles the update clears it. Data taken from a list
 * record doesn't mark the mask.
 */
import type { ByteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'
import { CustomSerializer } from '../../core/custom-serializer'
import { readLengthForm } from '../../core/length-update'
import { type Fields, Updatable } from '../../core/update-mask'
import { GameDefine } from '../../defs/game-define'
import { UpdateDefine } from '../../defs/update-define'
import type { GameTreeNode } from './game-tree'
import { hasMore, type ListRecord, readerOf } from './list-record'

/** A room as the lobby describes it: where its server is, who may play for what, and how full it is. */
export class RoomInfo extends Updatable {
  name = ''
  serverAddrs: string[] = []
  serverPort = 0
  gameId = 0
  scoreType = GameDefine.ST_NORMAL
  maxCapacity = 0
  categoryId = 0
  resVersion = 0
  merchantId = 0
  sort = 0
  displayField1 = ''
  displayField2 = ''
  minScore = 0
  maxScore = 0
  population = 0
  status = 0
  validTime = 0
  invalidTime = 0
  matcherCount = 0
  matchMode = 0
  matchFeeType = 0
  matchFeeValue = 0
  matchFeeCount = 0
  matchSignMode = 0
  matchSignValue = 0
  matchObjectType = 0
  matchDetail = ''
  rewardDetail = ''
  matchName = ''
  enterRoomMethod = 0
  roomOption = 0
  maintaining = false
  opened = true
  /**
   * Several nodes of the tree can show the same room, so this is a list. Change it through
   * addTreeNode, removeTreeNode and clearTreeNode, since setPopulation relies on it to reach the
   * nodes.
   */
  private nodes: GameTreeNode[] = []

  /**
   * The id is fixed for the life of the room and is not part of the field table, so an update
   * can't change it.
   */
  constructor(private readonly id: number) {
    super(UpdateDefine.GAMEROOM_END)
  }

  getId(): number {
    return this.id
  }
  getName(): string {
    return this.name
  }
  getServerAddrCount(): number {
    return this.serverAddrs.length
  }
  getServerAddr(i: number): string {
    return this.serverAddrs[i] ?? ''
  }
  getServerPort(): number {
    return this.serverPort
  }
  getGameId(): number {
    return this.gameId
  }
  getScoreType(): number {
    return this.scoreType
  }
  getMaxCapacity(): number {
    return this.maxCapacity
  }
  getCategoryId(): number {
    return this.categoryId
  }
  getResVersion(): number {
    return this.resVersion
  }
  getMerchantId(): number {
    return this.merchantId
  }
  getSort(): number {
    return this.sort
  }
  getDisplayField1(): string {
    return this.displayField1
  }
  getDisplayField2(): string {
    return this.displayField2
  }
  getMinScore(): number {
    return this.minScore
  }
  getMaxScore(): number {
    return this.maxScore
  }
  getPopulation(): number {
    return this.population
  }
  getStatus(): number {
    return this.status
  }
  getValidTime(): number {
    return this.validTime
  }
  getInvalidTime(): number {
    return this.invalidTime
  }
  getMatcherCount(): number {
    return this.matcherCount
  }
  getMatchMode(): number {
    return this.matchMode
  }
  getMatchFeeType(): number {
    return this.matchFeeType
  }
  getMatchFeeValue(): number {
    return this.matchFeeValue
  }
  getMatchFeeCount(): number {
    return this.matchFeeCount
  }
  getMatchSignMode(): number {
    return this.matchSignMode
  }
  getMatchSignValue(): number {
    return this.matchSignValue
  }
  getMatchObjectType(): number {
    return this.matchObjectType
  }
  getMatchDetail(): string {
    return this.matchDetail
  }
  getRewardDetail(): string {
    return this.rewardDetail
  }
  getMatchName(): string {
    return this.matchName
  }
  getEnterRoomMethod(): number {
    return this.enterRoomMethod
  }
  getRoomOption(): number {
    return this.roomOption
  }
  /**
   * True if the room has all bits of `flags`. With roomOption 6, flags 2 gives 2 & ~6 = 0, so
   * true, while flags 3 leaves bit 1 over, so false. Flags 0 gives true for whatever room.
   */
  hasRoomOption(flags: number): boolean {
    return (flags & ~this.roomOption) === 0
  }
  isMaintaining(): boolean {
    return this.maintaining
  }
  isOpened(): boolean {
    return this.opened
  }

  setName(name: string): void {
    this.name = name
  }

  setServerAddr(text: string | null): void {
    if (text !== null) this.serverAddrs = text.split(';')
  }

  setServerPort(port: number): void {
    this.serverPort = port
  }

  setGameID(id: number): void {
    this.gameId = id
  }

  setScoreType(type: number): void {
    this.scoreType = type
  }

  setSort(sort: number): void {
    this.sort = sort
  }

  setOpened(opened: boolean): void {
    this.opened = opened
  }

  /**
   * An unchanged number returns early, so it neither marks the field nor touches the nodes. A new
   * one is marked and passed on to the linked nodes.
   */
  setPopulation(population: number): void {
    if (population === this.population) return
    this.population = population
    this.m_updateMask.set(UpdateDefine.GAMEROOM_FIELD_POPULATION)
    for (const node of this.nodes) node.setPopulation(population)
  }

  /**
   * Links a node once; null and a node that is already linked are ignored. The node gets the
   * present population first, because setPopulation will not reach it until the number changes
   * again.
   */
  addTreeNode(node: GameTreeNode | null): void {
    if (!node || this.nodes.includes(node)) return
    node.setPopulation(this.population)
    this.nodes.push(node)
  }

  removeTreeNode(node: GameTreeNode): void {
    this.nodes = this.nodes.filter((linked) => linked !== node)
  }

  clearTreeNode(): void {
    this.nodes = []
  }

  /**
   * The node that was linked first among those still linked, or null if the room has none.
   */
  getNode(): GameTreeNode | null {
    return this.nodes[0] ?? null
  }

  hasFieldUpdate(): boolean {
    return this.m_updateMask.any()
  }

  /**
   * Reads the fields that the message carries and marks them in the mask. Fields that it doesn't
   * carry keep their values.
   */
  updateField(message: ClientPacket | ByteArchive): void {
    readLengthForm(message, this, roomInfoFields, this.m_updateMask)
  }

  /**
   * Reads the part of a list record that follows the room's id; the caller has read the id, since
   * the constructor needs it. The values have no tags, so the order of the reads is the format and
   * must not change.
   */
  loadFromServer(record: ListRecord): void {
    const a = readerOf(record)
    this.name = CustomSerializer.MfcLoadString(a)
    this.setServerAddr(CustomSerializer.MfcLoadString(a))
    this.serverPort = a.u16()
    this.gameId = a.u32()
    this.scoreType = a.u8()
    this.maxCapacity = a.u16()
    // From here on the record may end before any group. A group that is absent leaves its fields
    // as they were, which for a new room means the defaults above.
    if (hasMore(a)) {
      this.categoryId = a.u32()
      this.resVersion = a.u32()
      this.merchantId = a.u32()
    }
    if (hasMore(a)) this.sort = a.i32()
    if (hasMore(a)) {
      this.displayField1 = a.text()
      this.displayField2 = a.text()
    }
    if (hasMore(a)) {
      this.minScore = a.i32()
      this.maxScore = a.i32()
    }
  }
}

/**
 * Maps a field id to its wire type and to the member that takes the value. The population names a
 * method instead of a property, so that an update from the lobby also reaches the tree nodes.
 */
export const roomInfoFields: Fields<RoomInfo> = {
  [UpdateDefine.GAMEROOM_FIELD_POPULATION]: ['uint32', 'setPopulation'],
  [UpdateDefine.GAMEROOM_FIELD_STATUS]: ['uint32', 'status'],
  [UpdateDefine.GAMEROOM_FIELD_VALID_TIME]: ['int64', 'validTime'],
  [UpdateDefine.GAMEROOM_FIELD_INVALID_TIME]: ['int64', 'invalidTime'],
  [UpdateDefine.GAMEROOM_FIELD_MATCHER_COUNT]: ['uint32', 'matcherCount'],
  [UpdateDefine.GAMEROOM_FIELD_MATCH_MODE]: ['uint8', 'matchMode'],
  [UpdateDefine.GAMEROOM_FIELD_MATCH_FEE_TYPE]: ['int16', 'matchFeeType'],
  [UpdateDefine.GAMEROOM_FIELD_MATCH_FEE_VALUE]: ['uint32', 'matchFeeValue'],
  [UpdateDefine.GAMEROOM_FIELD_MATCH_FEE_COUNT]: ['uint16', 'matchFeeCount'],
  [UpdateDefine.GAMEROOM_FIELD_MATCH_SIGN_MODE]: ['uint8', 'matchSignMode'],
  [UpdateDefine.GAMEROOM_FIELD_MATCH_SIGN_VALUE]: ['uint32', 'matchSignValue'],
  [UpdateDefine.GAMEROOM_FIELD_ENTER_ROOM_METHOD]: ['uint8', 'enterRoomMethod'],
  [UpdateDefine.GAMEROOM_FIELD_MATCH_DETAIL]: ['string', 'matchDetail'],
  [UpdateDefine.GAMEROOM_FIELD_MATCH_REWARD_DETAIL]: ['string', 'rewardDetail'],
  [UpdateDefine.GAMEROOM_FIELD_MATCH_NAME]: ['string', 'matchName'],
  [UpdateDefine.GAMEROOM_FIELD_MATCH_OBJECT_TYPE]: ['uint8', 'matchObjectType'],
  [UpdateDefine.GAMEROOM_FIELD_ROOM_OPTION]: ['uint32', 'roomOption'],
  [UpdateDefine.GAMEROOM_FIELD_OPENED]: ['bool', 'opened'],
  [UpdateDefine.GAMEROOM_FIELD_MAINTAINING]: ['bool', 'maintaining'],
}
