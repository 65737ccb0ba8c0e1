/*
 * Keeps the score panel in step with the hand by listening to game events. `updateScoreInfo`
 * decides whether the panel is visible and sets the multiplier; `showAll` runs it first and fills
 * in the levels only if the panel is visible afterwards. `reset` returns to the hidden state with
 * a multiplier of 1, when a hand ends, when the table is cleared, or when no hand is running.
 */
import { logger } from '../../../framework/core/logger'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiComponent } from '../../../platform/ui/component'
import { UiGroup } from '../../../platform/ui/group'
import { UiText } from '../../../platform/ui/text'
import { currentClient } from '../../client/current-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameDataManager } from '../../client/game-data-manager'
import { GameEvents } from '../../client/game-events'
import { TABLE_PACKS } from '../packs'
import { isHandRunning } from '../start/starting'
import { levelLabel } from './level-label'

/** Shows the levels of both teams, the player's own in red, and the multiplier of the hand. */
export class ScoreInfoComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'ScoreInfoComp'

  private readonly ui = this.parts({
    txt_red_main_card_value: UiText,
    txt_blue_main_card_value: UiText,
    comp_red_card: UiComponent,
    comp_blue_card: UiComponent,
    txt_bomb_times: UiText,
    random_group: UiGroup,
  })

  protected override registEvents(): void {
    this.listen(GameRoomEvent.GameInitFrameComplete, this.showAll)
    this.listen(GameEvents.MainCardTiped, this.showAll)
    this.listen(GameClientEvent.GameDoubleResult, this.updateScoreInfo)
    this.listen(GameClientEvent.GameBombTimesUpdate, this.updateScoreInfo)
    this.listen(GameClientEvent.GameEnd, this.reset)
    this.listen(GameEvents.TableCleared, this.reset)
  }

  protected override onUiLoad(): void {
    this.reset()
    // If the game is already initialised when the panel loads, the panel can't count on the event
    // for that, so it fills itself here.
    if (currentClient()?.isInitComplete) this.showAll()
  }

  updateScoreInfo(): void {
    if (!isHandRunning()) {
      this.reset()
      return
    }
    const times = String(GameDataManager.instance.getBombTimes())
    logger.info('更新倍数', times)
    // Compares with the old text, so it must run before the next line replaces it. A hidden panel
    // appears without the animation, even if the multiplier is already above 1.
    if (this.visible && times !== this.ui.txt_bomb_times.text) this.play('raise')
    this.ui.txt_bomb_times.text = times
    this.visible = true
  }

  /** Hides the panel until the next hand has revealed its level. */
  reset(): void {
    this.visible = false
    this.ui.txt_bomb_times.text = '1'
    // A change of the multiplier alone can show the panel again, but this group stays hidden until
    // `showAll` has filled in the levels.
    this.ui.random_group.visible = false
  }

  private showAll(): void {
    this.updateScoreInfo()
    const client = currentClient()
    if (!client || !this.visible) return
    const passes = client.getNumOfRounds()
    for (const [step, side] of (['red', 'blue'] as const).entries()) {
      // Chairs of equal parity form a team, and red is the player's side. For chair 3, red is 3 %
      // 2 = 1 and blue is 4 % 2 = 0.
      const team = (client.myChairId + step) % 2
      const mark = this.ui[`comp_${side}_card`]
      this.ui[`txt_${side}_main_card_value`].text = levelLabel(client.mainCard[team])
      mark.title = `${passes[team]}a`
      // The mark is hidden while the team's count is 0, and for both teams if the level of the
      // hand is random.
      mark.visible = !!passes[team] && !client.isRandomMain
      // Both sides get the page "played" if both teams are at the level of this hand.
      this.setPage(side, client.mainCard[team] === client.nowMainCard ? 'played' : 'waiting')
    }
    this.ui.random_group.visible = true
  }
}
