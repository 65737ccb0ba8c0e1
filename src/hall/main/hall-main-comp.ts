import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { FuiComp } from '../../framework/ui/fui-comp'
import type { CompLinks } from '../../framework/ui/fui-extension-manager'
import type { PackSpec } from '../../framework/ui/fui-package-manager'
import { packsOf } from '../../framework/ui/fui-package-manager'
import { mvc } from '../../net/core/mvc'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { preloadScreen, rehearseScreen } from '../../shell/common/screens'
import { ShareDataMgr } from '../../shell/common/share-data-mgr'
import { UIEvents } from '../../shell/common/ui-events'
import { TrumpetComp } from '../../shell/overlays/trumpet-comp'
import { EnterAction, EnterScene, makeEnterType, Trace } from '../../shell/report/trace'
import { RoleComp } from '../../shell/start/role-comp'
import { BOX_CONTINUE_SETTING_KEY } from '../box/continue-setting'
import { GameBoxEnterComp } from '../box/game-box-enter-comp'
import { HallCurrencyComp } from '../common/hall-currency-comp'
import { HallSoundMgr } from '../common/hall-sound-mgr'
import { GameTreeHelper } from '../rooms/game-tree-helper'
import { HallGameRoomComp } from '../rooms/hall-game-room-comp'
import type { RoomListRequest } from '../rooms/room-list'
import { fastStartLabel } from '../rooms/room-texts'
import { AristocratBtn } from '../services/vip/aristocrat-btn'
import { HallBottomComp } from './bars/hall-bottom-comp'
import { HallBottomEntryComp } from './bars/hall-bottom-entry-comp'
import { HallLeftComp } from './bars/hall-left-comp'
import { HallLeftEntryComp } from './bars/hall-left-entry-comp'
import { HallTopComp } from './bars/hall-top-comp'
import { GameEntryCompBase } from './entries/game-entry-comp-base'
import { HallGameEntryComp } from './entries/hall-game-entry-comp'
import { HallMoreGameComp } from './entries/hall-more-game-comp'
import { fastStartFromHall, fastStartFromRooms, suggestedRoom } from './fast-start'
import { HallRoomReturnBtnComp } from './hall-room-return-btn-comp'

/** The pages of the hall. The numbers are the states of the hall's controller "state". */
export enum HallPage {
  Hall = 0,
  Room = 1,
  MoreGame = 2,
  /** Only the mini-game build of this app has this page. */
  Team = 3,
  GameBox = 4,
}

/**
 * Milliseconds after which an empty room list is filled again. The list is empty if the lobby hasn't sent the game tree
 * (its games and rooms) yet.
 */
const ROOM_LIST_RETRY_DELAYS = [300, 1000, 3000]

/**
 * The room list that the player opened last. After a game the hall opens this list again. Null if he has left the list.
 */
function lastRoomList(): RoomListRequest | null {
  const last = ShareDataMgr.instance.lastRoomData
  if (!last) return null
  const { gameId, playMethod, playMethods } = last
  return { gameId, playMethod, playMethods, roomNode: GameTreeHelper.getGameTreeNode(gameId) }
}

/** The hall: its pages, the bars around them and the fast start. */
export class HallMainComp extends FuiComp {
  static readonly PACKS: readonly PackSpec[] = [
    ...packsOf('hall', 'rewards', 'common', 'activities', 'banner', 'aristocrat'),
    { bundle: 'hallApp', path: 'fui/hallApp' },
    { bundle: 'hallBase', path: 'fui/hallBase' },
    'fui/base',
  ]
  static readonly MAIN_PACK: string = 'hallApp'
  static readonly MAIN_NAME = 'Main'
  static get COMP_LINKS(): CompLinks {
    return {
      'ui://hallApp/HallTopComp': HallTopComp,
      'ui://hallApp/HallLeftComp': HallLeftComp,
      'ui://hallApp/HallBottomComp': HallBottomComp,
      'ui://hallApp/HallGameEntryComp': HallGameEntryComp,
      'ui://hallApp/HallMoreGameComp': HallMoreGameComp,
      'ui://hallApp/HallGameRoomComp': HallGameRoomComp,
      'ui://hallApp/GameBoxEnterComp': GameBoxEnterComp,
      'ui://hallBase/btn_return': HallRoomReturnBtnComp,
      'ui://activities/HallLeftEntryComp': HallLeftEntryComp,
      'ui://activities/HallBottomEntryComp': HallBottomEntryComp,
      'ui://aristocrat/AristocratBtn': AristocratBtn,
      'ui://common/HallCurrencyComp': HallCurrencyComp,
      'ui://common/TrumpetComp': TrumpetComp,
      ...TrumpetComp.COMP_LINKS,
    }
  }

  protected readonly ui = this.parts({
    btn_fast_start: UiButton,
    comp_top_info: HallTopComp,
    comp_game_entry: GameEntryCompBase,
    comp_game_room: HallGameRoomComp,
    comp_more_game: HallMoreGameComp,
    comp_gamebox: GameBoxEnterComp,
    comp_role_placeholder: UiComponent,
  })

  protected page = HallPage.Hall
  private pageBeforeRooms = HallPage.Hall
  /**
   * The node that the room list has last reported by `SWITCH_ROOM_LIST`: a room or a tab. While the room list is open,
   * the fast-start button takes the player into a room of this node.
   */
  private currentRoomNode: GameTreeNode | null = null
  private retries: string[] = []

  protected override bindUi(): void {
    this.ui.comp_role_placeholder.addChild(RoleComp.create())
    this.ui.btn_fast_start.onClick(() =>
      this.page === HallPage.Hall ? fastStartFromHall() : fastStartFromRooms(this.currentRoomNode),
    )
  }

