/*
 * Holds a team of lobby users: its own data, and its members by user id. Team has plain setters
 * that take values already read from a message, while a TeamUser reads its own fields from the
 * message through the table between the two classes. Neither class keeps an update mask, so
 * whoever handles a message must tell others what has changed.
 */
import type { ByteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'
import { readLengthForm } from '../../core/length-update'
import type { Fields } from '../../core/update-mask'
import { UpdateDefine } from '../../defs/update-define'

export class TeamUser {
  nickname = ''
  faceId = 0
  customFace = ''
  wealth = 0
  happyBean = 0
  /** 0 when the member is ready. */
  teamStatus = 1
  onlineStatus = 0

  /**
   * The id is not in the field table, so it must be given here; updates can't set it later.
   */
  constructor(private readonly id = 0) {}

  getId(): number {
    return this.id
  }
  getNickName(): string {
    return this.nickname
  }
  getFaceId(): number {
    return this.faceId
  }
  getCustomFace(): string {
    return this.customFace
  }
  getWealth(): number {
    return this.wealth
  }
  getHappBean(): number {
    return this.happyBean
  }
  getTeamStatus(): number {
    return this.teamStatus
  }
  getOnlineStatus(): number {
    return this.onlineStatus
  }

  setTeamStatus(status: number): void {
    this.teamStatus = status
  }

  /**
   * Changes only the fields that the message carries. No mask is passed, so nothing records which
   * fields they were.
   */
  updateField(message: ClientPacket | ByteArchive): void {
    readLengthForm(message, this, teamUserFields)
  }
}

/**
 * Both states are signed bytes, so they can be negative; the other numbers can't.
 */
export const teamUserFields: Fields<TeamUser> = {
  [UpdateDefine.PLAZA_TEAM_MEM_FIELD_NICKNAME]: ['string', 'nickname'],
  [UpdateDefine.PLAZA_TEAM_MEM_FIELD_FACE_ID]: ['uint32', 'faceId'],
  [UpdateDefine.PLAZA_TEAM_MEM_FIELD_CUSTOM_FACE]: ['string', 'customFace'],
  [UpdateDefine.PLAZA_TEAM_MEM_FIELD_WEALTH]: ['uint32', 'wealth'],
  [UpdateDefine.PLAZA_TEAM_MEM_FIELD_HAPPY_BEAN]: ['uint32', 'happyBean'],
  [UpdateDefine.PLAZA_TEAM_MEM_FIELD_TEAM_STATUS]: ['int8', 'teamStatus'],
  [UpdateDefine.PLAZA_TEAM_MEM_FIELD_ONLINE_STATUS]: ['int8', 'onlineStatus'],
}

/** Users of the lobby who go into a room together. */
export class Team {
  private teamId = ''
  private captainId = 0
  private teamSize = 0
  private roomId = 0
  private inviteCode = 0
  private teamStatus = 0
  /**
   * Keyed by user id, in the order in which the members were added.
   */
  private readonly members = new Map<number, TeamUser>()

  getTeamId(): string {
    return this.teamId
  }
  getCaptainId(): number {
    return this.captainId
  }
  getTeamSize(): number {
    return this.teamSize
  }
  getRoomId(): number {
    return this.roomId
  }
  getInviteCode(): number {
    return this.inviteCode
  }
  getTeamStatus(): number {
    return this.teamStatus
  }

  setTeamId(id: string): void {
    this.teamId = id
  }
  setCaptainId(id: number): void {
    this.captainId = id
  }
  setTeamSize(size: number): void {
    this.teamSize = size
  }
  setRoomId(id: number): void {
    this.roomId = id
  }
  setInviteCode(code: number): void {
    this.inviteCode = code
  }
  setTeamStatus(status: number): void {
    this.teamStatus = status
  }

  /** The member with this id; adds him if the team doesn't have him yet. */
  getTeamUser(userId: number): TeamUser {
    // Setting a known member again changes neither the object nor his place in the map. To ask
    // whether somebody is in the team, look in getTeamUserMap, because asking here would add him.
    const member = this.members.get(userId) ?? new TeamUser(userId)
    this.members.set(userId, member)
    return member
  }

  clearTeamUser(userId: number): void {
    this.members.delete(userId)
  }

  /**
   * This is the team's own map, not a copy, so changes made to it change the team.
   */
  getTeamUserMap(): Map<number, TeamUser> {
    return this.members
  }
}
