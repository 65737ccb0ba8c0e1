import { FuiComp } from '../../framework/ui/fui-comp'
import { UiButton } from '../../platform/ui/button'
import { UiSlider } from '../../platform/ui/slider'
import { UiText } from '../../platform/ui/text'
import type { ReplayMainScene } from './replay-main-scene'

/** Milliseconds between two steps of automatic play at normal speed. */
const STEP_INTERVAL = 2000
/**
 * Milliseconds for which the slider must rest before its step is shown with all hands, animations and sounds. While the
 * slider moves, the hands on the screen stay as they are.
 */
const SLIDER_REST = 150

const FASTEST = 3

/** The control bar of the replay. While its play button is selected, the replay moves on to the next step by itself. */
export class ReplayGameMenuComp extends FuiComp {
  private readonly ui = this.parts({
    btn_reStart: UiButton,
    btn_last: UiButton,
    btn_playOrPause: UiButton,
    btn_next: UiButton,
    slider_Progress: UiSlider,
    txt_steps: UiText,
    btn_speed: UiButton,
  })
  private scene!: ReplayMainScene
  private speed = 1
  private ticks = ''
  private pendingJump = ''

  protected override bindUi(): void {
    const { btn_reStart, btn_last, btn_playOrPause, btn_next, slider_Progress, btn_speed } = this.ui
    btn_reStart.onClick(() => {
      this.setPlaying(true)
      this.scene.JumpToStep(0)
    })
    btn_last.onClick(() => {
      this.setPlaying(false)
      this.scene.toLast()
    })
    btn_next.onClick(() => {
      this.setPlaying(false)
      this.scene.toNext()
    })
    btn_playOrPause.onClick(() => this.setPlaying(btn_playOrPause.selected))
    btn_speed.onClick(() => this.changeSpeed())
    slider_Progress.on('changed', () => this.slide())
  }

  show(scene: ReplayMainScene): void {
    this.scene = scene
    this.onStepChange(0)
    this.setPlaying(true)
  }

  onStepChange(index: number): void {
    const { slider_Progress, txt_steps } = this.ui
    const count = this.scene.replayData.allSteps.length
    // Cancels the scheduled call for an earlier position of the slider, because a newer step is shown.
    this.cancelSchedule(this.pendingJump)
    slider_Progress.max = Math.max(0, count - 1)
    slider_Progress.value = index
    txt_steps.text = `${index + 1}/${count}手`
  }

  /** Pauses automatic play. The play button stays selected, so that `resumeAutoPlay` can continue. */
  pauseAutoPlay(): void {
    this.cancelSchedule(this.ticks)
    this.ticks = ''
  }

  resumeAutoPlay(): void {
    if (this.ticks || !this.ui.btn_playOrPause.selected) return
    this.ticks = this.schedule(STEP_INTERVAL / this.speed, () => {
      if (!this.scene.toNext()) this.pauseAutoPlay()
    })
  }

  private setPlaying(isPlaying: boolean): void {
    this.ui.btn_playOrPause.selected = isPlaying
    this.ui.btn_playOrPause.setPage('playing', Number(isPlaying))
    if (isPlaying) this.resumeAutoPlay()
    else this.pauseAutoPlay()
  }

  private changeSpeed(): void {
    this.speed = (this.speed % FASTEST) + 1
    this.ui.btn_speed.title = `x${this.speed}`
    if (!this.ticks) return
    this.pauseAutoPlay()
    this.resumeAutoPlay()
  }

  private slide(): void {
    const index = Math.round(this.ui.slider_Progress.value)
    this.setPlaying(false)
    this.scene.JumpToStep(index, true)
    this.pendingJump = this.scheduleOnce(SLIDER_REST, () => this.scene.JumpToStep(index))
  }
}
