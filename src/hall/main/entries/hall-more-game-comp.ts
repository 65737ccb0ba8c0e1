/*
 * Shows the operator's other games as cards. `showGames` empties the list and builds it anew, so
 * repeated visits don't add duplicates. Each card is named after its game id, and the progress
 * display set up in `bindUi` finds the card by that name, so both must use the same pattern.
 */
import { FuiComp } from '../../../framework/ui/fui-comp'
import { mvc } from '../../../net/core/mvc'
import { UiButton } from '../../../platform/ui/button'
import type { UiComponent } from '../../../platform/ui/component'
import { UiList } from '../../../platform/ui/list'
import { UIEvents } from '../../../shell/common/ui-events'
import { Trace } from '../../../shell/report/trace'
import { followUpdates, openRoomList, showGame } from './game-button'
import { GamePortfolioHelper } from './game-portfolio-helper'

const SCENE = '更多游戏'

/** The hall's page "more games", with a card for each of the other games in the app. */
export class HallMoreGameComp extends FuiComp {
  private readonly ui = this.parts({ listview: UiList, btn_return: UiButton })

  protected override bindUi(): void {
    this.ui.btn_return.onClick(() => {
      Trace.logClickHallButton(SCENE, '返回')
      mvc.send(UIEvents.SHOW_HALL_MAIN)
    })
    followUpdates(this, (gameId) => this.ui.listview.getChild<UiComponent>(`game_${gameId}`))
  }

  showGames(): void {
    this.ui.listview.removeItems()
    for (const [index, { gameId }] of GamePortfolioHelper.getGameList().entries()) {
      const card = this.ui.listview.addItem()
      card.name = `game_${gameId}`
      showGame(card, gameId)
      card.setClick(() => {
        // Reports the card's place in the sorted list, counted from 1, and not the game's id: the
        // first card is "游戏1".
        Trace.logClickHallButton(SCENE, `游戏${index + 1}`)
        openRoomList(this, 'HallMoreGameComp', { gameId })
      })
    }
  }
}
