/*
 * Shows the activity's progress ring on its entry button, and tells the framework when the window
 * should pop up and what state the activity is in. The pop-up check and the activity data ask
 * ActiveStarModule for today's quests on each call, so they keep no state here that could go
 * stale.
 */
import { define } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import type { BaseActivityData } from '../../framework/services/activity-service'
import type { PopupParams, PopupScene } from '../../framework/services/popup-service'
import type { UiLoader } from '../../platform/ui/loader'
import { entryOf } from '../shared/entry'
import { isClaimable } from '../shared/quests'
import { WindowActivity } from '../shared/window-activity'
import { ActiveStarCircleProgressComp } from './active-star-circle-progress-comp'
import { ActiveStarMainComp } from './active-star-main-comp'
import { ActiveStarModule } from './active-star-module'

/** The activity's button. It shows the player's progress as a ring, instead of an icon. */
export class ActiveStarEntry extends entryOf('ActiveStar', '活跃之星') {
  override loadEntry(loader: UiLoader): void {
    loader.url = ''
    ActiveStarCircleProgressComp.mountTo(loader.parent, false, { gate: false }).then(
      (ring) => ring.setPosition(loader.x + (loader.width - ring.width) / 2, loader.y),
      (error) => logger.warn('[App-ActiveStar] 入口加载失败', error),
    )
  }
}

export class ActiveStarActivity extends WindowActivity {
  protected readonly Window = ActiveStarMainComp
  protected override readonly Entry = ActiveStarEntry
  protected override readonly hasPage = true

  override checkPopUp(scene: PopupScene, { gameId = define.GameId }: PopupParams = {}): boolean {
    if (gameId !== define.GameId) return false
    const quests = ActiveStarModule.getQuests()
    if (scene === 'backPlaza') return quests.some(isClaimable)
    // At sign-in, a quest that is still unfinished is reason enough; a reward waiting to be
    // claimed counts only for `backPlaza`.
    return scene === 'signInPlaza' && quests.some(({ quest }) => !quest.rewardable && !quest.rewarded)
  }

  override getBaseActivityData(): BaseActivityData {
    const quests = ActiveStarModule.getQuests()
    // Counts unfinished quests too: with one quest claimed, one claimable and one in progress,
    // this is 2.
    const rewardsTime = quests.filter(({ quest }) => !quest.rewarded).length
    return { rewardsTime, customData: { canGetReward: quests.some(isClaimable) } }
  }
}
