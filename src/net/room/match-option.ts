/*
 * Reads the match part of a room's options into a `Match`, in the order of the message.
 * `roomOption` calls `readMatch` first and `readMatchTail` after the party fields. Later blocks
 * carry no counts of their own and rely on the stages and instances that earlier ones announced.
 */
import type { ByteArchive } from '../core/byte-archive'
import { eachEntry } from '../core/wire'
import { GameDefine } from '../defs/game-define'
import type { Match, MatchingStage } from './model/match'
import type { MatchInstance } from './model/match-instance'

/**
 * Takes the number of entries from the match, not from the archive, so `createInstance` must have
 * run before.
 */
function eachInstance(match: Match, a: ByteArchive, read: (instance: MatchInstance) => void): void {
  let i = 0
  eachEntry(a, match.getInstanceCount(), () => read(match.getInstance(i++)!))
}

/** Reads the part of a room's options that describes its match. The match's id has already been read. */
export function readMatch(match: Match, a: ByteArchive): Match {
  match.setName(a.text())
  match.setMode(a.u16())
  match.setFeeType(a.i16())
  match.setFeeValue(a.u32())
  match.setFeeCount(a.u16())
  match.setPrepareSeconds(a.u32())
  match.setSignMode(a.u8())
  match.setSignValue(a.u32())
  match.createInstance(a.u16())
  match.setBeginTime(a.i64())

  // Kept because the optional blocks below add more values to these same stage objects.
  const stages: MatchingStage[] = []
  eachEntry(a, a.u8(), () => {
    const stage: MatchingStage = { nStageType: a.u16(), nParam1: a.i32() }
    stages.push(stage)
    match.addMatchingStage(stage)
  })
  eachEntry(a, a.u32(), () => match.addReward(a.u32()))
  eachInstance(match, a, (instance) => {
    // The third number is read only to reach the next entry.
    const [status, stageIndex] = a.pop(['uint32', 'uint8', 'uint32'])
    if (stageIndex === undefined) return
    instance.setMatchStatus(status, stageIndex)
    instance.calcEndTime()
  })
  match.setParticipateRewardId(a.u32())
  match.setEndingSeconds(a.u32())
  eachInstance(match, a, (instance) => instance.setBeginTime(a.i64()))

  // With two stages this block has 1 + 2 × (2 + 4 + 4) = 21 bytes.
  if (a.peek() > 0) {
    match.setMatchObjectType(a.u8())
    for (const stage of stages) {
      stage.nStageMode = a.u16()
      stage.nParam2 = a.i32()
      stage.dwWinnerCount = a.u32()
    }
  }
  if (a.peek() > 0) {
    for (const stage of stages) stage.nParam3 = a.i32()
    match.createInstance(a.u16())
  }
  return match
}

/**
 * Reads the rest of a match, which comes later in the room's options than the fields of `readMatch`. Only matches of
 * teams have this part.
 */
export function readMatchTail(match: Match, a: ByteArchive): void {
  // Reads nothing here, so `roomOption` goes on at the same position with the filter texts.
  if (match.getMatchObjectType() !== GameDefine.MATCH_OBJECT_T_TEAM) return
  if (match.getMode() === GameDefine.MATCH_MODE_ELITE) match.setTeamOfficialMatcherCount(a.u32())
  eachEntry(a, a.u16(), () => match.addTeamReward(a.u32()))
  match.setTeamParticipateRewardId(a.u32())
}
