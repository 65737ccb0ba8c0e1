import { logger } from '../../framework/core/logger'
import type { ActivityShowData } from '../../framework/services/activity-service'
import type { ActivityWindow } from '../shared/activity-window'
import { unlessScreenChanged, WindowActivity } from '../shared/window-activity'
import { CurrencyUpdateAniComp } from './currency-update-ani-comp'
import { CurrencyUpdateMainComp } from './currency-update-main-comp'
import { CurrencyUpdateModule } from './currency-update-module'

/**
 * Plays the animation, and returns whether the window with the notice opens next. The window also opens if the
 * animation can't be loaded. It doesn't open if the player has left the screen.
 */
const playAnimation = (): Promise<boolean> =>
  new Promise((onGone) => {
    unlessScreenChanged(CurrencyUpdateAniComp.mountToRoot(true, { isModal: true, onGone })).catch((error) => {
      logger.warn('[CurrencyUpdate] 动画加载失败', error)
      onGone(true)
    })
  })

/**
 * Tells players from earlier years that their "silver eggs" are called coins now, and gives them coins once. The notice
 * doesn't pop up any more when the player has these coins.
 */
export class CurrencyUpdateActivity extends WindowActivity {
  protected readonly Window = CurrencyUpdateMainComp
  protected override readonly hasPage = true

  override preload(): void {
    CurrencyUpdateModule.initModule()
  }

  override isActive(): boolean {
    return CurrencyUpdateModule.isActive()
  }

  override checkPopUp(): boolean {
    return this.isActive() && CurrencyUpdateModule.isClaimed() === false
  }

  override popUpName(): string {
    return 'currencyUpdate'
  }

  override async show({ fromScene }: ActivityShowData = {}): Promise<void> {
    if (CurrencyUpdateModule.isShowing) return
    CurrencyUpdateModule.isShowing = true
    const wasSeen = await playAnimation()
    if (wasSeen && (await this.open(this.Window, { fromScene }))) return
    CurrencyUpdateModule.isShowing = false
  }

  override createActivityComp(): Promise<ActivityWindow | null> {
    return super.createActivityComp({ fromScene: '活动中心' })
  }
}
