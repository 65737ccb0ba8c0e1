/*
 * Models one room on the client: its option values, its users and parties by id, its list of
 * tables and at most one match. `withAccessors` derives getters and setters from the fields of
 * `Data`, and `GameRoom` adds the lookups and the changes that take more than an assignment.
 * Tables get a reference back to the room and may take their chair count from it, so that count
 * has to be known before a table is built. The table searches only choose a table; seating a user
 * there is left to the user's own methods.
 */
import { GameDefine } from '../../defs/game-define'
import { withAccessors } from './accessors'
import type { GameParty } from './game-party'
import { GameTable } from './game-table'
import type { GameUser } from './game-user'
import { LazyList } from './lazy-list'
import { Match } from './match'

class Data {
  readonly m_dwId: number
  m_name = ''
  m_dwGameId = 0
  m_nScoreType = GameDefine.ST_NORMAL
  m_dwRoomOption = 0
  m_dwGameOption = 0
  m_wChairCount = 0
  m_strWelcomeMsg = ''
  m_dwAuditionId = 0
  m_AuditionMode = GameDefine.AUDITION_MODE_NORMAL
  m_wMaxGamePartyMember = 1
  m_dwGamePartyOption = 0
  /** The room's time in seconds. */
  m_serverTime = 0
  m_tableFilterText: string[] = []
  readonly m_mapGameUser = new Map<number, GameUser>()
  readonly m_mapGameParties = new Map<number, GameParty>()
  m_pMatch: Match | null = null

  constructor(roomId: number) {
    // `>>> 0` turns the id into an unsigned 32-bit number, so -1 is kept as 4294967295.
    this.m_dwId = roomId >>> 0
  }
}

const Accessors = withAccessors(
  Data,
  {
    getId: 'm_dwId',
    getName: 'm_name',
    getGameId: 'm_dwGameId',
    getRoomOption: 'm_dwRoomOption',
    getGameOption: 'm_dwGameOption',
    getScoreType: 'm_nScoreType',
    getChairCount: 'm_wChairCount',
    getWelcomeMsg: 'm_strWelcomeMsg',
    getAuditionId: 'm_dwAuditionId',
    getAuditionMode: 'm_AuditionMode',
    getMaxGamePartyMember: 'm_wMaxGamePartyMember',
    getGamePartyOption: 'm_dwGamePartyOption',
    getServerTime: 'm_serverTime',
    getMatch: 'm_pMatch',
    getGameUserMap: 'm_mapGameUser',
    getGamePartiesMap: 'm_mapGameParties',
  },
  {
    setName: 'm_name',
    setGameId: 'm_dwGameId',
    setRoomOption: 'm_dwRoomOption',
    setGameOption: 'm_dwGameOption',
    setScoreType: 'm_nScoreType',
    setWelcomeMsg: 'm_strWelcomeMsg',
    setAuditionId: 'm_dwAuditionId',
    setAuditionMode: 'm_AuditionMode',
    setGamePartyOption: 'm_dwGamePartyOption',
    setServerTime: 'm_serverTime',
  },
)

/** The room that a session is logged into: its options, tables, users, parties and match. */
export class GameRoom extends Accessors {
  /**
   * This list passes no chair count, so each of its tables takes the room's count at the moment it
   * is built.
   */
  private m_vecGameTable = new LazyList(0, (id) => new GameTable(id, this))

  /** Clears the room's options. Users, tables and parties stay until the room sends them anew. */
  reset(): void {
    this.m_dwGameId = 0
    this.m_dwRoomOption = 0
    this.m_dwGameOption = 0
    this.m_nScoreType = GameDefine.ST_NORMAL
    this.m_wChairCount = 0
    this.m_strWelcomeMsg = ''
    // Without a match, `receiveMatchInstIndex` of a user still stores the index but neither leaves
    // nor joins an instance.
    this.m_pMatch = null
    this.m_dwAuditionId = 0
    this.m_AuditionMode = GameDefine.AUDITION_MODE_NORMAL
  }

  /**
   * True only if all of `bits` are set: with the options 6, `bits` 2 fits and `bits` 3 doesn't.
   * `&` yields a signed number, so `bits | 0` makes the other side signed too; otherwise a test
   * for bit 31 would fail.
   */
  hasRoomOption(bits: number): boolean {
    return (this.m_dwRoomOption & bits) === (bits | 0)
  }

  /**
   * A limit of 0 or less becomes 1.
   */
  setMaxGamePartyMember(count: number): void {
    this.m_wMaxGamePartyMember = Math.max(1, count)
  }

