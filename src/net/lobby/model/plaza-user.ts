/*
 * Holds what belongs to the logged-in player on top of the plain values of `UserProfile`: a map by
 * id for each kind of possession, and at most one team. Messages fill the maps through the
 * setters, and screens look entries up by id. The map getters hand out the live maps, not copies,
 * so a change made by a caller changes the player. One object serves several logins, and `reset`
 * empties it in between.
 */
import { AristocratInfo, type AristocratLevelData } from '../../defs/user-def'
import type { GameBoxInfo } from './game-box-info'
import type { Quest } from './quest'
import { Team } from './team'
import type { UserGameInfo } from './user-game-info'
import { UserItem } from './user-item'
import { UserProfile } from './user-profile'

export interface EquipSlot {
  slotId: number
  itemId: number
  allowEquip: boolean
}

/** The player, with his items, quests, private rooms and team. */
export class PlazaUser extends UserProfile {
  private readonly items = new Map<number, UserItem>()
  private readonly equipSlots = new Map<number, EquipSlot>()
  private readonly quests = new Map<number, Quest>()
  private readonly gameInfos = new Map<number, UserGameInfo>()
  private readonly boxes = new Map<number, GameBoxInfo>()
  private readonly aristocrats = new Map<number, AristocratInfo>()
  private team: Team | null = null

  getItemByID(id: number): UserItem | null {
    return this.items.get(id) ?? null
  }

  getItemMap(): Map<number, UserItem> {
    return this.items
  }

  clearAllItem(): void {
    this.items.clear()
  }

  /**
   * Sets how many of an item the player has. With `bundleId` and `availableTime`, also adds or updates an `ItemBatch`.
   */
  setItem(itemId: number, count: number, timeExpired: number, bundleId?: number, availableTime?: number): void {
    // An entry is made even for a count of 0, so a non-null result of `getItemByID` doesn't mean
    // that the player has the item.
    const item = this.items.get(itemId) ?? new UserItem(itemId, 0, 0)
    this.items.set(itemId, item)
    // Count and expiry are those of the latest call, not a sum over the batches: calls with 2, 9
    // and 3 leave 3.
    item.count = count
    item.timeExpired = timeExpired
    // A missing or zero `bundleId` or `availableTime` ends here and leaves earlier batches alone.
    if (!bundleId || !availableTime) return

    item.data ??= []
    const known = item.data.findIndex(
      (batch) =>
        batch.bundleId === bundleId && batch.availableTime === availableTime && batch.timeExpired === timeExpired,
    )
    // A batch is known by bundle, start and expiry together. If all three match, it is replaced in
    // its place; otherwise the index equals the length, which appends it.
    item.data[known < 0 ? item.data.length : known] = { count, timeExpired, bundleId, availableTime }
  }

  setEquipSlotInfo(slotId: number, itemId: number, allowEquip: boolean): void {
    this.equipSlots.set(slotId, { slotId, itemId, allowEquip })
  }

  findEquipSlot(slotId: number): EquipSlot | null {
    return this.equipSlots.get(slotId) ?? null
  }

  getEquipSlots(): Map<number, EquipSlot> {
    return this.equipSlots
  }

  clearEquipSlots(): void {
    this.equipSlots.clear()
  }

  /**
   * False for a slot that has no entry. `allowEquip` plays no part.
   */
  isItemEquiped(itemId: number, slotId: number): boolean {
    return this.equipSlots.get(slotId)?.itemId === itemId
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

  getQuestMap(): Map<number, Quest> {
    return this.quests
  }

  findUserGameInfo(gameId: number): UserGameInfo | null {
    return this.gameInfos.get(gameId) ?? null
  }

  addUserGameInfo(info: UserGameInfo): void {
    this.gameInfos.set(info.getGameId(), info)
  }

  clearUserGameInfo(): void {
    this.gameInfos.clear()
  }

  /**
   * Gives 0 for a game without a record, so the result doesn't tell that apart from a score of 0.
   */
  getScore(gameId: number): number {
    return this.gameInfos.get(gameId)?.getScore() ?? 0
  }

  addGameBoxInfo(box: GameBoxInfo): void {
    this.boxes.set(box.getBoxCode(), box)
  }

  findGameBoxInfo(code: number): GameBoxInfo | null {
    return this.boxes.get(code) ?? null
  }

  getGameboxInfoMap(): Map<number, GameBoxInfo> {
    return this.boxes
  }

  removeGameBoxInfo(code: number): void {
    this.boxes.delete(code)
  }

  clearGameBoxeInfo(): void {
    this.boxes.clear()
  }

  /**
   * Replaces the current team, if there is one; nothing is carried over from it.
   */
  createTeam(teamId: string, captainId: number, teamSize: number, roomId: number, inviteCode: number): Team {
    const team = new Team()
    team.setTeamId(teamId)
    team.setCaptainId(captainId)
    team.setTeamSize(teamSize)
    team.setRoomId(roomId)
    team.setInviteCode(inviteCode)
    this.team = team
    return team
  }

  getTeam(): Team | null {
    return this.team
  }

  clearTeam(): void {
    this.team = null
  }

  /**
   * The player's points and level in an aristocrat scheme. If he has none, returns a new empty record, which isn't
   * stored.
   */
  getAristocratInfoById(schemeId: number): AristocratInfo {
    return this.aristocrats.get(schemeId) ?? new AristocratInfo()
  }

  /**
   * Tells a stored record from the empty one that `getAristocratInfoById` makes up.
   */
  hasAristocratInfo(schemeId: number): boolean {
    return this.aristocrats.has(schemeId)
  }

  setAristocratInfo(schemeId: number, info: AristocratInfo): void {
    this.aristocrats.set(schemeId, info)
  }

  setAristocratLevelData(schemeId: number, levelData: AristocratLevelData): void {
    const info = this.getAristocratInfoById(schemeId)
    info.levelDataMap.set(levelData.level, levelData)
    // Needed for the first level of a scheme, because the record is then a new one that no map
    // holds yet.
    this.aristocrats.set(schemeId, info)
  }

  /** Clears the player's data before another login. His team and the time of his last login stay. */
  reset(): void {
    // Copies the fields of a fresh profile over this object. The login time is read before the
    // copying starts and comes last, so it wins. A `UserProfile` has none of the fields declared
    // in this class, so the maps need the calls below, and `team` stays.
    Object.assign(this, new UserProfile(), { lastLoginTime: this.lastLoginTime })
    this.destroy()
    this.clearQuests()
    this.clearAllItem()
    this.clearEquipSlots()
  }

  /**
   * Clears only these three maps; items, equipment slots, quests and team are left, and `reset`
   * empties the first three of those itself.
   */
  destroy(): void {
    this.clearUserGameInfo()
    this.clearGameBoxeInfo()
    this.aristocrats.clear()
  }
}

export const theMyself = new PlazaUser()
