import { logger } from '../../../framework/core/logger'
import { toast } from '../../../framework/ui/tell'
import { mvc } from '../../../net/core/mvc'
import type { UiComponent } from '../../../platform/ui/component'
import { urlExists } from '../../../platform/ui/packages'
import type { UiProgress } from '../../../platform/ui/progress'
import { type BundleUpdate, UIEvents } from '../../../shell/common/ui-events'
import { AppManager } from '../../../shell/start/app-manager'
import { GAME_NOT_OPEN } from '../../../shell/start/bundle-check'
import { GameTreeHelper } from '../../rooms/game-tree-helper'
import { MAIN_GAME_ID } from '../../rooms/node-props'
import { GameDef } from './game-def'
import type { EntryConfig } from './game-entry-config'

// Helpers for buttons that open a game: the hall's big buttons and the list of more games.

/** The game whose picture is shown for games without a picture in this version. */
const STAND_IN_GAME = 232

export function showGame(button: UiComponent, gameId: number): void {
  const iconOf = (game: number) => GameDef.getEntryIconUrl(game, GameDef.getEntrySizeByHeight(button.height))
  button.icon = iconOf(urlExists(iconOf(gameId)) ? gameId : STAND_IN_GAME)
  button.title = GameDef.getGameName(gameId) ?? `游戏${gameId}`
}

/** While a game is being updated, shows the progress on its button, until `owner` is disposed. */
export function followUpdates(owner: UiComponent, buttonOf: (gameId: number) => UiComponent | null): void {
  const show = ({ gameId = 0 }: BundleUpdate, visible: boolean, share = 0) => {
    const bar = buttonOf(gameId)?.getChild<UiProgress>('progress_update')
    if (!bar) return
    bar.visible = visible
    bar.value = 100 * share
  }
  mvc.on(UIEvents.HOTUPDATE_START, (update) => show(update, true), owner)
  mvc.on(UIEvents.HOTUPDATE_PROGRESS, (update) => show(update, true, update.progress), owner)
  mvc.on(UIEvents.HOTUPDATE_END, (update) => show(update, false), owner)
}

/** Updates the game and opens its room list, unless the player has left `page` meanwhile. */
export function openRoomList(
  page: UiComponent,
  tag: string,
  { gameId = MAIN_GAME_ID, playMethod, playMethods }: Omit<EntryConfig, 'actionType'>,
): void {
  const roomNode = GameTreeHelper.getGameTreeNode(gameId)
  if (!roomNode) {
    logger.warn(`[${tag}] 未找到对应的游戏树节点，gameId: `, gameId, playMethod)
    toast(GAME_NOT_OPEN)
    return
  }
  AppManager.instance.checkGame(gameId, ({ success }) => {
    if (success && !page.isDisposed && page.visible)
      mvc.send(UIEvents.SHOW_ROOM_MAIN, { gameId, roomNode, playMethod, playMethods })
  })
}
