import { i16, i32, i64, u16 } from '../../src/net/core/byte-archive'
import { mfc } from '../../src/net/core/wire'
import { lmb_opcodes as lmb } from '../../src/net/defs/lmb-opcodes'
import type { ClientLine } from '../line'
import type { Lobby } from '../lobby'
import type { User } from '../users'
import * as records from './records'
import { showToTeam } from './team-requests'
import { count, sized } from './wire'

/** A user who has logged in to the lobby. Tells his client of everything that changes about him. */
export class Visitor {
  /**
   * The token that the user gets when he logs in to the bank; "" before that login. His client must send the token
   * with `LMB_SUB_USER_WITHDRAW_WEALTH`, the request that takes eggs (the currency `wealth`) out of the bank.
   */
  bankToken = ''
  private readonly unwatch: () => void

  constructor(
    readonly user: User,
    readonly line: ClientLine,
    readonly lobby: Lobby,
  ) {
    this.unwatch = user.watch({
      profile: (changed) => {
        this.tellUser(lmb.LMB_SUB_R_USER_UPDATE, records.userUpdate(user, changed))
        showToTeam(this)
      },
      vip: () => this.tellUser(lmb.LMB_SUB_R_USER_UPDATE_ARISTOCRAT_INFO, ...records.vipUpdate(user)),
      item: (id) => this.tell(lmb.LMB_MDM_ITEM, lmb.LMB_SUB_R_ITEM_UPDATE_OWN_DATA, ...records.itemUpdate(user, id)),
      slot: (id) =>
        this.tell(lmb.LMB_MDM_EQUIPSLOT, lmb.LMB_SUB_R_EQUIPSLOT_UPDATE_SLOTS, u16(1), ...records.slotRecord(user, id)),
      quest: (id) => {
        const quest = user.quests.get(id)
        if (quest) this.tell(lmb.LMB_MDM_QUEST, lmb.LMB_SUB_R_QUEST_UPDATE_PROGRESS, id, records.questUpdate(quest))
      },
      mail: () => this.tellMail(),
      letter: (id, title) => this.tell(lmb.LMB_MDM_MAIL, lmb.LMB_SUB_R_MAIL_NEW_LETTER, id, i32(0), '系统', title),
    })
  }

  leave(): void {
    this.unwatch()
  }

  tell(main: number, sub: number, ...body: unknown[]): void {
    this.line.send(main, sub, body)
  }

  tellUser(sub: number, ...body: unknown[]): void {
    this.line.send(lmb.LMB_MDM_USER, sub, body)
  }

  tellMail(): void {
    const { system, user } = this.user.unreadMail
    this.tell(lmb.LMB_MDM_MAIL, lmb.LMB_SUB_R_MAIL_UNREAD_COUNT, u16(system), u16(user))
  }

  /** Sends the client all messages that it expects after a login, in the expected order. */
  welcome(requestId: number): void {
    const { user } = this
    const identity = [i32(0), user.id, mfc(user.profile.account), i16(0), false, '']
    const visit = [user.isFirstLogin, i64(user.lastLogin)]
    this.line.send(lmb.LMB_MDM_USER, lmb.LMB_SUB_R_USER_LOGIN, [...identity, ...visit], requestId)
    user.isFirstLogin = false
    user.lastLogin = this.lobby.now()

    this.tellUser(lmb.LMB_SUB_R_USER_CREATE, records.userRecord(user))
    this.tellUser(lmb.LMB_SUB_R_USER_QUERY_ARISTOCRAT_INFO, u16(1), ...records.vipRecord(user, this.lobby.now()))
    if (Object.keys(user.labels).length > 0)
      this.tellUser(lmb.LMB_SUB_R_USER_THOUSAND_FACES, JSON.stringify({ labels: user.labels }))
    this.tellItems()
    const slots = [...user.slots.keys()].flatMap((id) => records.slotRecord(user, id))
    this.tell(lmb.LMB_MDM_EQUIPSLOT, lmb.LMB_SUB_R_EQUIPSLOT_UPDATE_SLOTS, u16(user.slots.size), ...slots)
    const quests = [...user.quests].flatMap(([id, quest]) => sized(id, records.questUpdate(quest)))
    this.tell(lmb.LMB_MDM_QUEST, lmb.LMB_SUB_R_QUEST_CREATE_PROGRESS, u16(user.quests.size), ...quests)
    this.tellMail()
    this.tellPlace()
    this.tell(lmb.LMB_MDM_PLAZA, lmb.LMB_SUB_R_PLAZA_INIT_FINISHED)
    showToTeam(this)
  }

  private tellItems(): void {
    const items = [...this.user.items.keys()].map((id) => records.itemRecord(this.user, id))
    const list = items.flatMap((item) => [count(item.length), item])
    // The last 0 is the length of a second list, which is always empty here. That list is for items that can be used
    // only within a span of time.
    this.tell(lmb.LMB_MDM_ITEM, lmb.LMB_SUB_R_ITEM_OWN_DATA_LIST_V2, u16(items.length), ...list, u16(0))
  }

  /**
   * Leads the client back to the table at which the user sits. If a hand is on at a table that isn't private, the
   * client is told the room. In all other cases the client gets an empty list of private tables. This list makes the
   * client ask for the user's private table, and open the hall if there is none.
   */
  private tellPlace(): void {
    const place = this.lobby.rooms.placeOf(this.user.id)
    if (place?.isPlaying && !place.box) {
      this.tellUser(lmb.LMB_SUB_R_USER_WEALTHROOM_LOCKED2, place.roomId, '您有未完成的牌局')
    } else this.tellUser(lmb.LMB_SUB_R_USER_QUERY_CREATED_BOX_LIST, u16(0))
  }
}
