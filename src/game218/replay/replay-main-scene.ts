/*
 * Draws any step of a recorded hand from the snapshot in that step, so the replay can jump
 * forwards and back freely. The buttons, the slider and the timer of the control bar all lead to
 * `JumpToStep`, which redraws the table with `draw` and then starts animations and sounds with
 * `perform`. `index` holds the step on the screen, and `reveal` the level animation, which the
 * next `draw` removes. Effects that need time pause automatic play and resume it when they end.
 */
import { EVT } from '../../framework/core/evt'
import { getService } from '../../framework/core/service-center'
import { FuiComp } from '../../framework/ui/fui-comp'
import { toast } from '../../framework/ui/tell'
import { MenuSafeComp } from '../../hall/common/menu-safe-comp'
import { mvc } from '../../net/core/mvc'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { UiText } from '../../platform/ui/text'
import { killTweens, tween } from '../../platform/ui/tween'
import { Trace } from '../../shell/report/trace'
import { GameEvents } from '../client/game-events'
import { GameShare, opcodes as op, VIEWS, type View, ViewId } from '../client/global-def'
import { TABLE_PACKS } from '../table/packs'
import { EightWildsComp } from '../table/panels/eight-wilds-comp'
import { levelLabel } from '../table/panels/level-label'
import { TipMainCardComp } from '../table/panels/tip-main-card-comp'
import { GameSoundManager } from '../table/sound/game-sound-manager'
import { EBoomDoubleType, type ReplayData, type ReplayStepSnapshot, replayCode } from './replay-data'
import { ReplayEndScoreComp } from './replay-end-score-comp'
import { ReplayGameMenuComp } from './replay-game-menu-comp'
import { type ReplayHandCardsComp, ReplayMainHandCardsComp, ReplayOtherHandCardsComp } from './replay-hand-cards-comp'
import { ReplayInfoWin } from './replay-info-win'
import { ReplayOutCardsComp } from './replay-out-cards-comp'
import { ReplayPlayerComp } from './replay-player-comp'
import { ReplayVoOutCardsComp } from './replay-vo-out-cards-comp'
import { isWon, onTheTable, takerOver } from './snapshots'

const OPENING_DELAY_MS = 500
const FADE_SECONDS = 0.14
/**
 * Where an opponent's score is shown at the end of the hand: `gap` pixels below his remaining cards, but not above the
 * y `highest` and not below the y `lowest`.
 */
const SCORE = { gap: 24, highest: 284, lowest: 560 }

/** Shows a recorded hand with all cards open. Any step can be shown at once, without going through the earlier ones. */
export class ReplayMainScene extends FuiComp<{ replayData: ReplayData }> {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'replayMain'
  static get COMP_LINKS() {
    return {
      'ui://gMain/layerOutCards': ReplayOutCardsComp,
      'ui://gMain/replayOutCards': ReplayVoOutCardsComp,
      'ui://gMain/compMainViewCards': ReplayMainHandCardsComp,
      'ui://gMain/compOtherCards': ReplayOtherHandCardsComp,
      'ui://gMain/replayMenuComp': ReplayGameMenuComp,
      'ui://gMain/replayPlayerComp': ReplayPlayerComp,
      'ui://gMain/replayRightPlayerComp': ReplayPlayerComp,
      'ui://gMain/replayOwnPlayerComp': ReplayPlayerComp,
      'ui://gMain/comp_left': ReplayEndScoreComp,
      'ui://gMain/comp_mid': ReplayEndScoreComp,
      'ui://gMain/comp_right': ReplayEndScoreComp,
      'ui://gCommon/MenuSafeComp': MenuSafeComp,
    }
  }

  readonly replayData = this.createData.replayData

  private readonly ui = this.parts({
    btn_exit: UiButton,
    btn_replayInfo: UiButton,
    lbl_LevelCard: UiText,
    lbl_bombDoube: UiText,
    comp_allOutCards: ReplayOutCardsComp,
    comp_ReplayMenu: ReplayGameMenuComp,
    comp_gameEnd: UiComponent,
  })
  private index = 0
  private reveal: FuiComp | null = null

