import { getService } from '../../../framework/core/service-center'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { mvc } from '../../../net/core/mvc'
import { instantiate } from '../../../platform/engine/prefab'
import { UiObject } from '../../../platform/ui/object'
import { UiSkeleton } from '../../../platform/ui/skeleton'
import { UiText } from '../../../platform/ui/text'
import { chain, tweenValue } from '../../../platform/ui/tween'
import { currentClient } from '../../client/current-client'
import { GameEvents } from '../../client/game-events'
import { TABLE_PACKS } from '../packs'
import { GameSoundManager } from '../sound/game-sound-manager'
import { levelLabel } from './level-label'

/** Seconds for each of the two turns of the card while it is still face down. */
const FLIP = 0.165
/** Seconds in which the card's rank appears. */
const TURN = 0.2
/** Seconds in which the card flies to the top bar. */
const FLIGHT = 0.5
/** Milliseconds after the flight until the component is disposed. Meanwhile the light in the top bar fades. */
const AFTERGLOW = 1000

const BACK_SCALE = 1.1

/**
 * Reveals the level of the hand: a card with the rank of the level is turned over in the middle of the table, and flies
 * to the top bar. Then the component disposes itself.
 */
export class TipMainCardComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gCard'
  static MAIN_NAME = 'TipMainCardComp'

  private readonly ui = this.parts({
    img_bg: UiObject,
    loader_card: UiSkeleton,
    loader_light: UiSkeleton,
    txt_maincard: UiText,
  })

  protected override onUiLoad(): void {
    this.touchable = false
    const client = currentClient()
    if (client) this.showAnim(client.nowMainCard)
  }

  showAnim(level: number): void {
    const { img_bg, txt_maincard } = this.ui
    GameSoundManager.instance.playSuijiLaizi()
    // In the font of the numerals, the letter T looks like a ten.
    txt_maincard.text = levelLabel(level).replace('10', 'T')
    img_bg.visible = true
    const onEnd = () => this.showCard()
    const turn = (scale: number) => img_bg.setScale(scale, BACK_SCALE)
    tweenValue(this, FLIP, BACK_SCALE, -BACK_SCALE, turn, { ease: 'sineInOut', repeat: 1, yoyo: true, onEnd })
  }

  private showCard(): void {
    const { img_bg, loader_card, txt_maincard } = this.ui
    img_bg.visible = false
    loader_card.visible = true
    loader_card.play('turn', false, () => this.fly())
    txt_maincard.visible = true
    txt_maincard.setScale(0, 1)
    tweenValue(txt_maincard, TURN, 0, 1, (scale) => txt_maincard.setScale(scale, 1), { ease: 'backOut' })
  }

  private async fly(): Promise<void> {
    const { loader_card, loader_light, txt_maincard } = this.ui
    GameSoundManager.instance.playScoreAdd()
    const resources = getService('ResService')
    const prefab = await resources?.load('animation/maincard_fly', 'prefab', 'game218').catch(() => null)
    if (!this.isAlive) return
    loader_card.visible = false
    if (!prefab) {
      txt_maincard.visible = false
      this.close()
      return
    }
    const flight = this.addChild(instantiate(prefab, 'maincard_fly'))
    flight.setPosition(loader_card.x, loader_card.y)
    const rankAt = flight.fromParent(txt_maincard)
    txt_maincard.removeRelation(this)
    flight.addChild(txt_maincard).setPosition(rankAt.x, rankAt.y)
    chain(flight)
      .to(FLIGHT, { x: loader_light.x, y: loader_light.y, scale: 0.3 }, { ease: 'quadInOut' })
      .call(() => {
        flight.dispose()
        loader_light.visible = true
        loader_light.play('land')
        this.close()
      })
  }

  private close(): void {
    mvc.send(GameEvents.MainCardTiped)
    this.scheduleOnce(AFTERGLOW, () => this.dispose())
  }
}
