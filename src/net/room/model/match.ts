import type { ByteArchive } from '../../core/byte-archive'
import type { ClientPacket } from '../../core/client-packet'
import { readLengthForm } from '../../core/length-update'
import { type Fields, Updatable } from '../../core/update-mask'
import { GameDefine } from '../../defs/game-define'
import { UpdateDefine } from '../../defs/update-define'
import { withAccessors } from './accessors'
import type { GameRoom } from './game-room'
import { LazyList } from './lazy-list'
import { MatchInstance } from './match-instance'

/** One stage of the match's playing phase. The room sends the optional fields later than the others, or never. */
export interface MatchingStage {
  nStageType: number
  /** How many seconds the stage lasts in the mode `MATCHING_STAGE_MODE_TIMEOUT`. */
  nParam1: number
  nStageMode?: number
  /** How many seconds the stage lasts at most in the mode `MATCHING_STAGE_MODE_LOSE_SCORE`. */
  nParam2?: number
  dwWinnerCount?: number
  nParam3?: number
}

class Data extends Updatable {
  m_strName = ''
  m_strWelcomeMsg = ''
  m_strInstEndMsg = ''
  m_matchDetail = ''
  m_rewardDetail = ''
  m_nMode = GameDefine.MATCH_MODE_NONE
  m_nSignMode = GameDefine.MATCH_SIGN_MODE_NONE
  /** How many seconds users can sign up, if the sign-up is limited by time. */
  m_dwSignValue = 0
  m_nFeeType = GameDefine.MATCH_FEE_TYPE_NONE
  m_dwFeeValue = 0
  m_wFeeCount = 0
  m_dwPrepareSeconds = 0
  m_dwEndingSeconds = 0
  m_dwMinMatcherCount = 0
  m_dwBeginTime = 0
  m_dwMatchOption = 0
  m_matchObjectType = GameDefine.MATCH_OBJECT_T_USER
  readonly m_MatchingStages: MatchingStage[] = []
  m_Rewards: number[] = []
  m_teamRewards: number[] = []
  m_participateRewardId = 0
  m_teamParticipateRewardId = 0
  /** The instance (one run of the match) that users can sign up for; null when there is none. */
  m_pPrepareInstance: MatchInstance | null = null
  m_topVisibleRank = 0
  m_teamOfficialMatcherCount = 0

  constructor(
    readonly m_dwId: number,
    readonly m_pRoom: GameRoom,
  ) {
    super(UpdateDefine.MATCH_END)
  }
}

const Accessors = withAccessors(
  Data,
  {
    getId: 'm_dwId',
    getGameRoom: 'm_pRoom',
    getName: 'm_strName',
    getMode: 'm_nMode',
    getFeeType: 'm_nFeeType',
    getFeeValue: 'm_dwFeeValue',
    getFeeCount: 'm_wFeeCount',
    getPrepareSeconds: 'm_dwPrepareSeconds',
    getSignValue: 'm_dwSignValue',
    getSignMode: 'm_nSignMode',
    getMinMatcherCount: 'm_dwMinMatcherCount',
    getBeginTime: 'm_dwBeginTime',
    getMatchOption: 'm_dwMatchOption',
    getWelcomeMsg: 'm_strWelcomeMsg',
    getInstanceEndMsg: 'm_strInstEndMsg',
    getEndingSeconds: 'm_dwEndingSeconds',
    getMatchObjectType: 'm_matchObjectType',
    getPrepareInstance: 'm_pPrepareInstance',
    getTopVisibleRank: 'm_topVisibleRank',
    getTeamOfficialMatcherCount: 'm_teamOfficialMatcherCount',
    getMatchDetail: 'm_matchDetail',
    getRewardDetail: 'm_rewardDetail',
    GetParticipateRewardId: 'm_participateRewardId',
    getTeamParticipateRewardId: 'm_teamParticipateRewardId',
  },
  {
    setName: 'm_strName',
    setMode: 'm_nMode',
    setFeeType: 'm_nFeeType',
    setFeeValue: 'm_dwFeeValue',
    setFeeCount: 'm_wFeeCount',
    setPrepareSeconds: 'm_dwPrepareSeconds',
    setSignValue: 'm_dwSignValue',
    setSignMode: 'm_nSignMode',
    setMinMatcherCount: 'm_dwMinMatcherCount',
    setBeginTime: 'm_dwBeginTime',
    setMatchOption: 'm_dwMatchOption',
    setWelcomeMsg: 'm_strWelcomeMsg',
    setInstanceEndMsg: 'm_strInstEndMsg',
    setEndingSeconds: 'm_dwEndingSeconds',
    setMatchObjectType: 'm_matchObjectType',
    setPrepareInstance: 'm_pPrepareInstance',
    setTopVisibleRank: 'm_topVisibleRank',
    setTeamOfficialMatcherCount: 'm_teamOfficialMatcherCount',
    setParticipateRewardId: 'm_participateRewardId',
    setTeamParticipateRewardId: 'm_teamParticipateRewardId',
  },
)