  protected override registEvents(): void {
    const { btn_exit, btn_replayInfo, comp_ReplayMenu } = this.ui
    const { replayData } = this
    btn_exit.onClick(() => getService('ReplayService')?.exitReplay())
    btn_replayInfo.onClick(() => ReplayInfoWin.mountOrTell(false, { isModal: true, onlyOne: true, replayData }))
    // `path` is searched, so that a click on a part of the control bar counts as a click on the
    // bar and doesn't hide it.
    this.onClick(({ path }) => {
      if (![btn_exit, btn_replayInfo, comp_ReplayMenu].some((control) => path.includes(control))) this.toggleControls()
    })
    this.listen(GameEvents.MainCardTiped, () => comp_ReplayMenu.resumeAutoPlay())
  }

  protected override onUiLoad(): void {
    const { replayData, ui } = this
    const { allSteps, durable, fileInfo } = replayData
    Trace.logShowReplay(replayCode(replayData), fileInfo.roomId)
    this.setPage('bombs', Number(durable.boomDoubleType !== EBoomDoubleType.None))
    ui.lbl_LevelCard.text = levelLabel(durable.level).replace('10', '⑩')
    // `draw` doesn't touch these flags, so they are looked up once here and stay the same for the
    // whole replay.
    const doubles = allSteps.find(({ doubleFlag }) => doubleFlag.length > 0)?.doubleFlag
    for (const view of VIEWS) {
      const { player, hand } = this.seat(view)
      const seated = durable.getPlayerByViewId(view)
      player.setPlayer(seated, view)
      player.setDoubleFlag(doubles?.[seated.chairId] ?? 0)
      // The level must be set before the first `draw`, because a card gets its golden edge when
      // its node is filled.
      for (const cards of [hand, ui.comp_allOutCards.seat(view)]) cards.setSeat(view, durable.level)
    }
    // This must come before `draw`, which calls `onStepChange`, and that method reads the scene
    // that is handed over here.
    ui.comp_ReplayMenu.show(this)
    const [first] = allSteps
    if (!first) return
    this.draw(first, false)
    // The opening is visible at once, but its effects wait. If the viewer has moved to step 3 by
    // then, `index` is 3 and nothing happens.
    this.scheduleOnce(OPENING_DELAY_MS, () => this.index === 0 && this.JumpToStep(0))
  }

  protected override onDispose(): void {
    mvc.send(EVT.ReplayEnded, { gameId: GameShare.GAME_ID })
  }

  /** Shows the next step. Returns false if that step ends the hand, or if there is no next step. */
  toNext(): boolean {
    const next = this.replayData.allSteps[this.index + 1]
    if (next) this.JumpToStep(next.uIdx)
    else toast('本局游戏结束！')
    // False stops the timer of automatic play. If the last of 40 steps is the end, a call at
    // `index` 38 shows step 39 and returns false, so the timer doesn't go on to the toast.
    return !!next && next.opCode !== op.SUB_S_GAME_END
  }

  toLast(): void {
    if (this.index > 0) this.JumpToStep(this.index - 1)
    else toast('当前已是第一步!')
  }

  /**
   * Shows a step. While the slider is being dragged, `isPassing` is set: the hands stay as they are, and the step is
   * shown without animations and sounds.
   */
  JumpToStep(index: number, isPassing = false): void {
    const step = this.replayData.allSteps[index]
    // An index outside the list, or an empty list, leaves the screen as it is.
    if (!step) return
    // `draw` must come first, because it ends running effects and would also stop those that
    // `perform` starts.
    this.draw(step, isPassing)
    if (!isPassing) this.perform(step)
  }

  private seat(view: View) {
    return {
      player: this.getChild<ReplayPlayerComp>(`comp_player_${view}`)!,
      hand: this.getChild<ReplayHandCardsComp>(`comp_handCards_${view}`)!,
      rabbit: this.getChild(`comp_rankPos_${view}`)!,
      score: this.getChild<ReplayEndScoreComp>(`comp_endScore_${view}`)!,
    }
  }

