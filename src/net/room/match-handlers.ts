import type { ByteArchive } from '../core/byte-archive'
import { eachEntry, eachRecord } from '../core/wire'
import { GameDefine } from '../defs/game-define'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import { SIG_NAME as sig } from '../defs/sig-tag'
import { UpdateDefine } from '../defs/update-define'
import { theObjectMgr } from '../lobby/model/object-mgr'
import { Quest } from '../lobby/model/quest'
import { GameParty } from './model/game-party'
import type { MatchInstance } from './model/match-instance'
import { MatchGameTeam, MatchObject } from './model/match-object'
import type { RoomSession } from './room-session'
import type { Handler, Handlers } from './wire'

/**
 * Makes a handler for messages about one instance of the room's match. The handler ignores messages about unknown
 * instances.
 */
const ofInstance =
  (handle: (session: RoomSession, instance: MatchInstance, a: ByteArchive) => void): Handler =>
  (session, a) => {
    const [index] = a.pop(['uint16'])
    const instance = session.getGameRoom().getMatch()?.getInstance(index)
    if (instance) handle(session, instance, a)
  }

/** Makes a handler for messages that are a list of records, each of which begins with the index of a match instance. */
const ofInstances =
  (handle: (session: RoomSession, instance: MatchInstance, a: ByteArchive) => void): Handler =>
  (session, a, packet) =>
    eachRecord(a, a.u16(), (record) => ofInstance(handle)(session, record, packet))

/** Stores the time of a status message as the beginning of the stage that the message announces. */
function setStageBegin(instance: MatchInstance, time: number): void {
  const stage = instance.getMatchStage()
  const hasMatchingStage = instance.getMatchingStageIndex() !== GameDefine.INVALID_MATCHING_STAGE
  if (stage === GameDefine.MATCH_STATUS_STAGE_NOTOPEN) {
    instance.setBeginTime(0)
    instance.setMatchStageBeginTime(0)
    instance.setMatchingStageBeginTime(0)
  } else if (stage === GameDefine.MATCH_STATUS_STAGE_PREPARE) instance.setBeginTime(time)
  else if (stage === GameDefine.MATCH_STATUS_STAGE_MATCHING && hasMatchingStage)
    instance.setMatchingStageBeginTime(time)
  else instance.setMatchStageBeginTime(time)
}

function matchStatus(session: RoomSession, instance: MatchInstance, a: ByteArchive): void {
  const [status, stageIndex] = a.pop(['uint32', 'uint8'])
  if (stageIndex === undefined) return
  instance.setMatchStatus(status, stageIndex)
  setStageBegin(instance, a.i64())
  instance.calcEndTime()
  session.doTrigger(sig.sigMatchInstanceStatusUpdated, instance)
  if (instance.getMatchStage() === GameDefine.MATCH_STATUS_STAGE_NOTOPEN) instance.reset()
}

function instanceCreated(_session: RoomSession, instance: MatchInstance, a: ByteArchive): void {
  instance.setMatchStatus(a.u32(), a.u8())
  instance.setBeginTime(a.i64())
  instance.setMatchStageBeginTime(a.i64())
  instance.setMatchingStageBeginTime(a.i64())
  instance.calcEndTime()
  instance.updateField(a)
}

/**
 * Makes a handler for updates of those who compete in a match: teams (`MatchGameTeam`) or single users (`MatchObject`).
 * `find` returns the team or object with the given id, or null to skip the update.
 */
const memberUpdate = <M extends { updateField(a: ByteArchive): void; clearUpdateMask(): void }>(
  signal: number,
  find: (instance: MatchInstance, id: number) => M | null,
): Handler =>
  ofInstances((session, instance, a) => {
    const member = find(instance, a.u32())
    if (!member) return
    member.updateField(a)
    session.doTrigger(signal, member)
    member.clearUpdateMask()
  })

const findTeam = (instance: MatchInstance, id: number) => instance.findMatchGameTeam(id)
const findObject = (instance: MatchInstance, id: number) => instance.findMatchObject(id)

function findOrAddTeam(instance: MatchInstance, id: number): MatchGameTeam {
  const known = findTeam(instance, id)
  if (known) return known
  const team = new MatchGameTeam(id, instance)
  instance.addMatchGameTeam(team)
  return team
}

function findOrAddObject(instance: MatchInstance, id: number): MatchObject {
  const known = findObject(instance, id)
  if (known) return known
  const object = new MatchObject(id, instance)
  instance.addMatchObject(object)
  return object
}

// The signals about parties don't say which party has changed. A listener has to look at all parties of the room.

function partiesCreated(session: RoomSession, a: ByteArchive): void {
  const room = session.getGameRoom()
  eachRecord(a, a.u16(), (record) => {
    // Ignores the record's second number, because this client has no use for it.
    const [id = 0] = record.pop(['uint32', 'uint32'])
    const party = new GameParty(id, room)
    room.addGameParty(party)
    party.updateField(record)
    session.doTrigger(sig.sigGamePartyCreated)
  })
}

function partiesUpdated(session: RoomSession, a: ByteArchive): void {
  eachRecord(a, a.u16(), (record) => {
    const party = session.getGameRoom().findGameParty(record.u32())
    if (!party) return
    party.updateField(record)
    session.doTrigger(sig.sigGamePartyUpdated)
    party.clearUpdateMask()
  })
}

