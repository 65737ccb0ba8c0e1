/*
 * Keeps the state of one table: who sits on which chair, who looks on, the status bits and the
 * descriptive fields. Updates from the room reach the fields through `updateField` and
 * `gameTableFields`. Seat changes start in `GameUser`, whose `sitDown`, `lookon` and `standUp`
 * call `setChair`, `addLooker` and `removeLooker`. These change the table's collections and also
 * write the table, the chair id and the game status into the user, so code that changed the
 * collections directly would leave the two sides in disagreement.
 */
import { randomInt } from '../../../platform/base/random'
import type { ByteArchive } from '../../core/byte-archive'
import { type Fields, readTyped, Updatable, type Value } from '../../core/update-mask'
import { GameDefine } from '../../defs/game-define'
import { UpdateDefine } from '../../defs/update-define'
import { withAccessors } from './accessors'
import type { GameRoom } from './game-room'
import type { GameUser } from './game-user'

class Data extends Updatable {
  m_strName = ''
  m_wMinRound = 1
  m_byGameTimes = 1
  m_nTableType = 0
  m_dwStatus = 0
  /**
   * The status before the latest `setStatus` call, even if that call didn't change the value.
   */
  m_lastStatus = 0
  /**
   * `gameTableFields` puts GAMEDATA1 at index 0 and so on, up to GAMEDATA4 at index 3.
   */
  m_gameData = new Array<number>(GameDefine.TABLE_GAME_DATA_COUNT).fill(0)
  /** Who sits on which chair. Empty chairs have no entry, because a room may announce thousands of chairs. */
  readonly m_Chairs = new Map<number, GameUser>()
  /**
   * In the order of arrival, and without duplicates, because `addLooker` checks for the user
   * first.
   */
  readonly m_Lookers: GameUser[] = []
  tableFilters = 0
  ownerChairId = GameDefine.INVALID_CHAIR_ID
  enableIPReport = false
  boxCreateOption = ''

  /**
   * The default for the chair count is read once, during construction. A later change of the
   * room's count doesn't reach this table.
   */
  constructor(
    readonly m_dwId: number,
    readonly m_pGameRoom: GameRoom,
    readonly m_wChairCount = m_pGameRoom.getChairCount(),
  ) {
    super(UpdateDefine.GAME_TABLE_END)
  }
}

const Accessors = withAccessors(
  Data,
  {
    getId: 'm_dwId',
    getRoom: 'm_pGameRoom',
    getName: 'm_strName',
    getTableType: 'm_nTableType',
    getMinRound: 'm_wMinRound',
    getGameTimes: 'm_byGameTimes',
    getStatus: 'm_dwStatus',
    getLastStatus: 'm_lastStatus',
    getTableFilters: 'tableFilters',
    getOwnerChairId: 'ownerChairId',
    getChairCount: 'm_wChairCount',
    getLookerSet: 'm_Lookers',
    isEnableIPReport: 'enableIPReport',
    getBoxCreateOption: 'boxCreateOption',
  },
  {
    setName: ['m_strName', UpdateDefine.GAME_TABLE_FIELD_NAME],
    setMinRound: ['m_wMinRound', UpdateDefine.GAME_TABLE_FIELD_MINROUND],
    setGameTimes: ['m_byGameTimes', UpdateDefine.GAME_TABLE_FIELD_GAMETIMES],
    setTableType: 'm_nTableType',
  },
)

/** The fields of a table that a room's updates can carry. */
export const gameTableFields: Fields<GameTable> = {
  [UpdateDefine.GAME_TABLE_FIELD_NAME]: ['string', 'm_strName'],
  [UpdateDefine.GAME_TABLE_FIELD_MINROUND]: ['uint16', 'm_wMinRound'],
  [UpdateDefine.GAME_TABLE_FIELD_GAMETIMES]: ['uint8', 'm_byGameTimes'],
  [UpdateDefine.GAME_TABLE_FIELD_GAMEDATA1]: ['int32', 'm_gameData', 0],
  [UpdateDefine.GAME_TABLE_FIELD_GAMEDATA2]: ['int32', 'm_gameData', 1],
  [UpdateDefine.GAME_TABLE_FIELD_GAMEDATA3]: ['int32', 'm_gameData', 2],
  [UpdateDefine.GAME_TABLE_FIELD_GAMEDATA4]: ['int32', 'm_gameData', 3],
  [UpdateDefine.GAME_TABLE_FIELD_TABLEFILTERS]: ['uint32', 'tableFilters'],
  [UpdateDefine.GAME_TABLE_FIELD_OWNER_CHAIRID]: ['uint16', 'ownerChairId'],
  [UpdateDefine.GAME_TABLE_FIELD_ENABLE_IP_REPORT]: ['bool', 'enableIPReport'],
  [UpdateDefine.GAME_TABLE_FIELD_BOX_CREATE_OPTION]: ['string', 'boxCreateOption'],
}

/**
 * Cuts the user's side of the tie to a table. It wipes the chair id, so a caller who still needs
 * the old seat must save it before, as `standUp` does with `rememberSeat`.
 */
const free = (user: GameUser) => {
  user.setTable(null)
  user.setChairId(GameDefine.INVALID_CHAIR_ID)
  user.setGameStatus(GameDefine.ROOM_US_GAME_FREE)
}