  getTableFilterCount(): number {
    return this.m_tableFilterText.length
  }

  getTableFilterText(i: number): string | null {
    return this.m_tableFilterText[i] ?? null
  }

  addTableFilterText(text: string): void {
    this.m_tableFilterText.push(text)
  }

  ClearTableFilterText(): void {
    this.m_tableFilterText = []
  }

  /**
   * A number is looked up as the id, a string is compared with the names of all users. A string
   * that starts with a NUL character finds nobody.
   */
  findUser(key: number | string): GameUser | null {
    if (typeof key === 'number') return this.m_mapGameUser.get(key) ?? null
    return key.startsWith('\0') ? null : this.lowestUser((user) => user.getName() === key)
  }

  findUserByNickname(nickname: string | null | undefined): GameUser | null {
    return this.lowestUser((user) => user.getNickName() === nickname)
  }

  /**
   * Several users can fit, so the one with the lowest id wins, whatever the order in which they
   * were added: of the ids 30, 12 and 20 it keeps 30, then 12, and stays with 12.
   */
  private lowestUser(fits: (user: GameUser) => boolean): GameUser | null {
    const found = [...this.m_mapGameUser.values()].filter(fits)
    return found.reduce<GameUser | null>((low, user) => (low && low.getId() < user.getId() ? low : user), null)
  }

  addUser(user: GameUser): void {
    this.m_mapGameUser.set(user.getId(), user)
  }

  /**
   * Deletes only the map entry. A chair or a party that holds the user isn't touched, so those
   * ties have to be cut separately.
   */
  removeUser(userId: number): boolean {
    return this.m_mapGameUser.delete(userId)
  }

  /**
   * With `chairCount`, replaces all tables by new ones. Without `chairCount`, adds the table with the id `first` and
   * returns this table.
   */
  createTable(tableCount: number, chairCount: number): void
  createTable(tableId: number): GameTable | null
  createTable(first: number, chairCount?: number): GameTable | null {
    if (chairCount === undefined) {
      if (first === GameDefine.INVALID_TABLE_ID) return null
      // The list grows but never shrinks here: with 5 tables, the id 7 makes the length 8, while
      // the id 2 leaves it at 5.
      this.m_vecGameTable.length = Math.max(this.m_vecGameTable.length, first + 1)
      return this.getTable(first)
    }
    this.m_wChairCount = chairCount
    // The factory holds on to `chairCount`, so the tables of this list keep it even after `reset`
    // has set the room's own count to 0.
    this.m_vecGameTable = new LazyList(first, (id) => new GameTable(id, this, chairCount))
    return null
  }

  getTableCount(): number {
    return this.m_vecGameTable.length
  }

  getTable(tableId: number): GameTable | null {
    return this.m_vecGameTable.get(tableId)
  }

  /**
   * Only seated players count, so a table that has nothing but onlookers is empty too.
   */
  findEmptyTable(): GameTable | null {
    return [...this.m_vecGameTable].find((table) => table.getPlayerCount() === 0) ?? null
  }

  /** Of the tables with an empty chair and no running game, returns the fullest one, so that tables fill up. */
  findEmptyChairTable(): GameTable | null {
    // `createTable` refuses to add a table with this id, so the comparison in `changeTable` rules
    // out none.
    return this.changeTable(GameDefine.INVALID_TABLE_ID)
  }

  /** Like `findEmptyChairTable`, but never returns the table with the id `currentTableId`. */
  changeTable(currentTableId: number): GameTable | null {
    // Fewest empty chairs means fullest. With 3, 1 and 1 empty chairs the second table wins,
    // because `<=` keeps the earlier one on a tie. Passwords and locks play no part in the choice.
    return [...this.m_vecGameTable]
      .filter((table) => table.getId() !== currentTableId && table.hasEmptyChair() && !table.inPlaying())
      .reduce<GameTable | null>(
        (best, table) => (best && best.getEmptyChairCount() <= table.getEmptyChairCount() ? best : table),
        null,
      )
  }

  createMatch(matchId: number): Match {
    this.m_pMatch = new Match(matchId, this)
    return this.m_pMatch
  }

  findGameParty(partyId: number): GameParty | null {
    return this.m_mapGameParties.get(partyId) ?? null
  }

  addGameParty(party: GameParty): void {
    this.m_mapGameParties.set(party.getId(), party)
  }

  removeGameParty(partyId: number): boolean {
    return this.m_mapGameParties.delete(partyId)
  }
}
