import { serverTime } from '../../framework/core/server-time'
import { durationOf } from '../../framework/core/texts'
import { configMgr } from '../../framework/managers/config-mgr'
import { mySelf } from '../../framework/managers/my-self'
import { MallPriceType } from '../../framework/services/mall-prototype'
import { labelsHold } from '../../hall/common/label-condition'
import { buyMallItem } from '../../hall/common/purchase'
import { AppConfigMgr } from '../../shell/common/app-config-mgr'
import { createRedTip } from '../../shell/common/red-tip'
import { CumulativeSignin, SignRewardState } from '../shared/cumulative-signin'
import { type Pack, packOf } from '../shared/packs'
import { isClaimable, questsOf } from '../shared/quests'

export enum ComerWelfareType {
  NULL = 0,
  NEW = 1,
  RECALL = 2,
}

interface Section {
  /** The id of an item that marks the player as new or returning. It expires at the end of his week of welfare. */
  itemId?: number
  signInId?: number
  /** The mall item that gives the item `itemId` to a player whose labels meet the condition `labels`. */
  mallId?: number
  labels?: string
  taskRuleContent?: string
  /** Two lists of quests: for playing and for buying. */
  task?: { taskId: number[] }[]
  gift?: { mallId: number; awardId: number; tag?: number }[]
}

export interface Gift extends Pack {
  /** 2 for a recommended pack, otherwise 1. */
  tag: number
}

export const DAYS = 7

const { NULL, NEW, RECALL } = ComerWelfareType

const sectionOf = (type: ComerWelfareType): Section =>
  (type !== NULL && configMgr.getConfig<Section>(`comerWelfare.${type === NEW ? 'newUser' : 'recallUser'}`)) || {}

/**
 * When the items that mark players as new or returning expire, in seconds. The keys consist of the player's id and
 * `ComerWelfareType`. The times are noted here because the player has no items while the app reconnects to the lobby.
 */
const expiries = new Map<string, number>()

function secondsLeft(type: ComerWelfareType): number {
  const { itemId } = sectionOf(type)
  const key = `${mySelf.UID}:${type}`
  const item = itemId && mySelf.getItem(itemId)
  if (item) expiries.set(key, item.timeExpired)
  return Math.max(0, (expiries.get(key) ?? 0) - serverTime)
}

/**
 * Whether the player is new, returning or neither. Players are marked by an item. If a returning player doesn't have
 * this item yet, the app gets it for him.
 */
function testType(openScenes: string): ComerWelfareType {
  const held = [NEW, RECALL].find((type) => secondsLeft(type) > 0)
  if (held) return held
  const { labels, mallId } = sectionOf(RECALL)
  if (!labelsHold(labels)) return NULL
  const scenes = { openScenes, buyScenes: '回归豪礼' }
  if (mallId) buyMallItem({ mallId, priceType: MallPriceType.Free, scenes, silent: true })
  return RECALL
}

let signin: CumulativeSignin | null = null

export const ComerWelfareModule = {
  type: NULL as ComerWelfareType,
  /** From where the window was opened. Its pages report this to the analytics. */
  fromScene: '',
  redTip: createRedTip(),

  /** Updates `type`. True if the player is new or returning. */
  refreshType(): boolean {
    this.type = testType(this.fromScene)
    return this.type !== NULL
  },

  get name(): string {
    return ['', '新人福利', '回归豪礼'][this.type]!
  },

  /** Seconds until the player's week of welfare ends; 0 if he has none. */
  secondsLeft: (): number => Math.max(...[NEW, RECALL].map(secondsLeft)),

  isMarker: (itemId: number): boolean => [NEW, RECALL].some((type) => sectionOf(type).itemId === itemId),

  /** The daily check-in for players of this type, which gives rewards for daily visits. Null if there is none. */
  get signin(): CumulativeSignin | null {
    const { signInId } = sectionOf(this.type)
    if (!signInId) return null
    if (!signin?.isCurrent || signin.classId !== signInId) signin = new CumulativeSignin(signInId)
    return signin
  },

  /**
   * Whether today's visit still has to be reported to the server, which gives rewards for daily visits. The window
   * reports the visit when it opens.
   */
  isSignInDue(): boolean {
    return !!this.signin && !this.signin.isSignedToday && this.signin.total < DAYS
  },

  canReciveSignInReward(): boolean {
    const rewards = this.signin?.rewards ?? []
    return this.isSignInDue() || rewards.some((reward) => reward.cumulativeRewarded === SignRewardState.claimable)
  },

  getTasks(): number[][] {
    return (sectionOf(this.type).task ?? []).map(({ taskId }) => taskId)
  },

  hasAllTasks(): boolean {
    const ids = this.getTasks().flat()
    return ids.length > 0 && questsOf(ids).length === ids.length
  },

  canReciveTaskReward(): boolean {
    return this.hasAllTasks() && questsOf(this.getTasks().flat()).some(isClaimable)
  },

  getTaskRuleContent(): string {
    return sectionOf(this.type).taskRuleContent ?? ''
  },

  getGifts(): Gift[] {
    return (sectionOf(this.type).gift ?? []).flatMap(({ mallId, awardId, tag = 1 }) => {
      const pack = packOf(mallId)
      if (!pack) return []
      const rewards = pack.rewards.map((reward) => ({ ...reward }))
      AppConfigMgr.instance.fixCommonRewards(awardId, rewards)
      return { ...pack, rewards, tag }
    })
  },

  formatLeftTime2Str(): string {
    const { days, hours, minutes } = durationOf(secondsLeft(this.type))
    return `${days}天${hours}小时${minutes}分`
  },

  hasReward(): boolean {
    return this.canReciveSignInReward() || this.canReciveTaskReward()
  },

  refreshRedTip(): void {
    this.redTip.showRedPointIf(this.hasReward())
  },
}
