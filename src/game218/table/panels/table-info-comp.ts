import { EVT } from '../../../framework/core/evt'
import { typeOfMode } from '../../../framework/core/room-mode'
import { getService } from '../../../framework/core/service-center'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { mvc } from '../../../net/core/mvc'
import { instantiate } from '../../../platform/engine/prefab'
import { UiLoader } from '../../../platform/ui/loader'
import { UiText } from '../../../platform/ui/text'
import { chain, killTweens } from '../../../platform/ui/tween'
import { currentClient } from '../../client/current-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { SlotsId } from '../../client/global-def'
import { isHandRunning } from '../start/starting'
import { privateRoomLine, roomLine } from './room-line'

/**
 * The background of the table, which is the felt or the scene that the player has chosen, and a line that describes the
 * room.
 */
export class TableInfoComp extends FuiComp {
  private readonly ui = this.parts({ bg: UiLoader, txt_mode: UiText })

  protected override registEvents(): void {
    this.onClick(() => mvc.send(GameEvents.GameBgCLicked))
    this.listen(GameClientEvent.GameStart, this.describe)
    this.listen(GameClientEvent.GameStartDoubleScene, this.describe)
    this.listen(GameClientEvent.GameFrameSceneBoxComplete, this.describe)
    this.listen(GameRoomEvent.GameInitFrameComplete, this.describe)
    this.listen(GameEvents.TableCleared, () => currentClient()?.isInitComplete && this.describe())
    this.listen(GameClientEvent.GameStart, this.giveWay)
    this.listen(GameClientEvent.GameEnd, this.giveWay)
    // If the hand has tall stacks, the buttons above the hand are so high that they would cover the line that describes
    // the room. The line is hidden then.
    this.listen(GameEvents.ButtonsPlaced, ({ top }) => {
      const { txt_mode } = this.ui
      txt_mode.visible = top >= txt_mode.y + txt_mode.height
    })
    this.listen(EVT.RoomChanging, () => this.setText('txt_mode', ''))
  }

  protected override onUiLoad(): void {
    // Puts the table's background on a layer of its own. Otherwise the browser would draw the background again whenever
    // something on it changes, which is slow.
    this.ui.bg.willMove()
    if (currentClient()?.isInitComplete) this.describe()
    this.dressUp()
  }

  private describe(): void {
    const client = currentClient()
    if (!client) return
    const baseScore = isHandRunning() ? client.baseScore : null
    // The line names the mode of the station, which is the group of rooms to which this room belongs. If the station
    // has rooms of several types, the line names the room's own mode.
    const stationMode = client.getRoomModeByRoomNode()
    this.ui.txt_mode.text = roomCtrl.box
      ? privateRoomLine(roomCtrl.boxId, client.boxOpt)
      : roomLine(typeOfMode(stationMode) ? stationMode : client.roomMode, baseScore)
  }

  /**
   * Hides the line that describes the room for a moment. At the beginning and the end of a hand, the level's card or
   * the partner's score covers the middle of this line, so that only its ends would be visible.
   */
  private giveWay(): void {
    const { txt_mode } = this.ui
    killTweens(txt_mode)
    chain(txt_mode).to(0.14, { alpha: 0 }).wait(2).to(0.3, { alpha: 1 })
  }

  /**
   * Shows the scene that the player has chosen as the background of his table. If the scene can't be loaded, the usual
   * background stays.
   */
  private async dressUp(): Promise<void> {
    const itemId = mySelf.getItemIdBySlot(SlotsId.SCENE_SLOT)
    const path = itemId && AppEmbedModule.instance.getDressUpItemUrl(itemId)
    if (!path) return
    const resources = getService('ResService')
    const scene = await resources?.load(path, 'prefab', 'dressUp').catch(() => null)
    if (!scene || !this.isAlive) return
    const { bg } = this.ui
    const effect = bg.addChild(instantiate(scene, 'effect'))
    const fill = () => effect.setSize(bg.width, bg.height)
    bg.on('resized', fill)
    fill()
  }
}
