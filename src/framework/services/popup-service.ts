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

/** What the popups of a run are told about its occasion. */
export interface PopupParams {
  /** Play method × 10 + room type. */
  roomMode?: number
  minScore?: number
  fromScene?: string
  roomId?: number
  selfResultScore?: number
  gameId?: number
}

/** What shows itself in a chain. When it is closed, it tells `onPopupClose`. */
export interface IActivityPopup {
  /** The name under which the popup trees know it; '' for its own. */
  popUpName(): string
  checkPopUp(scene: PopupScene, params?: PopupParams): boolean
  /** Whether it has shown itself. */
  triggerPopup(scene: PopupScene, params?: PopupParams): boolean
}

export interface LabelChecker {
  checkLables(expression: string): boolean
}

interface Run {
  scene: PopupScene
  params?: PopupParams
  /** The screen over which it has begun. It doesn't follow the player to another. */
  screen: number
  entities: PopupEntity[]
  /** The one to try next; nobody gets a second chance in a run. */
  next: number
  /** The key of the popup that is open, or ''. */
  open: string
  shownGroups: Set<number>
  shownOfFlow: Map<string, number>
}

const keyOf = (name: string): string => name.toLowerCase()

/** What keeps a popup from showing must not keep the others. */
function agrees(name: string, ask: () => boolean): boolean {
  try {
    return ask()
  } catch (error) {
    logger.error('[App-PopupService] 弹窗出错，跳过: ', name, error)
    return false
  }
}

/** Shows the popups of a scene one after the other, as the operator's trees order and limit them. */
export class PopupService implements Service {
  readonly name = 'PopupService'
  private trees: PopupTreeEntry[] = []
  /** Made from the trees when a scene is needed. */
  private readonly scenes = new Map<PopupScene, PopupEntity[]>()
  private readonly activityNames = new Map<string, string>()
  private readonly customPopups = new Map<string, IActivityPopup>()
  private checker: LabelChecker | null = null
  private run: Run | null = null
  private uid = 0

  /** The chain of the last player isn't the next one's. */
  onLogin(uid: number): void {
    if (uid !== this.uid) this.run = null
    this.uid = uid
  }

  loadFromAppContent(): void {
    const content = getService('AppContentService')
    this.trees = content?.getPopupTrees() ?? []
    this.scenes.clear()
    if (this.trees.length === 0) this.run = null
  }

  initChecker(checker: LabelChecker): void {
    this.checker = checker
  }

  registerPopup(activityName: string, activity: Activity): void {
    this.activityNames.set(keyOf(activity.popUpName() || activityName), activityName)
  }

  /** Comes before an activity of the same name. */
  registerPopupCustom(name: string, popup: IActivityPopup): void {
    this.customPopups.set(keyOf(name), popup)
  }

  /** Has its place by its `sortId`, behind its equals. */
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

  /** Takes the place of a run that is under way. `PopupFlowFinished` tells its end. */
  startPopup(scene: PopupScene, params?: PopupParams): void {
    const entities = [...this.entitiesOf(scene)]
    if (entities.length === 0) {
      mvc.send(EVT.PopupFlowFinished, { scene })
      return
    }
    const screen = screenNumber()
    this.run = { scene, params, screen, entities, next: 0, open: '', shownGroups: new Set(), shownOfFlow: new Map() }
    this.showNext(this.run)
  }

  onPopupClose(name: string, rewarded = false): void {
    if (this.run?.screen !== screenNumber()) this.run = null
    const { run } = this
    const key = keyOf(name)
    if (!run?.open || run.open !== key) return
    run.open = ''
    const entity = run.entities.find((each) => keyOf(each.popupName) === key)
    if (rewarded && entity?.isRewardsBreak) this.finish(run)
    else this.showNext(run)
  }

  /** Its chain ends without a word, or it would go on when the player opens and closes that window some other time. */
  breakOff(name: string): void {
    if (this.run?.open === keyOf(name)) this.run = null
  }

  /** An activity is made when there is none yet. */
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

  private showNext(run: Run): void {
    while (run.next < run.entities.length) {
      const entity = run.entities[run.next++]!
      if (agrees(entity.popupName, () => this.show(entity, run))) return
    }
    this.finish(run)
  }

  private finish({ scene }: Run): void {
    this.run = null
    mvc.send(EVT.PopupFlowFinished, { scene })
  }

  /** Whether it is open now. */
  private show(entity: PopupEntity, run: Run): boolean {
    const { scene, params, shownGroups, shownOfFlow } = run
    const { popupName, popGroupId, ignoreMaxPopCount, maxPopupCount = Infinity, flowKey = '' } = entity
    const shown = shownOfFlow.get(flowKey) ?? 0
    if (shownGroups.has(popGroupId) || (!ignoreMaxPopCount && shown >= maxPopupCount)) return false
    if (!this.isEligible(entity, params)) return false
    const popup = this.getActivityPopupByName(popupName)
    if (!popup?.checkPopUp(scene, params) || !popup.triggerPopup(scene, params)) return false

    run.open = keyOf(popupName)
    if (popGroupId !== -1) shownGroups.add(popGroupId)
    if (!ignoreMaxPopCount) shownOfFlow.set(flowKey, shown + 1)
    recordShowing(scene, run.open)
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
