import { mvc } from '../../net/core/mvc'
import { TOVI } from '../../sdk/core/service'
import { EVT } from '../core/evt'
import { logger } from '../core/logger'
import { getService, type Service } from '../core/service-center'
import { screenNumber } from '../ui/screen-change'
import { type Activity, ActivityService } from './activity-service'
import type { PopupSceneType, PopupTreeEntry } from './app-content-types'
import { isWithinLimits, recordShowing } from './popup-records'
import { type PopupEntity, PopupTreeEvaluator } from './popup-tree-evaluator'
import { PopupTreeMatcher } from './popup-tree-matcher'

export type PopupScene = `${PopupSceneType}`

/** Details about the moment at which popups are shown, such as the room and the player's result. */
export interface PopupParams {
  /** The mode of the room, as `roomModeFor` gives it. */
  roomMode?: number
  minScore?: number
  fromScene?: string
  roomId?: number
  selfResultScore?: number
  gameId?: number
}

/**
 * A popup that `PopupService` can show. When the popup is closed, it must call `onPopupClose`, so that the next popup
 * opens.
 */
export interface IActivityPopup {
  /** The popup's name in the operator's popup trees; '' if the popup has the same name as its activity. */
  popUpName(): string
  checkPopUp(scene: PopupScene, params?: PopupParams): boolean
  /** Shows the popup, and gives whether that succeeded. */
  triggerPopup(scene: PopupScene, params?: PopupParams): boolean
}

export interface LabelChecker {
  checkLables(expression: string): boolean
}

/** The popups of a scene, while they are shown one after the other. */
interface Chain {
  scene: PopupScene
  params?: PopupParams
  /** The number of the screen on which the chain began. When the player goes to another screen, the chain ends. */
  screen: number
  entities: PopupEntity[]
  /** The index in `entities` of the popup that comes next. */
  next: number
  /** The key of the popup that is open, or ''. */
  open: string
  shownGroups: Set<number>
  shownOfFlow: Map<string, number>
}

const keyOf = (name: string): string => name.toLowerCase()

/** Gives the result of `ask`, or false if `ask` throws an error, so that one broken popup doesn't stop the others. */
function agrees(name: string, ask: () => boolean): boolean {
  try {
    return ask()
  } catch (error) {
    logger.error('[App-PopupService] 弹窗出错，跳过: ', name, error)
    return false
  }
}

/**
 * Shows the popups of a scene one after the other, in the order and within the limits of the operator's popup trees.
 */
export class PopupService implements Service {
  readonly name = 'PopupService'
  private trees: PopupTreeEntry[] = []
  /** The popups of each scene. They are read from the trees when the scene is first needed. */
  private readonly scenes = new Map<PopupScene, PopupEntity[]>()
  private readonly activityNames = new Map<string, string>()
  private readonly customPopups = new Map<string, IActivityPopup>()
  private checker: LabelChecker | null = null
  private chain: Chain | null = null
  private uid = 0

  /** If another player has logged in, ends the chain of popups that the last player was shown. */
  onLogin(uid: number): void {
    if (uid !== this.uid) this.chain = null
    this.uid = uid
  }

  loadFromAppContent(): void {
    const content = getService('AppContentService')
    this.trees = content?.getPopupTrees() ?? []
    this.scenes.clear()
    if (this.trees.length === 0) this.chain = null
  }

  initChecker(checker: LabelChecker): void {
    this.checker = checker
  }

  registerPopup(activityName: string, activity: Activity): void {
    this.activityNames.set(keyOf(activity.popUpName() || activityName), activityName)
  }

  /**
   * Registers a popup that belongs to no activity. If an activity has a popup with the same name, the new popup is
   * shown in its place.
   */
  registerPopupCustom(name: string, popup: IActivityPopup): void {
    this.customPopups.set(keyOf(name), popup)
  }

  /** Adds a popup to its scene, behind the popups with the same or a higher `sortId`. */
  addPopup(entity: PopupEntity): void {
    const { popupName, popScene, popGroupId } = entity
    if (!popupName || !popScene) return
    const entities = this.entitiesOf(popScene)
    const isKnown = entities.some(
      (each) => keyOf(each.popupName) === keyOf(popupName) && each.popGroupId === popGroupId,
    )
    if (isKnown) return
    entities.push(entity)
    entities.sort((a, b) => b.sortId - a.sortId)
  }