/** The fields of a match that a room's updates can carry. */
export const matchFields: Fields<Match> = {
  [UpdateDefine.MATCH_FIELD_DETAIL]: ['string', 'm_matchDetail'],
  [UpdateDefine.MATCH_FIELD_REWARD_DETAIL]: ['string', 'm_rewardDetail'],
}

/** The match of a room, with its instances, which run at the same time. */
export class Match extends Accessors {
  private m_Instances = new LazyList(0, (index) => new MatchInstance(this, index))

  updateField(message: ClientPacket | ByteArchive): void {
    readLengthForm(message, this, matchFields, this.m_updateMask)
  }

  allowSignInPrepareState(): boolean {
    return this.m_nMode === GameDefine.MATCH_MODE_LOOP
  }

  allowSignInMatchingStage(): boolean {
    return this.m_nMode === GameDefine.MATCH_MODE_LOOP || this.m_nMode === GameDefine.MATCH_MODE_NEW_CHALLENGE
  }

  /** Always false, because rooms don't tell whether a match has begun. */
  isMatchBegin(): boolean {
    return false
  }

  getMatchingStagesCount(): number {
    return this.m_MatchingStages.length
  }

  getMatchingStageByIndex(i: number): MatchingStage | null {
    return this.m_MatchingStages[i] ?? null
  }

  getMatchingStage(stageType: number): MatchingStage | null {
    return this.m_MatchingStages.find((stage) => stage.nStageType === stageType) ?? null
  }

  addMatchingStage(stage: MatchingStage): void {
    this.m_MatchingStages.push(stage)
  }

  getRewardCount(): number {
    return this.m_Rewards.length
  }

  getReward(i: number): number {
    return this.m_Rewards[i] ?? 0
  }

  addReward(id: number): void {
    this.m_Rewards.push(id)
  }

  clearReward(): void {
    this.m_Rewards = []
  }

  getTeamRewardCount(): number {
    return this.m_teamRewards.length
  }

  getTeamReward(i: number): number {
    return this.m_teamRewards[i] ?? 0
  }

  addTeamReward(id: number): void {
    this.m_teamRewards.push(id)
  }

  clearTeamReward(): void {
    this.m_teamRewards = []
  }

  /** How many seconds all stages last together; 0 if any of them doesn't end by time. */
  getTotalMatchTime(): number {
    const timed = this.m_MatchingStages.every((stage) => stage.nStageMode === GameDefine.MATCHING_STAGE_MODE_TIMEOUT)
    return timed ? this.m_MatchingStages.reduce((sum, stage) => sum + stage.nParam1, 0) : 0
  }

  createInstance(count: number): void {
    this.m_Instances = new LazyList(count, (index) => new MatchInstance(this, index))
    this.m_pPrepareInstance = this.m_nMode === GameDefine.MATCH_MODE_LOOP ? this.getInstance(0) : null
  }

  getInstanceCount(): number {
    return this.m_Instances.length
  }

  getInstance(i: number): MatchInstance | null {
    return this.m_Instances.get(i)
  }

  /** How many tables each instance has on average. Not rounded; 0 without instances. */
  getMatchInstanceTableCount(): number {
    return this.m_Instances.length && this.m_pRoom.getTableCount() / this.m_Instances.length
  }
}
