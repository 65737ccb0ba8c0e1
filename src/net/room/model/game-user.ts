/*
 * Adds behaviour to the user record: taking and leaving seats, reading status bits, keeping score,
 * and following changes of match and party. A seat change first makes the user leave his old
 * place; the table then writes the new table, chair id and status back into him. The `receive`
 * methods pass a new value on to the match instance or the party concerned. Invitations are stored
 * twice, with the sender and with the invited user, and the methods here change both maps
 * together.
 */
import { clock } from '../../../platform/base/clock'
import type { ByteArchive } from '../../core/byte-archive'
import { readTyped } from '../../core/update-mask'
import { GameDefine } from '../../defs/game-define'
import { UpdateDefine } from '../../defs/update-define'
import type { Quest } from '../../lobby/model/quest'
import type { UserItem } from '../../lobby/model/user-item'
import type { GameParty } from './game-party'
import type { GameRoom } from './game-room'
import { gameUserFields } from './game-user-fields'
import { type EquipSlot, GameUserRecord } from './game-user-record'
import type { MatchInstance } from './match-instance'
import type { MatchObject } from './match-object'

/**
 * Leads from a result code to the name of the counter that `updateScore` raises. `as const` keeps
 * the names as literal types, so `this[round]++` is checked as a number field.
 */
const roundOfResult = {
  [GameDefine.GAME_RESULT_WIN]: 'winRound',
  [GameDefine.GAME_RESULT_LOST]: 'lostRound',
  [GameDefine.GAME_RESULT_DRAW]: 'drawRound',
  [GameDefine.GAME_RESULT_FLEE]: 'fleeRound',
  [GameDefine.GAME_RESULT_BREAK]: 'breakRound',
} as const

/** A user as a room knows him. */
export class GameUser extends GameUserRecord {
  constructor(id?: number, room?: GameRoom | null) {
    super()
    // Either argument alone is ignored: `new GameUser(5)` keeps the id 0. A `room` of `null`
    // counts as given.
    if (id !== undefined && room !== undefined) {
      this.id = id
      this.room = room
    }
  }

  destroy(): void {}

  /**
   * Reads an update of the user. Returns false if the update can't be read to its end. Then the rest of the message
   * can't be read either.
   */
  updateField(archive: ByteArchive, types: ArrayLike<number>): boolean {
    return readTyped(archive, this, gameUserFields, types, this.m_updateMask)
  }

  override clearUpdateMask(): void {
    // Has to come before `super.clearUpdateMask()`, which clears the mark that is tested here.
    if (this.isFieldUpdate(UpdateDefine.USER_GAME_FIELD_GAMEPARTY_ID)) this.leftGameParty = null
    super.clearUpdateMask()
  }

  getNumber(): number {
    return this.number || this.id
  }

  getGameExtData(i: number): number {
    return this.gameExtData[i] ?? 0
  }

  setGameExtData(i: number, value: number): void {
    if (i >= GameDefine.GAME_EXT_DATA_COUNT) return
    this.gameExtData[i] = value
    // Relies on consecutive numbers for the extra data fields: index 2 marks
    // `USER_GAME_FIELD_GAME_EXT_DATA1` + 2.
    this.m_updateMask.set(UpdateDefine.USER_GAME_FIELD_GAME_EXT_DATA1 + i)
  }

  /**
   * A single common bit is enough, unlike in `hasRoomOption` of the room, which wants all of them.
   * With `bits` 0 the answer is false.
   */
  hasRoomRight(bits: number): boolean {
    return (this.roomRight & bits) !== 0
  }

  /**
   * Leaves out the other flags, so a seated user who goes offline still counts as sitting.
   */
  private gameStatus(): number {
    return this.status & GameDefine.ROOM_US_GAME_MASK
  }

  inFree(): boolean {
    return this.gameStatus() === GameDefine.ROOM_US_GAME_FREE
  }

  inSit(): boolean {
    return this.gameStatus() === GameDefine.ROOM_US_GAME_SIT
  }

  inReady(): boolean {
    return this.gameStatus() === GameDefine.ROOM_US_GAME_READY
  }

  inLookon(): boolean {
    return this.gameStatus() === GameDefine.ROOM_US_GAME_LOOKON
  }

  inPlay(): boolean {
    return this.gameStatus() === GameDefine.ROOM_US_GAME_PLAY
  }

  isOffLine(): boolean {
    return (this.status & GameDefine.ROOM_US_OFFLINE) !== 0
  }