/** A table of a room, with its players and onlookers. */
export class GameTable extends Accessors {
  static readonly TABLE_TYPE_NULL = 0
  static readonly TABLE_TYPE_SYSTEM = 1
  static readonly TABLE_TYPE_USER = 2

  /**
   * Reads an update of the table. Returns false if the update can't be read to its end. Then the rest of the message
   * can't be read either.
   */
  updateField(reader: ByteArchive, types: ArrayLike<number>): boolean {
    const others: Value[] = []
    const whole = readTyped(reader, this, gameTableFields, types, this.m_updateMask, others)
    // Comes before the return, so whatever `readTyped` has put into `others` is logged even if the
    // update couldn't be read to its end.
    if (others.length > 0) console.info('[game->core] room session handle table info update.', ...others)
    return whole
  }

  inPlaying(): boolean {
    return (this.m_dwStatus & GameDefine.TABLE_STATUS_PLAYING) !== 0
  }

  hasPassword(): boolean {
    return (this.m_dwStatus & GameDefine.TABLE_STATUS_PASS) !== 0
  }

  isLocked(): boolean {
    return (this.m_dwStatus & GameDefine.TABLE_STATUS_LOCKED) !== 0
  }

  setStatus(status: number): void {
    this.m_lastStatus = this.m_dwStatus
    this.m_dwStatus = status
  }

  /**
   * Clears first and sets afterwards, so a bit named in both arguments ends up set. Status 5 with
   * 1 to clear and 2 to set gives 4, then 6. `>>> 0` keeps the result unsigned when bit 31 is set.
   */
  modifyStatus(bitsToClear: number, bitsToSet: number): void {
    this.setStatus(((this.m_dwStatus & ~bitsToClear) | bitsToSet) >>> 0)
  }

  findUser(userId: number): GameUser | null {
    return this.findAllUser().find((user) => user.getId() === userId) ?? null
  }

  /** The players in the order of their chairs, then the onlookers. */
  findAllUser(): GameUser[] {
    // A `Map` yields its entries in the order in which they were inserted, here the order of
    // sitting down, so they have to be sorted by chair id.
    const seated = [...this.m_Chairs].sort(([a], [b]) => a - b).map(([, user]) => user)
    return [...seated, ...this.m_Lookers]
  }

  /**
   * Compares with `undefined` so that a user type of 0 would still filter. Onlookers are never
   * counted.
   */
  getPlayerCount(userType?: number): number {
    if (userType === undefined) return this.m_Chairs.size
    return [...this.m_Chairs.values()].filter((user) => user.getUserType() === userType).length
  }

  getRobotPlayerCount(): number {
    return 0
  }

  getLookerCount(): number {
    return this.m_Lookers.length
  }

  getChair(chairId: number): GameUser | null {
    return this.m_Chairs.get(chairId) ?? null
  }

  /**
   * Chair ids run from 0 to the chair count minus 1; a higher one changes nothing. With `null` the
   * chair is emptied. The user isn't searched for on other chairs, so he must have left his old
   * place before.
   */
  setChair(chairId: number, user: GameUser | null): void {
    if (chairId >= this.m_wChairCount) return
    const previous = this.m_Chairs.get(chairId)
    if (user) this.m_Chairs.set(chairId, user)
    else this.m_Chairs.delete(chairId)
    // Must run before the new occupant's fields are written. If the same user is set on his chair
    // again, the reverse order would leave him in the map but without a table.
    if (previous) free(previous)
    if (!user) return
    user.setTable(this)
    user.setChairId(chairId)
    user.setGameStatus(GameDefine.ROOM_US_GAME_SIT)
  }

  hasEmptyChair(): boolean {
    return this.getEmptyChairCount() > 0
  }

  getEmptyChairCount(): number {
    return this.m_wChairCount - this.m_Chairs.size
  }

  /** One of the empty chairs at random; `INVALID_CHAIR_ID` when there is none. */
  findEmptyChair(): number {
    // Draws how many empty chairs to pass over. With 5 chairs, 1 and 3 taken, and a draw of 1:
    // chair 0 lowers `skip` to 0, chair 1 is taken and doesn't count, chair 2 is returned.
    let skip = randomInt(this.getEmptyChairCount())
    for (let chair = 0; chair < this.m_wChairCount; chair++) {
      if (!this.m_Chairs.has(chair) && skip-- === 0) return chair
    }
    return GameDefine.INVALID_CHAIR_ID
  }

  /**
   * `chairId` is the chair that the user watches. Its occupant stays, and several onlookers may
   * watch the same chair. A repeated call for the same user only refreshes his fields.
   */
  addLooker(chairId: number, user: GameUser): void {
    if (!this.m_Lookers.includes(user)) this.m_Lookers.push(user)
    user.setTable(this)
    user.setChairId(chairId)
    user.setGameStatus(GameDefine.ROOM_US_GAME_LOOKON)
  }

  removeLooker(user: GameUser): boolean {
    const at = this.m_Lookers.indexOf(user)
    // Leaves a seated player untouched. `standUp` relies on this `false` to learn that the user
    // isn't an onlooker and must be taken off a chair.
    if (at < 0) return false
    this.m_Lookers.splice(at, 1)
    free(user)
    return true
  }
}
