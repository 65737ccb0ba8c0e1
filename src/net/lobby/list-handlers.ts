/*
 * Stores the lists that the lobby sends in `theObjectMgr` and then tells the session by a signal.
 * Most lists come in pages: the entries of each page are stored at once, but the signal waits for
 * the last page, so that listeners find the whole list. A handler must read the fields in exactly
 * the order in which they were sent, because each read moves the reader on.
 */
import type { ByteArchive } from '../core/byte-archive'
import { CustomSerializer } from '../core/custom-serializer'
import { eachRecord } from '../core/wire'
import { lmb_opcodes as lmb } from '../defs/lmb-opcodes'
import { SIG_NAME as SIG } from '../defs/sig-tag'
import { theObjectMgr } from './model/object-mgr'
import type { RoomInfo } from './model/room-info'
import { type Handlers, pageOf } from './wire'

/** Reads a node of the game tree. Older servers send shorter records: any field from `option` on may be missing. */
function readNode(r: ByteArchive): void {
  const node = theObjectMgr.createGameTreeNode(r.u32())
  node.setParentId(r.u32())
  node.setType(r.u8())
  node.setName(CustomSerializer.MfcLoadString(r))
  node.setData(r.u32())
  node.setSort(r.i32())
  node.setOption(r.u32())
  node.setUrl(r.text())
  node.setTextColor(r.u32())
  node.setValidTimeRange(r.text())
  node.setUiBehaveId(r.u32())
  node.setAppNameSuffix(r.text())
  node.setUnlockAchievementId(r.u16())
  node.setValidWealthRange(r.text())
  // `peek` tells a missing text, which becomes null, from one that was sent empty.
  node.setBlackChannel(r.peek() > 0 ? r.text() : null)
  // These two values aren't used, but they must be read to reach the extended properties behind
  // them.
  r.bool()
  r.text()
  node.setExtendProperties(r.peek() > 0 ? r.text() : null)
}

export const gameTreeHandlers: Handlers = {
  [lmb.LMB_SUB_R_GAMETREE_GAMELIST](session, a) {
    const page = pageOf(a)
    // The id is read first, as the argument of `createGame`. `loadFromServer` then goes on in the
    // same record, right behind the id.
    page.each((r) => theObjectMgr.createGame(r.u32()).loadFromServer(r))
    if (page.last) session.doTrigger(SIG.sigGameTreeGameList)
  },

  [lmb.LMB_SUB_R_GAMETREE_ROOMLIST](session, a) {
    const page = pageOf(a)
    page.each((r) => theObjectMgr.createRoom(r.u32()).loadFromServer(r))
    if (page.last) session.doTrigger(SIG.sigGameTreeRoomList)
  },

  [lmb.LMB_SUB_R_GAMETREE_NODES](session, a) {
    const page = pageOf(a)
    page.each(readNode)
    if (!page.last) return
    // The tree is built only after the last page, because a node names its parent by id and the
    // parent may be on another page. One signal fires before the building and one after it.
    session.doTrigger(SIG.sigReceiveGameTreeBefore)
    theObjectMgr.buildTree()
    session.doTrigger(SIG.sigReceiveGameTree)
  },
}

export const gameRoomHandlers: Handlers = {
  [lmb.LMB_SUB_R_GAMEROOM_UPDATE_INFO](session, a) {
    const page = pageOf(a)
    // For an unknown room, `?.` skips the whole call with its argument, so the population stays
    // unread.
    page.each((r) => theObjectMgr.getRoom(r.u32())?.setPopulation(r.u32()))
    if (page.last) session.doTrigger(SIG.sigUpdateRoomInfo)
  },

  [lmb.LMB_SUB_R_GAMEROOM_UPDATE_INFO2](session, a) {
    const count = a.u16()
    if (count === 0) return
    const rooms: RoomInfo[] = []
    eachRecord(a, count, (r) => {
      const room = theObjectMgr.getRoom(r.u32())
      // This skips one room only. `eachRecord` finds the next record by its length, even though
      // this one wasn't read to its end.
      if (!room) return
      room.updateField(r)
      rooms.push(room)
    })
    // The masks are cleared after the signal, so that its listeners can still ask each room which
    // fields have changed.
    session.doTrigger(SIG.sigUpdateRoomInfo)
    for (const room of rooms) room.clearUpdateMask()
  },
}

export const sysMsgHandlers: Handlers = {
  [lmb.LMB_SUB_R_CONFIG_SYS_MSGS](session, a) {
    const page = pageOf(a)
    // Clearing on the first page only lets later pages add to the list instead of replacing it.
    if (page.first) theObjectMgr.clearPlazaSysMsg()
    // The properties are evaluated from top to bottom, so their order here is the order of the
    // fields in the record.
    page.each((r) =>
      theObjectMgr.addPlazaSysMsg({
        content: r.text(),
        timeRange: r.text(),
        priority: r.i16(),
        repeatTimes: r.u16(),
      }),
    )
    if (!page.last) return
    theObjectMgr.sortPlazaSysMsg()
    session.doTrigger(SIG.sigPlazaConfigSysMsg)
  },
}
