import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiSkeleton } from '../../../platform/ui/skeleton'

/** The moon behind the result: it rises for a win and goes out for a loss. */
export class BgComp extends FuiComp {
  /** `spine_Quan` is the halo, and `spine_ji` the moon with the word for victory or defeat. */
  private readonly ui = this.parts({ spine_Quan: UiSkeleton, spine_ji: UiSkeleton })

  playWinAnim(): void {
    this.show('win', 'ani_jsquan', 'shengli')
  }

  playLoseAnim(): void {
    this.show('lose', 'ani_siquan', 'shibai')
  }

  private show(transition: string, halo: string, moon: string): void {
    this.play(transition)
    this.ui.spine_Quan.play(halo, true)
    this.ui.spine_ji.play(moon)
  }
}
