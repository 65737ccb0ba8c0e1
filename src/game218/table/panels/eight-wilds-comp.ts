import { getActivity } from '../../../framework/services/activity-service'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiComponent } from '../../../platform/ui/component'
import { currentClient } from '../../client/current-client'
import { GameClientEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { TABLE_PACKS } from '../packs'
import { EightWildsAniComp } from './eight-wilds-ani-comp'

const BREATH_DELAY_MS = 150

/**
 * The animation at the beginning of a hand with eight wild cards. At the table, the component disposes itself after the
 * animation. In a replay it only hides itself, so that it can show the animation again.
 */
export class EightWildsComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'EightWildsComp'
  static get COMP_LINKS() {
    return { 'ui://gMain/EightWildsAniComp': EightWildsAniComp }
  }

  /**
   * `n0` shows the cards. `n1` is a title, which is shown before the cards if the player has used an item for this
   * hand.
   */
  private readonly ui = this.parts({ n0: EightWildsAniComp, n1: UiComponent })
  private isReplay = false

  protected override registEvents(): void {
    this.listen(GameEvents.MainCardTiped, () => {
      if (this.isReplay) this.visible = false
      else this.dispose()
    })
    // The doubling can begin before the animation has ended, which must not cover the buttons.
    this.listen(GameClientEvent.GameStartDoubleScene, () => {
      this.visible = false
    })
  }

  protected override onUiLoad(): void {
    this.touchable = false
    const client = currentClient()
    if (!client) return
    const activity = getActivity('EightWilds')
    const itemId = activity?.getBaseActivityData()?.customData.itemId ?? 0
    if (client.toolStateMap[client.myChairId]?.[itemId]) {
      this.showTitle()
      activity?.clearPendingConsume()
    } else this.ui.n0.replay()
  }

  showReplayAni(level: number): void {
    this.isReplay = true
    this.visible = true
    this.ui.n0.showAnim(level)
  }

  private showTitle(): void {
    const { n0: cards, n1: title } = this.ui
    title.visible = true
    title.play('t0', () => {
      title.visible = false
      this.scheduleOnce(BREATH_DELAY_MS, () => cards.replay())
    })
  }
}