  isMatchingTable(): boolean {
    return (this.status & GameDefine.ROOM_US_MATCHING_TABLE) !== 0
  }

  getLastGameStatus(): number {
    return this.lastStatus & GameDefine.ROOM_US_GAME_MASK
  }

  /**
   * Adds numbers instead of joining bits: the status without its lowest four bits, shifted down,
   * plus the game state, plus 1. A status of 0 gives 1.
   */
  getClientStatus(): number {
    return (this.status >>> 4) + this.gameStatus() + 1
  }

  setStatus(status: number, keepLast = false): void {
    // An unchanged status returns early, so `lastStatus` keeps the older, different value.
    // `setGameStatus` has no such check and overwrites `lastStatus` even when nothing changes.
    if (status === this.status) return
    if (!keepLast) this.lastStatus = this.status
    this.status = status
  }

  setGameStatus(gameStatus: number, keepLast = false): void {
    if (!keepLast) this.lastStatus = this.status
    this.status = ((this.status & ~GameDefine.ROOM_US_GAME_MASK) | gameStatus) >>> 0
  }

  getPlayRound(): number {
    return this.winRound + this.lostRound + this.drawRound + this.fleeRound + this.breakRound
  }

  /** The share of `rounds` in all rounds, in ten-thousandths. */
  private rate(rounds: number): number {
    // 3 of 8 rounds give 3750, and 1 of 3 gives 3333, rounded down. With no rounds at all the
    // divisor becomes 1, so the rate is 0 and not `NaN`.
    return Math.floor((10000 * rounds) / (this.getPlayRound() || 1)) & 0xffff
  }

  getWinRate(): number {
    return this.rate(this.winRound)
  }

  getLostRate(): number {
    return this.rate(this.lostRound)
  }

  getDrawRate(): number {
    return this.rate(this.drawRound)
  }

  getFleeRate(): number {
    return this.rate(this.fleeRound)
  }

  getBreakRate(): number {
    return this.rate(this.breakRound)
  }

  updateScore(result: number, delta: number): void {
    this.score += delta
    // An unknown result code finds no counter; then only the score changes.
    const round = roundOfResult[result]
    if (round) this[round]++
  }

  getTableId(): number {
    return this.table?.getId() ?? GameDefine.INVALID_TABLE_ID
  }

  private isAt(tableId: number, chairId: number): boolean {
    return this.getTableId() === tableId && this.chairId === chairId
  }

  sitDown(tableId: number, chairId: number): void {
    const table = this.room?.getTable(tableId)
    // An onlooker's `chairId` may be the very chair that he wants to sit on, so being at that
    // place counts as done only if he doesn't look on.
    if (!table || (this.isAt(tableId, chairId) && !this.inLookon())) return
    this.rememberSeat()
    // Must come before `setChair`, since `standUp` finds the old place through `table` and
    // `chairId`, which `setChair` overwrites.
    if (!this.inFree()) this.standUp()
    table.setChair(chairId, this)
    // Set last, because `standUp` resets it to 0. Milliseconds become whole seconds.
    this.sitDownTime = Math.floor(clock.now() / 1000)
  }

  lookon(tableId: number, chairId: number): void {
    const table = this.room?.getTable(tableId)
    if (!table || (this.isAt(tableId, chairId) && this.inLookon())) return
    if (!this.inFree()) this.standUp()
    table.addLooker(chairId, this)
  }

  standUp(): void {
    if (this.inFree() || !this.table) return
    // Saved first, because leaving the table wipes `table` and `chairId`.
    this.rememberSeat()
    // `status` doesn't tell whether the user sits or looks on, because the room may change `status` while the user
    // stays at his place. So look for him among the onlookers first.
    if (this.table.removeLooker(this)) return
    this.table.setChair(this.chairId, null)
    this.sitDownTime = 0
  }

  private rememberSeat(): void {
    if (!this.table) return
    this.lastTableId = this.table.getId()
    this.lastChairId = this.chairId
  }

  hasMatchFlags(bits: number): boolean {
    return (this.matchFlags & bits) !== 0
  }

  setMatchInstance(instance: MatchInstance | null): void {
    this.lastMatchInstance = this.matchInstance
    this.matchInstance = instance
  }

  resetLastMatchInstance(): void {
    this.lastMatchInstance = null
  }

  setMatchObject(object: MatchObject | null): void {
    // The old object lets go before the new one is linked. If both are the same object, the
    // reverse order would leave its `user` at `null`.
    if (this.matchObject) this.matchObject.user = null
    this.matchObject = object
    if (object) object.user = this
  }