  protected override registEvents(): void {
    this.listen(UIEvents.SHOW_HALL_MAIN, this.showHall)
    this.listen(UIEvents.SHOW_MORE_GAME, this.showMoreGames)
    this.listen(UIEvents.SHOW_GAME_BOX, this.showGameBox)
    this.listen(UIEvents.SHOW_ROOM_MAIN, (request) => {
      const { fromScene = EnterScene.Hall, gameId, roomNode } = request
      this.showRooms(request)
      Trace.logEnterGame(makeEnterType(fromScene, EnterAction.EnterRoomList), gameId, roomNode?.getName() ?? '')
    })
    this.listen(UIEvents.SWITCH_ROOM_LIST, (node) => {
      this.currentRoomNode = node ?? null
      if (this.page === HallPage.Room) this.nameFastStartRoom(this.currentRoomNode)
    })
    this.listen(UIEvents.RETURN_FROM_ROOM_LIST, () =>
      this.pageBeforeRooms === HallPage.MoreGame ? this.showMoreGames() : this.showHall(),
    )
    this.listen(UIEvents.RETURN_FROM_GAME_BOX, this.showHall)
    this.listen(EVT.GetGameTree, this.onGetGameTree)
    this.listen(EVT.UpdatePlazaUser, this.suggestRoom)
  }

  protected override onUiLoad(): void {
    HallSoundMgr.instance.init()
    HallSoundMgr.instance.playBgMusic()
    const rooms = lastRoomList()
    if (rooms) this.showRooms(rooms)
    else this.showHall()
  }

  protected override onUiAttached(): void {
    this.ui.comp_top_info.refreshCurrency()
    const box = getService('SessionStateService')?.consumePending<{ continue: boolean; gameId: number }>(
      BOX_CONTINUE_SETTING_KEY,
    )
    if (box?.continue) this.showGameBox({ gameId: box.gameId, fromScene: '包厢解散后继续游戏' })
    mvc.send(UIEvents.HALL_MAIN_ATTACHED)
    // Loading ahead would disturb the hall's first animations, so it begins a second later.
    this.scheduleOnce(1000, this.loadAhead)
  }

  /** Loads the screens that the player is likely to open next. */
  private async loadAhead(): Promise<void> {
    await rehearseScreen('ShopMainComp')
    await preloadScreen('ReceiveRewardsComp')
    await this.preloadGame('[HallMainComp]')
  }

  protected async preloadGame(owner: string): Promise<void> {
    await getService('ResService')
      ?.preloadRes('game218', { critical: false })
      .catch((error) => logger.warn(`${owner} 预加载主游戏失败`, error))
  }

  protected turnTo(page: HallPage, gameId?: number): void {
    this.page = page
    this.setPage('state', page)
    this.ui.comp_top_info.showPlayer(page === HallPage.Hall)
    this.ui.comp_top_info.setInRoomState(page === HallPage.Room, gameId)
    this.stopRetries()
  }

  protected showHall(): void {
    // The player has left the room list, so the hall must not open it again after his next game.
    ShareDataMgr.instance.lastRoomData = null
    this.currentRoomNode = null
    this.turnTo(HallPage.Hall)
    this.ui.comp_game_entry.initEntries()
    this.suggestRoom()
  }

  protected showRooms(request: RoomListRequest): void {
    if (this.page !== HallPage.Room) this.pageBeforeRooms = this.page
    this.currentRoomNode = request.roomNode ?? null
    this.turnTo(HallPage.Room, request.gameId)
    this.nameFastStartRoom(null)
    this.ui.comp_game_room.setRoomNodeInfo(request)
    this.retries = ROOM_LIST_RETRY_DELAYS.map((delay) => this.scheduleOnce(delay, this.retryRooms))
  }

  protected showMoreGames(): void {
    this.turnTo(HallPage.MoreGame)
    this.ui.comp_more_game.showGames()
  }

  protected showGameBox(request: { gameId: number; fromScene?: string }): void {
    logger.info('[HallMainComp] 显示包厢入口:', request)
    this.turnTo(HallPage.GameBox)
    this.ui.comp_gamebox.notifyShown(request.fromScene)
  }

  /** Shows on the fast-start button to which room the button leads. */
  private async suggestRoom(): Promise<void> {
    const room = this.page === HallPage.Hall ? await suggestedRoom() : null
    if (this.isAlive && this.page === HallPage.Hall) this.nameFastStartRoom(room)
  }

  private nameFastStartRoom(node: GameTreeNode | null): void {
    this.ui.btn_fast_start.setText('note', fastStartLabel(node))
  }

  /** Called when the game tree has arrived. A room list that was opened before is still empty, and is filled here. */
  private onGetGameTree(): void {
    this.suggestRoom()
    const rooms = lastRoomList()
    if (this.page !== HallPage.Room || !rooms || this.ui.comp_game_room.isRoomListReady()) return
    logger.info('[HallMainComp] GetGameTree 补偿刷新二级大厅, gameId=', rooms.gameId)
    this.showRooms(rooms)
  }

  private retryRooms(): void {
    const list = this.ui.comp_game_room
    const rooms = lastRoomList()
    if (list.isRoomListShown()) this.stopRetries()
    else if (rooms) {
      logger.info('[HallMainComp] 恢复重试刷新二级大厅, gameId=', rooms.gameId, list.isRoomListReady())
      list.setRoomNodeInfo(rooms)
    }
  }

  private stopRetries(): void {
    for (const retry of this.retries.splice(0)) this.cancelSchedule(retry)
  }
}
