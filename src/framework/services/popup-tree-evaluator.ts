import { ObjectUtils } from '../core/define'
import { logger } from '../core/logger'
import type { PopupSceneType, PopupTreeEntry } from './app-content-types'
import { PopupTreeMatcher } from './popup-tree-matcher'

/** The limits of a popup: how often and where it may be shown. A missing field means no limit. */
export interface PopupCondition {
  dailyTimes?: number
  weeklyTimes?: number
  /** How many seconds must lie between two showings. */
  intervalTime?: number
  roomModes?: number[]
  channels?: string[]
  /** A condition about the player's labels. */
  lables?: string
}

/** One popup in the chain of popups that a scene shows. */
export interface PopupEntity {
  popupName: string
  /** The popup with the highest number comes first. */
  sortId: number
  /** Of the popups in the same group, only one is shown in a chain of popups. -1 means no group. */
  popGroupId: number
  popScene: PopupSceneType
  condition?: PopupCondition
  /** Whether the popup is shown regardless of `maxPopupCount`, and isn't counted for it. */
  ignoreMaxPopCount?: boolean
  /** Whether the chain of popups ends after this popup if the player has received a reward in this popup. */
  isRewardsBreak?: boolean
  /** At most this many popups with the same `flowKey` are shown one after the other. */
  maxPopupCount?: number
  flowKey?: string
  matcher?: unknown
}

type Node = Record<string, unknown>

const MAX_CHILDREN = 64

const recordOf = (value: unknown): Node => (ObjectUtils.isPlainObject(value) ? value : {})
const nodesOf = (value: unknown): Node[] => (Array.isArray(value) ? value.filter(ObjectUtils.isPlainObject) : [])

const numberOf = (value: unknown): number | undefined => (typeof value === 'number' ? value : undefined)
const booleanOf = (value: unknown): boolean | undefined => (value == null ? undefined : !!value)

const byPriority = (nodes: Node[]): Node[] =>
  nodes.toSorted((a, b) => (numberOf(b.priority) ?? 0) - (numberOf(a.priority) ?? 0))

const isDefault = (flow: Node): boolean => recordOf(flow.settings).is_default === true

/**
 * Chooses a flow: the first one that is meant for this player, or else the default one. A flow is a branch of the popup
 * tree, with the popups for certain players.
 */
function chooseFlow(root: Node): Node | undefined {
  const flows = nodesOf(root.children).filter((node) => node.type === 'condition')
  if (recordOf(root.execution).sort_order === 'asc') flows.reverse()
  return (
    flows.find((flow) => !isDefault(flow) && PopupTreeMatcher.evaluateMatcher(flow.matcher)) ?? flows.find(isDefault)
  )
}

function conditionOf(popup: Node): PopupCondition {
  const { daily_limit, weekly_limit, interval_seconds, roomMode } = recordOf(popup.popup_params)
  return {
    dailyTimes: numberOf(daily_limit),
    weeklyTimes: numberOf(weekly_limit),
    intervalTime: numberOf(interval_seconds),
    roomModes: Array.isArray(roomMode) && roomMode.length > 0 ? roomMode : undefined,
  }
}

/** Reads the operator's popup trees, which say which popups a scene has for this player. */
export class PopupTreeEvaluator {
  /**
   * The popups that a tree has for this player, in the order of the priorities in the tree. `PopupService` then sorts
   * them by `sortId`. A tree that can't be read has none.
   */
  static evaluate(entry: PopupTreeEntry | null | undefined): PopupEntity[] {
    if (!entry) return []
    const { id, scene_code: scene, scheme_version: version = 1, scheme } = entry
    if (version !== 1) {
      logger.warn('[App-PopupTree] 策略树版本不支持: ', id, version)
      return []
    }
    const root = PopupTreeEvaluator.parseScheme(scheme)
    if (!root) logger.warn('[App-PopupTree] 策略树无法解析: ', id)
    const flow = root && chooseFlow(root)
    if (!flow) return []

    const { max_popup_count, interrupt_on_reward } = recordOf(flow.settings)
    const entityOf = (popup: Node, popGroupId: number): PopupEntity => ({
      popupName: typeof popup.popup_code === 'string' ? popup.popup_code : '',
      sortId: numberOf(popup.priority) ?? 0,
      popGroupId,
      popScene: scene,
      condition: conditionOf(popup),
      ignoreMaxPopCount: booleanOf(recordOf(popup.popup_params).unlimited),
      isRewardsBreak: booleanOf(interrupt_on_reward),
      maxPopupCount: numberOf(max_popup_count),
      flowKey: `${scene}:${id}`,
      matcher: popup.matcher,
    })

    const children = nodesOf(flow.children)
    if (children.length > MAX_CHILDREN) logger.warn('[App-PopupTree] 弹窗过多，忽略其余: ', id, children.length)
    return byPriority(children.slice(0, MAX_CHILDREN)).flatMap((node) => {
      if (node.type === 'popup') return entityOf(node, -1)
      if (node.type !== 'group') return []
      const groupId = PopupTreeEvaluator.resolveGroupId(node.group_id)
      return byPriority(nodesOf(node.children)).map((popup) => entityOf(popup, groupId))
    })
  }

  /** The root of the tree in a JSON text; null if there is none. */
  static parseScheme(text: unknown): Node | null {
    try {
      const root: unknown = JSON.parse(String(text))
      return ObjectUtils.isPlainObject(root) && root.type === 'root' ? root : null
    } catch {
      return null
    }
  }

  static resolveGroupId(id: unknown): number {
    return typeof id === 'number' ? id : PopupTreeEvaluator.hashGroupId(String(id ?? ''))
  }

  /** The FNV-1a hash of `text`. */
  static hashGroupId(text: string): number {
    let hash = 2166136261
    for (let index = 0; index < text.length; index++) hash = Math.imul(hash ^ text.charCodeAt(index), 16777619)
    return hash >>> 0
  }
}
