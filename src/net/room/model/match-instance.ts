/*
 * Keeps the state of one run of a match: its status, its times and the users, teams and objects
 * that take part. `Data` holds the fields, `withAccessors` adds plain getters and setters, and
 * `MatchInstance` adds what needs logic. A status change goes through `setMatchStatus`, which may
 * also change the match's prepare instance. End times aren't recalculated by any setter: set the
 * status, the stage index and the begin times first, and then call `calcEndTime`. The elapsed and
 * remaining seconds are computed from these times at each call.
 */
import { clock } from '../../../platform/base/clock'
import type { ByteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'
import { readLengthForm } from '../../core/length-update'
import { type Fields, Updatable } from '../../core/update-mask'
import { GameDefine } from '../../defs/game-define'
import { UpdateDefine } from '../../defs/update-define'
import { withAccessors } from './accessors'
import type { GameUser } from './game-user'
import type { Match, MatchingStage } from './match'
import type { MatchGameTeam, MatchObject } from './match-object'

/** All times are in seconds. An end time of 0 means that the end isn't known. */
class Data extends Updatable {
  m_dwMatchStatus = GameDefine.MATCH_STATUS_STAGE_NOTOPEN
  /**
   * The status before the latest change, kept so that a change of stage can be told from a change
   * of the other status bits.
   */
  m_lastMatchStatus = GameDefine.MATCH_STATUS_STAGE_NOTOPEN
  /**
   * The invalid index means that no playing stage is current; the end of the match then counts all
   * stages as still to come.
   */
  m_cbMatchingStageIndex = GameDefine.INVALID_MATCHING_STAGE
  m_beginTime = 0
  m_tMatchStageBeginTime = 0
  m_tMatchStageEndTime = 0
  m_tMatchingStageBeginTime = 0
  m_tMatchingStageEndTime = 0
  m_nLoseScore = 0
  /** How many users are still playing, as the server reports it; 0 if the server hasn't reported a number. */
  m_dwMatchingUserCount = 0
  /**
   * Kept in step with the finished users in `m_lstMatchers` by `addMatcher`, `removeMatcher` and
   * the two `handleMatcher…` methods.
   */
  m_dwFinishedMatcherCount = 0
  readonly m_lstMatchers: GameUser[] = []
  readonly m_lstMatchTeams: MatchGameTeam[] = []
  readonly m_matchObjects: MatchObject[] = []

  constructor(
    readonly m_pMatch: Match,
    readonly m_wIndex: number,
  ) {
    super(UpdateDefine.MATCHINST_END)
  }
}

/**
 * The status and the stage index have getters but no setters here, because `setMatchStatus` must
 * set them together. The user count has only a setter, because its getter below needs a fallback.
 */
const Accessors = withAccessors(
  Data,
  {
    getIndex: 'm_wIndex',
    getMatch: 'm_pMatch',
    getLoseScore: 'm_nLoseScore',
    getMatchStatus: 'm_dwMatchStatus',
    getMatchingStageIndex: 'm_cbMatchingStageIndex',
    getBeginTime: 'm_beginTime',
    getMatchStageBeginTime: 'm_tMatchStageBeginTime',
    getMatchStageEndTime: 'm_tMatchStageEndTime',
    getMatchingStageBeginTime: 'm_tMatchingStageBeginTime',
    getMatchingStageEndTime: 'm_tMatchingStageEndTime',
    getMatcherList: 'm_lstMatchers',
    getMatchGameTeamList: 'm_lstMatchTeams',
    getMatchObjectList: 'm_matchObjects',
  },
  {
    setBeginTime: 'm_beginTime',
    setMatchStageBeginTime: 'm_tMatchStageBeginTime',
    setMatchStageEndTime: 'm_tMatchStageEndTime',
    setMatchingStageBeginTime: 'm_tMatchingStageBeginTime',
    setMatchingStageEndTime: 'm_tMatchingStageEndTime',
    setLoseScore: ['m_nLoseScore', UpdateDefine.MATCHINST_FIELD_LOSE_SCORE],
    setMatchingUserCount: ['m_dwMatchingUserCount', UpdateDefine.MATCHINST_FIELD_MATCHING_USER_COUNT],
  },
)

/** The fields of a match instance that a room's updates can carry. */
export const matchInstanceFields: Fields<MatchInstance> = {
  [UpdateDefine.MATCHINST_FIELD_LOSE_SCORE]: ['int32', 'm_nLoseScore'],
  [UpdateDefine.MATCHINST_FIELD_MATCHING_USER_COUNT]: ['uint32', 'm_dwMatchingUserCount'],
}

/**
 * Rounds down to whole seconds: 9000999 ms gives 9000.
 */
const deviceTime = () => Math.floor(clock.date() / 1000)

/**
 * How many seconds a stage lasts at most; null for a stage without a time limit. `limit` names a field of the stage. If
 * this field is 0, a stage in the mode LOSE_SCORE has no time limit.
 */
function secondsOf(stage: MatchingStage, limit: 'nParam2' | 'nParam3'): number | null {
  if (stage.nStageMode === GameDefine.MATCHING_STAGE_MODE_TIMEOUT) return stage.nParam1
  // The caller's choice of `limit` matters when `nParam2` is 120 and `nParam3` is 0: the result is
  // null for `nParam3`, but 120 for `nParam2`.
  if (stage.nStageMode === GameDefine.MATCHING_STAGE_MODE_LOSE_SCORE && stage[limit]) return stage.nParam2 ?? 0
  // A stage whose mode hasn't arrived yet also ends up here, so its end counts as unknown.
  return null
}

/** Appends the item unless the list has it. Returns whether it was appended. */
function include<T>(list: T[], item: T): boolean {
  if (list.includes(item)) return false
  list.push(item)
  return true
}

/**
 * Removes the item and returns whether it was there. One removal is enough, since `include` keeps
 * duplicates out.
 */
function exclude<T>(list: T[], item: T): boolean {
  const at = list.indexOf(item)
  if (at >= 0) list.splice(at, 1)
  return at >= 0
}

/** One run of a match, with its participants. */
export class MatchInstance extends Accessors {
  updateField(message: ClientPacket | ByteArchive): void {
    readLengthForm(message, this, matchInstanceFields, this.m_updateMask)
  }

  /**
   * The status also has bits outside the mask, so compare stages with this value and not with
   * `m_dwMatchStatus`.
   */
  getMatchStage(): number {
    return this.m_dwMatchStatus & GameDefine.MATCH_STATUS_STAGE_MASK
  }

  setMatchStatus(status: number, stageIndex: number): void {
    if (status !== this.m_dwMatchStatus) {
      this.m_lastMatchStatus = this.m_dwMatchStatus
      this.m_dwMatchStatus = status
      this.handleMatchStatusChanged()
    }
    // Set even if the status is the same, because a match moves from one playing stage to the next
    // without leaving the status MATCHING.
    this.m_cbMatchingStageIndex = stageIndex
  }

  /** Updates the match's prepare instance, the one that users can sign up for. */
  private handleMatchStatusChanged(): void {
    const stage = this.getMatchStage()
    const match = this.m_pMatch
    if ((this.m_lastMatchStatus & GameDefine.MATCH_STATUS_STAGE_MASK) === stage) return
    // A loop match keeps the prepare instance that `createInstance` gave it, whatever stage its
    // instances reach.
    if (match.getMode() === GameDefine.MATCH_MODE_LOOP) return
    // The first stage that no longer takes sign-ups. A challenge match still takes them while it
    // is being played.
    const closed = match.allowSignInMatchingStage()
      ? GameDefine.MATCH_STATUS_STAGE_ENDING
      : GameDefine.MATCH_STATUS_STAGE_MATCHING
    // Relies on the numeric order of the stage constants. An instance that leaves this range
    // withdraws only itself: if instance 1 has already taken over, the end of instance 0 changes
    // nothing.
    if (GameDefine.MATCH_STATUS_STAGE_PREPARE <= stage && stage < closed) match.setPrepareInstance(this)
    else if (match.getPrepareInstance() === this) match.setPrepareInstance(null)
  }

  /**
   * Calculates `m_tMatchStageEndTime`, the end of the current stage of the match. While the match is being played, also
   * calculates `m_tMatchingStageEndTime`, the end of the current `MatchingStage`.
   */
  calcEndTime(): void {
    const match = this.m_pMatch
    // A begin time of 0 means unknown, so the stage is taken to begin now by the device's clock.
    const stageBegin = () => this.m_tMatchStageBeginTime || deviceTime()
    switch (this.getMatchStage()) {
      case GameDefine.MATCH_STATUS_STAGE_NOTOPEN:
        this.m_tMatchStageEndTime = 0
        this.m_tMatchingStageEndTime = 0
        break
      case GameDefine.MATCH_STATUS_STAGE_PREPARE:
        this.m_tMatchStageEndTime = stageBegin() + match.getPrepareSeconds()
        this.m_tMatchingStageBeginTime = 0
        this.m_tMatchingStageEndTime = 0
        break
      case GameDefine.MATCH_STATUS_STAGE_ENDING:
        this.m_tMatchStageEndTime = stageBegin() + match.getEndingSeconds()
        this.m_tMatchingStageBeginTime = 0
        this.m_tMatchingStageEndTime = 0
        break
      case GameDefine.MATCH_STATUS_STAGE_ACCEPTSIGN: {
        const timed = match.getSignMode() === GameDefine.MATCH_SIGN_MODE_TIMECTRL
        // Without a time limit the sign-up has no known end, hence 0. With one, a begin of 2000
        // and a sign value of 300 give 2300.
        this.m_tMatchStageEndTime = timed ? stageBegin() + match.getSignValue() : 0
        break
      }
      case GameDefine.MATCH_STATUS_STAGE_MATCHING:
        this.calcMatchingEndTime()
    }
  }

  private calcMatchingEndTime(): void {
    const stages = this.m_pMatch.m_MatchingStages
    const index = this.m_cbMatchingStageIndex
    const current = stages[index]
    // Without a current stage nothing is added, so the later stages are counted from the begin
    // time itself.
    const seconds = current ? secondsOf(current, 'nParam3') : 0
    // The current stage has no time limit. `m_tMatchStageEndTime` deliberately isn't touched here
    // and keeps its earlier value.
    if (seconds === null) {
      this.m_tMatchingStageEndTime = 0
      return
    }
    this.m_tMatchingStageEndTime = (this.m_tMatchingStageBeginTime || deviceTime()) + seconds

    // The invalid index is a marker and not a position, so it must not go into `index + 1`.
    const later = stages.slice(index === GameDefine.INVALID_MATCHING_STAGE ? 0 : index + 1)
    // A later stage counts with its `nParam2` even if its `nParam3` is 0. With a current end of
    // 5600 and later stages of 300 and 120 seconds, the match ends at 6020; a single null makes
    // the end unknown.
    const lengths = later.map((stage) => secondsOf(stage, 'nParam2'))
    this.m_tMatchStageEndTime = lengths.includes(null)
      ? 0
      : lengths.reduce<number>((end, length) => end + (length ?? 0), this.m_tMatchingStageEndTime)
  }

  private now(): number {
    return this.m_pMatch.getGameRoom().getServerTime() || deviceTime()
  }

  getMatchStageElapseSeconds(): number {
    return Math.max(0, this.now() - this.m_tMatchStageBeginTime)
  }

  /**
   * Gives 0 both when the time is up and when the end is unknown, because an end time of 0 lies
   * before now.
   */
  getMatchStageRemainSeconds(): number {
    return Math.max(0, this.m_tMatchStageEndTime - this.now())
  }

  getMatchingStageElapseSeconds(): number {
    return Math.max(0, this.now() - this.m_tMatchingStageBeginTime)
  }

  getMatchingStageRemainSeconds(): number {
    // The end time can be left over from another stage, since sign-up doesn't clear it, so it
    // counts only during play.
    const matching = this.getMatchStage() === GameDefine.MATCH_STATUS_STAGE_MATCHING
    return matching ? Math.max(0, this.m_tMatchingStageEndTime - this.now()) : 0
  }

  /** How many users are still playing. */
  getMatchingUserCount(): number {
    // Without a number from the server, 10 participants of whom 3 have finished give 7.
    return this.m_dwMatchingUserCount || this.m_lstMatchers.length - this.m_dwFinishedMatcherCount
  }

  getMatcherCount(): number {
    return this.m_lstMatchers.length
  }

  addMatcher(user: GameUser): void {
    // A user who is already in the list must not go on, or a finished one would be counted twice.
    if (!include(this.m_lstMatchers, user)) return
    // Add a user who has already finished to the count of finished users, because `removeMatcher` will subtract him.
    if (user.hasMatchFlags(GameDefine.USER_MATCH_FLAG_FINISHED)) this.handleMatcherFinished(user)
    user.setMatchInstance(this)
    const type = this.m_pMatch.getMatchObjectType()
    if (type === GameDefine.MATCH_OBJECT_T_TEAM) this.findMatchGameTeam(user.getGameTeamId())?.addMatcher(user)
    if (type === GameDefine.MATCH_OBJECT_T_USER && this.m_pMatch.getMode() === GameDefine.MATCH_MODE_NEW_CHALLENGE) {
      // Links only an object that is already in the list, so add the object before its user.
      const object = this.findMatchObject(user.getId())
      if (object) user.setMatchObject(object)
    }
  }

  /**
   * Undoes `addMatcher`. The user must be in this instance, because the finished count goes down
   * without a look at the list.
   */
  removeMatcher(user: GameUser): void {
    if (user.hasMatchFlags(GameDefine.USER_MATCH_FLAG_FINISHED)) this.handleMatcherReset(user)
    user.getMatchGameTeam()?.removeMatcher(user)
    user.setMatchInstance(null)
    user.setMatchObject(null)
    exclude(this.m_lstMatchers, user)
  }

  handleMatcherFinished(_user: GameUser): void {
    this.m_dwFinishedMatcherCount++
  }

  handleMatcherReset(_user: GameUser): void {
    this.m_dwFinishedMatcherCount--
  }

  getMatchGameTeamCount(): number {
    return this.m_lstMatchTeams.length
  }

  findMatchGameTeam(id: number): MatchGameTeam | null {
    return this.m_lstMatchTeams.find((team) => team.getId() === id) ?? null
  }

  addMatchGameTeam(team: MatchGameTeam): boolean {
    return include(this.m_lstMatchTeams, team)
  }

  removeMatchGameTeam(team: MatchGameTeam): boolean {
    return exclude(this.m_lstMatchTeams, team)
  }

  getOfficialMatchGameTeamCount(): number {
    const official = GameDefine.GAMETEAM_MATCH_FLAG_OFFICIAL_MATCHER
    return this.m_lstMatchTeams.filter((team) => team.hasMatchFlag(official)).length
  }

  getMatchObjectCount(): number {
    return this.m_matchObjects.length
  }

  findMatchObject(id: number): MatchObject | null {
    return this.m_matchObjects.find((object) => object.getId() === id) ?? null
  }

  addMatchObject(object: MatchObject): void {
    include(this.m_matchObjects, object)
  }

  removeMatchObject(object: MatchObject): boolean {
    return exclude(this.m_matchObjects, object)
  }

  /** Clears the instance for its next run. Its status and its index stay. */
  reset(): void {
    // Goes through a copy, because `removeMatcher` shortens the list: in a loop over the list
    // itself, removing the first user would skip the second.
    for (const user of [...this.m_lstMatchers]) this.removeMatcher(user)
    // Empties the same array, since the field is read-only.
    this.m_lstMatchTeams.length = 0
    this.m_matchObjects.length = 0
    this.m_beginTime = 0
    this.m_lastMatchStatus = 0
    this.m_tMatchStageBeginTime = 0
    this.m_tMatchStageEndTime = 0
    this.m_tMatchingStageBeginTime = 0
    this.m_tMatchingStageEndTime = 0
    this.m_nLoseScore = 0
    this.m_dwMatchingUserCount = 0
    this.m_dwFinishedMatcherCount = 0
    this.m_cbMatchingStageIndex = GameDefine.INVALID_MATCHING_STAGE
  }
}