  /**
   * Shows the popups of a scene one after the other, and sends `PopupFlowFinished` after the last popup. If popups of
   * an earlier call are still being shown, the remaining popups of that call are dropped, and no `PopupFlowFinished` is
   * sent for that call.
   */
  startPopup(scene: PopupScene, params?: PopupParams): void {
    const entities = [...this.entitiesOf(scene)]
    if (entities.length === 0) {
      mvc.send(EVT.PopupFlowFinished, { scene })
      return
    }
    const screen = screenNumber()
    this.chain = { scene, params, screen, entities, next: 0, open: '', shownGroups: new Set(), shownOfFlow: new Map() }
    this.showNext(this.chain)
  }

  onPopupClose(name: string, rewarded = false): void {
    if (this.chain?.screen !== screenNumber()) this.chain = null
    const { chain } = this
    const key = keyOf(name)
    if (!chain?.open || chain.open !== key) return
    chain.open = ''
    const entity = chain.entities.find((each) => keyOf(each.popupName) === key)
    if (rewarded && entity?.isRewardsBreak) this.finish(chain)
    else this.showNext(chain)
  }

  /**
   * Called when the popup `name` is closed because the player goes to another screen. No further popup of the chain
   * opens, and `PopupFlowFinished` isn't sent.
   */
  breakOff(name: string): void {
    if (this.chain?.open === keyOf(name)) this.chain = null
  }

  /** Gives the popup or the activity with this popup name. The activity is created if there is none yet. */
  getActivityPopupByName(name: string): IActivityPopup | null {
    const custom = this.customPopups.get(keyOf(name))
    const activityName = this.activityNames.get(keyOf(name))
    return custom ?? (activityName ? activityOf(activityName) : null)
  }

  private entitiesOf(scene: PopupScene): PopupEntity[] {
    const known = this.scenes.get(scene)
    if (known) return known
    const entities: PopupEntity[] = []
    this.scenes.set(scene, entities)
    for (const tree of this.trees)
      if (tree.scene_code === scene) for (const entity of PopupTreeEvaluator.evaluate(tree)) this.addPopup(entity)
    return entities
  }

  private showNext(chain: Chain): void {
    while (chain.next < chain.entities.length) {
      const entity = chain.entities[chain.next++]!
      if (agrees(entity.popupName, () => this.show(entity, chain))) return
    }
    this.finish(chain)
  }

  private finish({ scene }: Chain): void {
    this.chain = null
    mvc.send(EVT.PopupFlowFinished, { scene })
  }

  /** Shows the popup unless one of its limits or conditions forbids it. Returns whether the popup is open now. */
  private show(entity: PopupEntity, chain: Chain): boolean {
    const { scene, params, shownGroups, shownOfFlow } = chain
    const { popupName, popGroupId, ignoreMaxPopCount, maxPopupCount = Infinity, flowKey = '' } = entity
    const shown = shownOfFlow.get(flowKey) ?? 0
    if (shownGroups.has(popGroupId) || (!ignoreMaxPopCount && shown >= maxPopupCount)) return false
    if (!this.isEligible(entity, params)) return false
    const popup = this.getActivityPopupByName(popupName)
    if (!popup?.checkPopUp(scene, params) || !popup.triggerPopup(scene, params)) return false

    chain.open = keyOf(popupName)
    if (popGroupId !== -1) shownGroups.add(popGroupId)
    if (!ignoreMaxPopCount) shownOfFlow.set(flowKey, shown + 1)
    recordShowing(scene, chain.open)
    return true
  }

  private isEligible({ matcher, condition, popScene, popupName }: PopupEntity, params?: PopupParams): boolean {
    const { channels = [], roomModes = [], lables } = condition ?? {}
    return (
      (matcher == null || PopupTreeMatcher.evaluateMatcher(matcher)) &&
      (channels.length === 0 || channels.includes(TOVI.Service.instance().channel())) &&
      (roomModes.length === 0 || roomModes.some((mode) => mode === params?.roomMode)) &&
      isWithinLimits(popScene, popupName, condition ?? {}) &&
      (!lables || !this.checker || this.checker.checkLables(lables))
    )
  }
}

function activityOf(name: string): Activity | null {
  const activities = getService('ActivityService')
  const live = activities?.getActivity(name)
  if (live || !activities || !ActivityService.has(name)) return live ?? null
  const made = ActivityService.createActivity(name)
  if (made) activities.addActivity(made)
  return made
}
