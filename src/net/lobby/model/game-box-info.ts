/*
 * Holds what the lobby has told about one private room. `updateField` passes an update through the
 * field table at the end, which leads each id to a property, and marks the changed fields in the
 * inherited mask.
 */
import type { ByteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'
import { readLengthForm } from '../../core/length-update'
import { type Fields, Updatable } from '../../core/update-mask'
import { UpdateDefine } from '../../defs/update-define'

/** A private room of the player. */
export class GameBoxInfo extends Updatable {
  /**
   * These must stay public, because `Fields` can name only public properties.
   */
  gameId = 0
  roomId = 0
  round = 0
  createTime = 0
  userCount = 0
  tableFlag = 0

  constructor(private readonly boxCode: number) {
    // Sets the size of the mask, so the ids in the table must lie below it.
    super(UpdateDefine.USER_BOX_END)
  }

  getBoxCode(): number {
    return this.boxCode
  }
  getGameId(): number {
    return this.gameId
  }
  getRoomId(): number {
    return this.roomId
  }
  getRound(): number {
    return this.round
  }
  getCreateTime(): number {
    return this.createTime
  }
  getUserCount(): number {
    return this.userCount
  }
  getTableFlag(): number {
    return this.tableFlag
  }
  hasUpdateMask(): boolean {
    return this.m_updateMask.any()
  }

  updateField(message: ClientPacket | ByteArchive): void {
    readLengthForm(message, this, gameBoxInfoFields, this.m_updateMask)
  }
}

/**
 * The compiler checks that each property can take a value of the named type. An int64 becomes a
 * plain number, which is exact only up to 2 ** 53.
 */
export const gameBoxInfoFields: Fields<GameBoxInfo> = {
  [UpdateDefine.USER_BOX_FIELD_CREATE_TIME]: ['int64', 'createTime'],
  [UpdateDefine.USER_BOX_FIELD_GAME_ID]: ['uint32', 'gameId'],
  [UpdateDefine.USER_BOX_FIELD_ROOM_ID]: ['uint32', 'roomId'],
  [UpdateDefine.USER_BOX_FIELD_SETUP_ROUND]: ['uint16', 'round'],
  [UpdateDefine.USER_BOX_FIELD_PLAYER_COUNT]: ['uint16', 'userCount'],
  [UpdateDefine.USER_BOX_FIELD_TABLE_FLAG]: ['uint8', 'tableFlag'],
}
