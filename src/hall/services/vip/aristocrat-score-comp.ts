/*
 * Plays one event as a chain of animations: `segmentsOf` splits the points between the old and the
 * present VIP record into runs of the bar, the banner slides in, and `count` plays the runs one by
 * one. The end of each tween starts the next step, so the remaining segments travel as arguments
 * and no field holds progress. After the last run the component disposes of itself.
 */
import type { EventPayloads } from '../../../framework/core/evt-payloads'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { packsOf } from '../../../framework/ui/fui-package-manager'
import { UiLoader } from '../../../platform/ui/loader'
import { UiProgress } from '../../../platform/ui/progress'
import { ensureUiRoot } from '../../../platform/ui/root'
import { chain, killTweens, tween } from '../../../platform/ui/tween'
import { AppConstants } from '../../../shell/common/app-constants'
import { HallSoundMgr } from '../../common/hall-sound-mgr'
import { AristocratModule } from './aristocrat-module'
import { badgeUrl, POINTS_A_YUAN, type Segment, segmentsOf } from './vip-rules'

const marked = (words: string | number) => `[color=#fff371]${words}[/color]`

/** The banner that counts the player's new VIP points up, level by level, and then closes by itself. */
export class AristocratScoreComp extends FuiComp {
  static readonly PACKS = packsOf('hall', 'aristocrat', 'common')
  static readonly MAIN_PACK = 'aristocrat'
  static readonly MAIN_NAME = 'AristocratScoreComp'

  private readonly ui = this.parts({ loader_vip: UiLoader, score_progress: UiProgress })

  protected override onUiLoad(): void {
    this.sortingOrder = AppConstants.ARISTOCRAT_SCORE_SORTING_ORDER
    this.touchable = false
    this.visible = false
  }

  /** `aristocratInfo` is the player's VIP record as it was before the new points. */
  updateAristocratInfo({ aristocratInfo: old }: EventPayloads['UpdateAristocratInfo']): void {
    const vip = AristocratModule.instance
    const now = vip.getMyAristocratInfo()
    // The list is empty when the player has no record now, or when the level table lacks a level
    // that he has reached. There is nothing to count then.
    const segments = now ? segmentsOf(old, now, (level) => vip.getLevelNeedPoint(level)) : []
    if (!now || !segments[0]) {
      this.dispose()
      return
    }
    // 0 if the table has no next level, which selects the text for the top level below. With 5000
    // needed and 2000 points, `missing` is 300 yuan. For a lent level it would be 0 or negative,
    // so that text names no amount.
    const need = vip.getLevelNeedPoint(now.level + 1)
    const missing = Math.floor((need - now.point) / POINTS_A_YUAN)
    const isLent = vip.isLent(now)
    const next = isLent ? '任意充值一笔，即可解冻' : `再充值${missing}元，即可升级到${marked(`贵族${now.level + 1}`)}`
    this.setText('txt_desc', need ? next : `贵族已满级，当前累计充值${marked(now.point / POINTS_A_YUAN)}元`)
    this.ui.score_progress.getChild('title')!.visible = !isLent
    // An earlier run may still be moving the banner or the bar. Its tweens must stop before the
    // start values are set anew.
    killTweens(this)
    killTweens(this.ui.score_progress)
    this.ui.loader_vip.url = badgeUrl(old.level)
    this.prepare(segments[0])
    this.center()
    this.addRelation(ensureUiRoot(), 'center-center')
    // Starts just above the top edge. `alpha` is set back to 1 because an earlier run may have
    // been stopped while it faded out.
    this.y = -this.height
    this.alpha = 1
    this.visible = true
    tween<FuiComp>(this, 0.3, { y: 25 }, { ease: 'quadOut', onEnd: () => this.count(segments) })
  }

  private prepare({ from, max }: Segment): void {
    // The maximum is at least 1, because a segment's `max` is 0 when there is neither a next level
    // nor any point.
    this.ui.score_progress.max = Math.max(1, max)
    this.ui.score_progress.value = from
  }

  private count([segment, ...rest]: Segment[]): void {
    if (!segment) {
      chain<FuiComp>(this)
        .wait(1.5)
        .to(0.3, { y: this.y - 800, alpha: 0 })
        .call(() => this.dispose())
      return
    }
    const { from, to, reaches } = segment
    // The badge changes while the bar is full; only then does the next segment set the bar back to
    // 0.
    const onEnd = () => {
      if (reaches) this.levelUp(reaches)
      this.count(rest)
    }
    this.prepare(segment)
    if (to > from) HallSoundMgr.instance.playVipAdd()
    this.ui.score_progress.tweenTo(to, reaches ? 0.4 : 1.2, { ease: 'quadOut', onEnd })
  }

  private levelUp(level: number): void {
    HallSoundMgr.instance.playVipLevelUp()
    this.ui.loader_vip.url = badgeUrl(level)
    this.play('levelUp')
  }
}
