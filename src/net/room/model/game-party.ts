import type { ByteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'
import { readLengthForm } from '../../core/length-update'
import { type Fields, Updatable } from '../../core/update-mask'
import { UpdateDefine } from '../../defs/update-define'
import type { GameRoom } from './game-room'
import type { GameUser } from './game-user'

/** The fields of a party that a room's updates can carry. */
export const gamePartyFields: Fields<GameParty> = {
  [UpdateDefine.GAMEPARTY_FIELD_NAME]: ['string', 'm_strName'],
  [UpdateDefine.GAMEPARTY_FIELD_SCORE]: ['int32', 'm_nScore'],
  [UpdateDefine.GAMEPARTY_FIELD_MATCH_RANK]: ['uint32', 'm_dwMatchRank'],
  [UpdateDefine.GAMEPARTY_FIELD_LEADER_ID]: ['uint32', 'm_dwLeaderId'],
}

/** Users who enter a room and play in it together. */
export class GameParty extends Updatable {
  m_strName = ''
  m_nScore = 0
  m_dwMatchRank = 0
  m_dwLeaderId = 0
  readonly m_users = new Map<number, GameUser>()

  constructor(
    readonly m_dwId: number,
    readonly m_pRoom: GameRoom,
  ) {
    super(UpdateDefine.GAMEPARTY_END)
  }

  updateField(message: ClientPacket | ByteArchive): void {
    readLengthForm(message, this, gamePartyFields, this.m_updateMask)
  }

  getId(): number {
    return this.m_dwId
  }

  getName(): string {
    return this.m_strName
  }

  setName(name: string): void {
    this.m_strName = name
  }

  getScore(): number {
    return this.m_nScore
  }

  getRank(): number {
    return this.m_dwMatchRank
  }

  /**
   * The party's leader; null while he isn't among the party's users, because the room may tell his id before he joins.
   */
  getLeader(): GameUser | null {
    return this.findUser(this.m_dwLeaderId)
  }

  getUserCount(): number {
    return this.m_users.size
  }

  getUserMap(): Map<number, GameUser> {
    return this.m_users
  }

  isFull(): boolean {
    return this.m_users.size >= this.m_pRoom.getMaxGamePartyMember()
  }

  findUser(userId: number): GameUser | null {
    return this.m_users.get(userId) ?? null
  }

  addUser(user: GameUser): void {
    this.m_users.set(user.getId(), user)
    user.setGameParty(this)
  }

  removeUser(userId: number): boolean {
    this.m_users.get(userId)?.setGameParty(null)
    return this.m_users.delete(userId)
  }
}