  private draw(step: ReplayStepSnapshot, keepHands: boolean): void {
    const { replayData, ui } = this
    const end = step.opCode === op.SUB_S_GAME_END ? step : null
    this.index = step.uIdx
    this.reveal?.dispose()
    this.reveal = null
    for (const view of VIEWS) {
      const { player, hand, rabbit, score } = this.seat(view)
      const chair = replayData.durable.viewToChair(view)
      const cards = step.handCardsVo[chair]!
      // A place counts only when the hand is empty, so a player who still holds cards gets 0
      // whatever `rank` says. The fallback covers a `rank` list without an entry for this chair.
      const place = cards.length === 0 ? (step.rank[chair] ?? 0) : 0
      if (!keepHands) hand.setHandCards(cards)
      player.setCardsNum(cards.length)
      player.setRank(place)
      rabbit.visible = place > 0
      // In all steps but the end, the score is undefined, which hides it again after a jump back.
      score.setScore(end?.score[chair], end?.endState[chair])
      // Only the two side seats move their score. `foot` depends on the hand laid out above: a
      // foot of 400 gives 424, while 200 gives 284 and 600 gives 560.
      if (view === ViewId.ME) this.setPage('own_hand', cards.length > 0 ? 'held' : 'empty')
      else if (view !== ViewId.TOP) score.y = Math.min(Math.max(hand.foot + SCORE.gap, SCORE.highest), SCORE.lowest)
    }
    ui.lbl_bombDoube.text = String(step.bombTimes)
    // Only `showOutcome` shows this again, so dragging the slider to the end shows the scores
    // without the outcome until the slider rests.
    ui.comp_gameEnd.visible = false
    // This also cancels a waiting jump of the slider. `slide` schedules its new jump after this
    // call, so only the latest position is performed.
    ui.comp_ReplayMenu.onStepChange(step.uIdx)
    ui.comp_allOutCards.show(onTheTable(replayData, step))
  }

  private perform(step: ReplayStepSnapshot): void {
    const { comp_allOutCards: plays, comp_ReplayMenu: menu } = this.ui
    if (step.opCode === op.SUB_S_GAME_PLAY) this.revealLevel()
    else if (step.opCode === op.SUB_S_OUT_CARD) plays.performPlay(step.curViewId, step.outCard)
    else if (step.opCode === op.SUB_S_PASS) plays.performPass()
    else this.showOutcome(isWon(this.replayData, step))

    const taker = takerOver(this.replayData, step)
    // The check is for null, because view 0, the seat at the bottom, is a valid answer.
    if (taker === null) return
    menu.pauseAutoPlay()
    // If the viewer picks another step first, this callback doesn't run. The controls that change
    // the step set automatic play themselves.
    plays.playJieFeng(taker, () => menu.resumeAutoPlay())
  }

  /** Shows the animation that reveals the level. Automatic play pauses until the animation ends (`MainCardTiped`). */
  private revealLevel(): void {
    const { level, isEightWildsMode } = this.replayData.durable
    // No message has named a level, so there is nothing to reveal, and automatic play goes on.
    if (level === 0) return
    // Pausing comes before the animation starts, so that its end finds the timer stopped and can
    // start it again.
    this.ui.comp_ReplayMenu.pauseAutoPlay()
    const reveal = this.addChild(isEightWildsMode ? EightWildsComp.create() : TipMainCardComp.create())
    reveal.setSize(this.width, this.height)
    if (reveal instanceof EightWildsComp) reveal.showReplayAni(level)
    else reveal.showAnim(level)
    this.reveal = reveal
  }

  private showOutcome(isWin: boolean): void {
    const { comp_gameEnd } = this.ui
    comp_gameEnd.setPage('type', isWin ? 'win' : 'lose')
    comp_gameEnd.visible = true
    this.play('outcome')
    if (isWin) GameSoundManager.instance.playWin()
    else GameSoundManager.instance.playLost()
  }

  private toggleControls(): void {
    const menu = this.ui.comp_ReplayMenu
    // `touchable` changes at once, while `visible` stays true until a fade-out ends. So a second
    // click during the fade reverses it.
    const shows = !menu.touchable
    menu.touchable = shows
    menu.visible = true
    // Otherwise the end of an unfinished fade-out could hide the bar while it fades in again.
    killTweens(menu)
    const onEnd = () => {
      menu.visible = shows
    }
    tween(menu, FADE_SECONDS, { alpha: Number(shows) }, { onEnd })
  }
}
