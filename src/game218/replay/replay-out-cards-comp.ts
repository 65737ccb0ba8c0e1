import { Gender } from '../../framework/core/enums'
import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { FuiComp } from '../../framework/ui/fui-comp'
import { CardDef } from '../../net/defs/card-def'
import type { Point } from '../../platform/base/geometry'
import { UiObject } from '../../platform/ui/object'
import { skeletonAt, type UiSkeleton } from '../../platform/ui/skeleton'
import { opcodes as op, VIEWS, type View } from '../client/global-def'
import { getHandCardTagFromVos } from '../rules/card-rules'
import { OutCardType } from '../rules/out-card-type'
import { KINGS_FILE, PLAY_KINDS, type PlayKind } from '../table/play/play-kinds'
import { GameSoundManager } from '../table/sound/game-sound-manager'
import type { OutCard, ReplayStepSnapshot } from './replay-data'
import type { ReplayVoOutCardsComp } from './replay-vo-out-cards-comp'

/** The voice of all players, because a recording doesn't say who is a man or a woman. */
const VOICE = Gender.Male

/** The plays of the four seats, with effects and sounds for the latest. */
export class ReplayOutCardsComp extends FuiComp {
  private readonly ui = this.parts({ ani_pos: UiObject, comp_maxBombPos: UiObject })
  private running: UiSkeleton | null = null
  /** Counts the steps, so that an effect isn't played if another step is shown while it loads. */
  private stepsShown = 0

  seat(view: View): ReplayVoOutCardsComp {
    return this.getChild<ReplayVoOutCardsComp>(`comp_outCard_${view}`)!
  }

  /** For each seat, shows the play or the pass of its latest step among these. Plays no effects and no sounds. */
  show(steps: readonly ReplayStepSnapshot[]): void {
    this.stepsShown++
    this.endEffect()
    for (const view of VIEWS) {
      const step = steps.findLast(({ curViewId }) => curViewId === view)
      this.getChild(`img_pass_${view}`)!.visible = step?.opCode === op.SUB_S_PASS
      this.seat(view).setOutCards(step?.opCode === op.SUB_S_OUT_CARD ? step.outCard.cardsVo : [])
    }
  }

  performPlay(view: View, { type, cardsValue, cardsVo }: OutCard): void {
    const seat = this.seat(view)
    // Some servers record the four jokers as an ordinary bomb. So the cards are checked, to choose the right effect.
    const isKings = type === OutCardType.Bomb && getHandCardTagFromVos(cardsVo) === OutCardType.FourKings
    const effect = PLAY_KINDS[isKings ? OutCardType.FourKings : type]?.effect
    if (effect) this.playEffect(effect, seat.middle)
    seat.slideIn()
    PLAY_KINDS[type]?.voice(GameSoundManager.instance, VOICE, CardDef.CARD_VALUE(cardsValue.at(-1) ?? 0))
  }

  performPass(): void {
    GameSoundManager.instance.playPass(VOICE)
  }

  /**
   * Shows that a player leads because his partner has no cards left. Calls `done` at the end of this effect, unless
   * another step is shown before.
   */
  playJieFeng(view: View, done: () => void): void {
    GameSoundManager.instance.playJieFeng()
    this.runEffect(this.getChild<UiSkeleton>(`sp_jiefeng_${view}`)!, 'jiefeng', done)
  }

  private async playEffect({ file, animation }: NonNullable<PlayKind['effect']>, { x, y }: Point): Promise<void> {
    const { stepsShown } = this
    const data = await getService('ResService')
      ?.load(file, 'skeleton', 'game218')
      .catch((error: unknown) => logger.warn('[ReplayOutCardsComp] 牌型动画加载失败', file, error))
    if (!data || !this.isAlive || stepsShown !== this.stepsShown) return
    const { ani_pos, comp_maxBombPos } = this.ui
    ani_pos.setPosition(x, y)
    this.runEffect(skeletonAt(file === KINGS_FILE ? comp_maxBombPos : ani_pos, data), animation)
  }

  private runEffect(skeleton: UiSkeleton, animation: string, done?: () => void): void {
    this.running = skeleton
    skeleton.visible = true
    skeleton.play(animation, false, () => {
      this.endEffect()
      done?.()
    })
  }

  private endEffect(): void {
    if (!this.running) return
    this.running.stop()
    this.running.visible = false
    this.running = null
  }
}