function partyDestroyed(session: RoomSession, a: ByteArchive): void {
  const party = session.getGameRoom().findGameParty(a.u32())
  if (!party) return
  session.doTrigger(sig.sigGamePartyDestoryed)
  session.getGameRoom().removeGameParty(party.getId())
}

/** Handlers for the messages of the info channel that are about matches and parties. */
export const matchHandlers: Handlers = {
  [op.GR_SUB_R_INFO_MATCH_INFO]: (session, a) => session.getGameRoom().getMatch()?.updateField(a),
  [op.GR_SUB_R_INFO_MATCH_ENDED]: (session, a) => session.doTrigger(sig.sigMatchEnded, a.u8()),
  [op.GR_SUB_R_INFO_UPDATE_MATCH_STATUS]: ofInstance(matchStatus),
  [op.GR_SUB_R_INFO_UPDATE_MATCH_LOSESCORE]: ofInstance((session, instance, a) => {
    instance.setLoseScore(a.i32())
    session.doTrigger(sig.sigMatchLoseScoreUpdated, instance)
  }),
  [op.GR_SUB_R_INFO_MATCH_INST_CREATE]: ofInstances(instanceCreated),
  [op.GR_SUB_R_INFO_MATCH_INST_UPDATE]: ofInstances((session, instance, a) => {
    instance.updateField(a)
    session.doTrigger(sig.sigMatchInstanceUpdated, instance)
    instance.clearUpdateMask()
  }),

  [op.GR_SUB_R_INFO_MATCH_GAMETEAM_CREATE]: memberUpdate(sig.sigMatchGameTeamCreate, findOrAddTeam),
  [op.GR_SUB_R_INFO_MATCH_GAMETEAM_UPDATE]: memberUpdate(sig.sigMatchGameTeamUpdated, findTeam),
  [op.GR_SUB_R_INFO_MATCH_GAMETEAM_DESTORY]: ofInstance((session, instance, a) => {
    const team = findTeam(instance, a.u32())
    if (!team) return
    session.doTrigger(sig.sigMatchGameTeamDestory, team)
    instance.removeMatchGameTeam(team)
  }),
  [op.GR_SUB_R_INFO_MATCH_OBJECT_CREATE]: memberUpdate(sig.sigMatchObjectCreate, findOrAddObject),
  [op.GR_SUB_R_INFO_MATCH_OBJECT_UPDATE]: memberUpdate(sig.sigMatchObjectUpdated, findObject),

  [op.GR_SUB_R_INFO_GAMEPARTY_CREATE]: partiesCreated,
  [op.GR_SUB_R_INFO_GAMEPARTY_UPDATE]: partiesUpdated,
  [op.GR_SUB_R_INFO_GAMEPARTY_DESTORY]: partyDestroyed,
}

function newQuest(id: number): Quest {
  const quest = new Quest(id)
  quest.reset(theObjectMgr.findQuestPrototype(id))
  return quest
}

/** The player's quest with this id. A quest that he doesn't have yet is created. */
function ownQuest(session: RoomSession, id: number): { quest: Quest; created: boolean } {
  const known = session.getMyself()?.findQuest(id)
  if (known) return { quest: known, created: false }
  const quest = newQuest(id)
  session.getMyself()?.addQuest(quest)
  return { quest, created: true }
}

function questProgress(session: RoomSession, a: ByteArchive): void {
  const id = a.u32()
  const { quest } = ownQuest(session, id)
  const status = a.u32()
  const isAccepted = status === UpdateDefine.QUEST_STATUS_ACCEPT
  const n = isAccepted ? a.u8() : 0
  const counts: number[] = []
  eachEntry(a, n, () => {
    counts.push(a.u16())
  })
  // Replace each count by the same count in 32 bits, which the message contains too. 16 bits are too few for a high
  // count.
  let i = 0
  eachEntry(a, n, () => {
    counts[i] = a.u32()
    quest.setEventCount(i, counts[i]!)
    i++
  })
  session.doTrigger(sig.sigSubUpdateQuestProgress, id, status, n, counts)
}

export const questHandlers: Handlers = {
  [op.GR_SUB_R_QUEST_UPDATE_PROGRESS]: questProgress,
  [op.GR_SUB_R_QUEST_UPDATE_PROGRESS2]: (session, a) => {
    if (!session.getMyself()) return
    const id = a.u32()
    const { quest, created } = ownQuest(session, id)
    quest.updateField(a)
    session.doTrigger(sig.sigSubUpdateQuestProgress2, id, created)
  },
  [op.GR_SUB_R_QUEST_CREATE_PROGRESS]: (session, a) => {
    eachRecord(a, a.u16(), (record) => {
      const quest = newQuest(record.u32())
      quest.updateField(record)
      session.getMyself()?.addQuest(quest)
    })
    session.doTrigger(sig.sigSubCreateQuestProgress)
  },
}

export const equipSlotHandlers: Handlers = {
  [op.GR_SUB_R_EQUIPSLOT_UPDATE]: (session, a) =>
    eachRecord(a, a.u16(), (record) => {
      const [slotId, allowEquip, itemId] = record.pop(['uint32', 'bool', 'uint32'])
      if (itemId !== undefined) session.getMyself()?.setEquipSlotInfo(slotId, itemId, allowEquip)
    }),
}
