/*
 * Turns the lobby's messages on system, plaza, mail, items, quests, equip slots and the mall into
 * changes of the shared models and signals of the session. Each table maps a sub opcode to a
 * handler. Messages that change no model use notice, which reads values of the given types and
 * fires them with a signal. The other handlers read the values in wire order and, where they fire
 * a signal, store the data first, so that a listener finds the models up to date.
 */
import type { ByteArchive } from '../core/byte-archive'
import { CustomSerializer } from '../core/custom-serializer'
import { eachEntry, eachRecord, notice } from '../core/wire'
import { lmb_opcodes as lmb } from '../defs/lmb-opcodes'
import { SIG_NAME as SIG } from '../defs/sig-tag'
import { theObjectMgr } from './model/object-mgr'
import { theMyself } from './model/plaza-user'
import { Quest } from './model/quest'
import type { Handlers } from './wire'

export const systemHandlers: Handlers = {
  // Stores the versions in the session and fires no signal.
  [lmb.LMB_SUB_R_SYS_SERVER](session, a) {
    session.serverVersion = a.text()
    session.protoVersion = a.u32()
  },

  [lmb.LMB_SUB_R_SYS_SYNC]: notice(SIG.sigSystemSync, 'int64'),
}

export const plazaHandlers: Handlers = {
  [lmb.LMB_SUB_R_PLAZA_MESSAGE](session, a) {
    // Arguments are evaluated from left to right, so their order here is also the order on the
    // wire.
    session.doTrigger(SIG.sigPlazaMessage, a.u8(), a.u32(), CustomSerializer.MfcLoadString(a))
  },

  [lmb.LMB_SUB_R_PLAZA_NOTIFY_MESSAGE]: notice(SIG.sigPlazaNotifyMsg, 'string'),
  [lmb.LMB_SUB_R_PLAZA_INIT_FINISHED]: notice(SIG.sigPlazaInitFinished),
}

export const mailHandlers: Handlers = {
  [lmb.LMB_SUB_R_MAIL_UNREAD_COUNT]: notice(SIG.sigMailUnread, 'uint16', 'uint16'),
  [lmb.LMB_SUB_R_MAIL_NEW_LETTER]: notice(SIG.sigMailNewLetter, 'uint32', 'int32', 'string', 'string'),
}

export const itemHandlers: Handlers = {
  [lmb.LMB_SUB_R_ITEM_OWN_DATA_LIST](session, a) {
    eachEntry(a, a.u16(), () => {
      const id = a.u32()
      theMyself.setItem(id, a.u16(), a.i64())
      session.doTrigger(SIG.sigItem, id)
    })
  },

  // The message holds two lists, each with its own count: first plain items, then items with a
  // batch. Both must be read, in this order.
  [lmb.LMB_SUB_R_ITEM_OWN_DATA_LIST_V2](session, a) {
    const eachItem = (read: (id: number, r: ByteArchive) => void) =>
      eachRecord(
        a,
        a.u16(),
        (r) => {
          const id = r.u32()
          read(id, r)
          session.doTrigger(SIG.sigItem, id)
        },
        CustomSerializer.MfcLoadCount,
      )
    eachItem((id, r) => theMyself.setItem(id, r.u32(), r.i64()))
    eachItem((id, r) => {
      // On the wire the start time comes before the bundle, but setItem takes the bundle first.
      const [count, expired, available, bundle] = [r.u32(), r.i64(), r.i64(), r.u64()]
      theMyself.setItem(id, count, expired, bundle, available)
    })
  },

  [lmb.LMB_SUB_R_ITEM_UPDATE_OWN_DATA](session, a) {
    // The count here has 16 bits. If the message goes on, a 32-bit count replaces it, as 70000
    // wouldn't fit in the short one.
    const [id, shortCount, expired] = [a.u32(), a.u16(), a.i64()]
    if (a.peek() > 0) {
      const [count, available, bundle] = [a.u32(), a.i64(), a.u64()]
      theMyself.setItem(id, count, expired, bundle, available)
    } else theMyself.setItem(id, shortCount, expired)
    session.doTrigger(SIG.sigItem, id)
  },

  [lmb.LMB_SUB_R_ITEM_BUY]: notice(SIG.sigItemBuy, 'uint8'),
  [lmb.LMB_SUB_R_ITEM_PRESENT]: notice(SIG.sigItemPresent, 'uint8'),
  [lmb.LMB_SUB_R_ITEM_USE](session, a) {
    // The lobby may leave out the last number, which then reads as 0.
    session.doTrigger(SIG.sigItemUse, ...a.pop(['int32']), a.u32())
  },
  [lmb.LMB_SUB_R_ITEM_COMPOSE]: notice(SIG.sigItemCompose, 'int32'),
  [lmb.LMB_SUB_R_ITEM_DECOMPOSE]: notice(SIG.sigItemDecompose, 'int32'),
  [lmb.LMB_SUB_R_ITEM_RECYCLE]: notice(SIG.sigItemRecycle, 'int32'),
}

/**
 * Adds the quest to the user before its progress is read, so the caller must still call
 * updateField.
 */
function newQuest(id: number): Quest {
  const quest = new Quest(id)
  quest.reset(theObjectMgr.findQuestPrototype(id))
  theMyself.addQuest(quest)
  return quest
}

export const questHandlers: Handlers = {
  [lmb.LMB_SUB_R_QUEST_CREATE_PROGRESS](session, a) {
    eachRecord(a, a.u16(), (r) => newQuest(r.u32()).updateField(r))
    session.doTrigger(SIG.sigQuestCreateProgress)
  },

  [lmb.LMB_SUB_R_QUEST_UPDATE_PROGRESS](session, a) {
    const id = a.u32()
    // Looked up before newQuest adds the quest; the signal's last value tells whether the quest is
    // new.
    const known = theMyself.findQuest(id)
    const quest = known ?? newQuest(id)
    quest.updateField(a)
    session.doTrigger(SIG.sigQuestUpdateProgress, id, !known)
  },

  [lmb.LMB_SUB_R_QUEST_QUERY_REWARD_COUNT]: notice(SIG.sigQueryRewardCount, 'uint32', 'uint16'),
  [lmb.LMB_SUB_R_QUEST_REWARD_COUNT_CHANGE]: notice(SIG.sigQuestRewardCountChange, 'uint32', 'uint16'),
}

export const equipSlotHandlers: Handlers = {
  [lmb.LMB_SUB_R_EQUIPSLOT_EQUIP]: notice(SIG.sigEquipSlotEquip, 'int32'),
  [lmb.LMB_SUB_R_EQUIPSLOT_UNWIELD]: notice(SIG.sigEquipSlotUnwield, 'int32'),

  [lmb.LMB_SUB_R_EQUIPSLOT_UPDATE_SLOTS](session, a) {
    const count = a.u16()
    let slotId = 0
    eachRecord(a, count, (r) => {
      slotId = r.u32()
      // Read ahead of the item, since setEquipSlotInfo takes these two in the other order.
      const allowed = r.bool()
      theMyself.setEquipSlotInfo(slotId, r.u32(), allowed)
    })
    // One changed slot is named in the signal; for several, or none, it carries 0.
    session.doTrigger(SIG.sigEquipSlotUpdateSlots, count === 1 ? slotId : 0)
  },
}

export const mallHandlers: Handlers = {
  [lmb.LMB_SUB_R_MALL_BUY]: notice(SIG.sigBuyMall, 'int32'),
}