  /**
   * Calls the instance only when the finished flag flips, so receiving it twice reports it once.
   * The new flags are stored before the call, so the handlers already see them.
   */
  receiveMatchFlags(flags: number): void {
    const wasFinished = this.hasMatchFlags(GameDefine.USER_MATCH_FLAG_FINISHED)
    this.matchFlags = flags
    const isFinished = this.hasMatchFlags(GameDefine.USER_MATCH_FLAG_FINISHED)
    if (isFinished && !wasFinished) this.matchInstance?.handleMatcherFinished(this)
    if (wasFinished && !isFinished) this.matchInstance?.handleMatcherReset(this)
  }

  receiveMatchInstIndex(index: number): void {
    this.matchInstIndex = index
    const match = this.room?.getMatch()
    if (!match) return
    // The user leaves the old instance before he joins the new one. An index without an instance
    // leaves him in none.
    this.matchInstance?.removeMatcher(this)
    if (index !== GameDefine.INVALID_MATCH_INST_INDEX) match.getInstance(index)?.addMatcher(this)
  }

  /**
   * 0 means that the user has left his party. An id that the room doesn't know changes nothing.
   */
  receiveGamePartyId(id: number): void {
    if (id !== 0) {
      this.room?.findGameParty(id)?.addUser(this)
    } else {
      // Saved before `removeUser`, so the old party stays reachable even if `gameParty` is reset
      // on the way.
      this.leftGameParty = this.gameParty
      this.gameParty?.removeUser(this.id)
    }
  }

  /**
   * When a user joins a party, the invitations that he has received are deleted. When he leaves his party, the
   * invitations that he has sent are deleted.
   */
  setGameParty(party: GameParty | null): void {
    this.gameParty = party
    if (party) this.clearInvitedJoinGamePartyUsers()
    else this.clearInviteJoinGamePartyUsers()
  }

  isGamePartyCreator(): boolean {
    return this.gameParty?.getLeader() === this
  }

  addInviteJoinGamePartyUser(user: GameUser): void {
    this.invitesSent.set(user.id, user)
    user.invitesReceived.set(this.id, this)
  }

  removeInviteJoinGamePartyUser(userId: number): boolean {
    // Must precede the deletion below, because the invited user is found through this entry.
    this.invitesSent.get(userId)?.invitesReceived.delete(this.id)
    return this.invitesSent.delete(userId)
  }

  clearInviteJoinGamePartyUsers(): void {
    // Goes through a copy of the keys, because each call deletes from the map.
    for (const id of [...this.invitesSent.keys()]) this.removeInviteJoinGamePartyUser(id)
  }

  clearInvitedJoinGamePartyUsers(): void {
    // Lets each sender withdraw his invitation, which also deletes the entry on this side.
    for (const user of [...this.invitesReceived.values()]) user.removeInviteJoinGamePartyUser(this.id)
  }

  getInviteJoinGamePartyUserCount(): number {
    return this.invitesSent.size
  }

  getInvitedJoinGamePartyUserCount(): number {
    return this.invitesReceived.size
  }

  findInviteJoinGamePartyUser(userId: number): GameUser | null {
    return this.invitesSent.get(userId) ?? null
  }

  findInvitedJoinGamePartyUser(userId: number): GameUser | null {
    return this.invitesReceived.get(userId) ?? null
  }

  getItemByID(itemId: number): UserItem | null {
    return this.items.get(itemId) ?? null
  }

  clearAllItem(): void {
    this.items.clear()
  }

  setItem(itemId: number, count: number, timeExpired: number): void {
    const item = this.items.get(itemId)
    // Changes the existing object in place, so code that holds the item sees the new values. An
    // unknown id is ignored.
    if (item) Object.assign(item, { itemId, count, timeExpired })
  }

  setEquipSlotInfo(slotId: number, itemId: number, allowEquip: boolean): void {
    this.equipSlots.set(slotId, { slotId, itemId, allowEquip })
  }

  findEquipSlot(slotId: number): EquipSlot | null {
    return this.equipSlots.get(slotId) ?? null
  }

  clearEquipSlots(): void {
    this.equipSlots.clear()
  }

  findQuest(id: number): Quest | null {
    return this.quests.get(id) ?? null
  }

  addQuest(quest: Quest): void {
    this.quests.set(quest.getId(), quest)
  }

  clearQuests(): void {
    this.quests.clear()
  }
}
