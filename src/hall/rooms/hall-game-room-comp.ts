/*
 * Turns a game's node into tabs and room cards, and takes a tap on a card on to entering the room.
 * `setRoomNodeInfo` comes first: it stores the request and opens a tab through `showTab`, which
 * fills the cards and slides them in. The tab index, the cards and the best card are shared state
 * that the list renderers read, so they are set before the lists are filled. A change of the
 * player's coins fills the cards again. A tap runs through `choose` and `enter` to `enterByCard`,
 * which checks the balance.
 */
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiComp } from '../../framework/ui/fui-comp'
import { mvc } from '../../net/core/mvc'
import { UpdateDefine } from '../../net/defs/update-define'
import type { GameTreeNode } from '../../net/lobby/model/game-tree'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { clock } from '../../platform/base/clock'
import { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import { urlExists } from '../../platform/ui/factory'
import { UiList } from '../../platform/ui/list'
import { killTweens, tween } from '../../platform/ui/tween'
import { TOVI } from '../../sdk/core/service'
import { ShareDataMgr } from '../../shell/common/share-data-mgr'
import { UIEvents } from '../../shell/common/ui-events'
import { PictureComp } from '../../shell/overlays/picture-comp'
import { CrashDef, CrashErrorCode } from '../../shell/report/crash-def'
import { reportFault } from '../../shell/report/report-fault'
import { Trace } from '../../shell/report/trace'
import { enterByCard } from './enter-by-card'
import { GameTreeHelper } from './game-tree-helper'
import { childrenOf, getRawRoomInfo, hasPlayMethod, opensBoxes, PlayMethod, playMethodOf } from './node-props'
import { bestCard, cardsOf, type RoomCard, type RoomListRequest, tabsOf } from './room-list'
import { roomMgr } from './room-mgr'
import { baseScoreText, conditionText } from './room-texts'
import { realPopulation, ShownPopulation } from './shown-population'

const EIGHT_WILDS_RULE_KEY = 'GameRule.EightWildsShown'
const SCENE = '房间列表'
/**
 * `way` is the distance that the list travels from the right, in the units of `x`.
 */
const SLIDE = { way: 500, seconds: 0.33 }

/**
 * The hall's room list. It has a tab for each variant of a game (play method), and a card for each room of the open
 * tab.
 */
export class HallGameRoomComp extends FuiComp {
  /** The prefix of this component's log messages. */
  protected readonly tag: string = '[HallGameRoomComp]'

  private readonly ui = this.parts({
    btn_return: UiButton,
    btn_rule: UiButton,
    list_switcher: UiList,
    list_room_type: UiList,
  })
  private readonly population = new ShownPopulation()
  private request: RoomListRequest = { gameId: 0 }
  private tabs: GameTreeNode[] = []
  private tabIndex = 0
  private cards: RoomCard[] = []
  /**
   * The card that `bestCard` picks for the player's coins. It must be one of the objects in
   * `cards`, because `fillCard` and `slideIn` look for it by identity.
   */
  private best: RoomCard | undefined

  setRoomNodeInfo(request: RoomListRequest): void {
    const { roomNode, gameId, playMethod, playMethods } = request
    if (!roomNode) {
      logger.warn(`${this.tag} 守卫1命中: roomNode 为空, gameId=${gameId}`)
      return
    }
    this.request = request
    this.ui.btn_return.title = String(gameId)
    this.tabs = tabsOf(roomNode, TOVI.Service.instance().channel(), playMethods)
    if (this.tabs.length === 0) logger.warn(`${this.tag} 守卫3命中: classifyTreeNode 完成, stationCount=0`)

    const list = this.ui.list_switcher
    list.numItems = this.tabs.length
    list.resizeToFit()
    // A stored tab wins over the requested play method. `stationId` is an index into `tabs`, not
    // an id, and the list may be shorter now, so the next step limits it: 4 with three tabs gives
    // 2. No match (-1) gives 0, and so does an empty list.
    const wanted =
      ShareDataMgr.instance.lastRoomData?.stationId ?? this.tabs.findIndex((tab) => hasPlayMethod(tab, playMethod))
    this.showTab(Math.max(0, Math.min(wanted, this.tabs.length - 1)))
  }

  /**
   * Asks the game tree and not `cards`, so the answer can be true while no card is shown.
   */
  isRoomListReady(): boolean {
    return !!this.tab && childrenOf(this.tab).some((child) => getRawRoomInfo(child))
  }

  isRoomListShown(): boolean {
    return this.isRoomListReady() && this.ui.list_room_type.visible
  }

  protected override bindUi(): void {
    this.ui.list_switcher.itemRenderer = (index, item) => this.fillTab(item, index)
    // The index is valid because `fillCards` replaces `cards` just before it sets `numItems` to
    // their number.
    this.ui.list_room_type.itemRenderer = (index, item) => this.fillCard(item, this.cards[index]!)
  }

  protected override registEvents(): void {
    this.ui.btn_return.onClick(() => {
      // Without this, the next `setRoomNodeInfo` would open the stored tab instead of the one for
      // its play method.
      ShareDataMgr.instance.lastRoomData = null
      mvc.send(UIEvents.RETURN_FROM_ROOM_LIST)
    })
    this.ui.btn_rule.onClick(() => {
      if (this.tab) AppEmbedModule.instance.showRuleByMode(playMethodOf(this.tab), this.request.gameId)
    })
    this.listen(EVT.UpdatePlazaUser, (fields) => {
      // Fills the cards only while the room list is open. `fillCards` also changes the room of the fast-start button,
      // which would be wrong on the hall's other pages.
      if (this.visible && fields.includes(UpdateDefine.USER_FIELD_HAPPYBEAN)) this.fillCards()
    })
  }

  /**
   * Undefined when the game has no tabs, since `tabIndex` is 0 even then.
   */
  private get tab(): GameTreeNode | undefined {
    return this.tabs[this.tabIndex]
  }

  private fillTab(item: UiComponent, index: number): void {
    const tab = this.tabs[index]!
    const art = `ui://hallBase/${GameTreeHelper.getStationTabIconId(tab, this.request.gameId)}`
    // Only the selected picture is looked up, so the two pictures of a tab must be added together.
    // A tab without them shows its name instead.
    const hasArt = urlExists(`${art}_selected`)
    item.getChild('up')!.icon = hasArt ? `${art}_unselected` : ''
    item.getChild('down')!.icon = hasArt ? `${art}_selected` : ''
    item.title = tab.getName()
    item.getChild('title')!.visible = !hasArt
    // A tap on the open tab does nothing, so the cards don't slide in again.
    item.setClick(() => index !== this.tabIndex && this.showTab(index))
  }

  private showTab(index: number): void {
    // Must come first: `rememberPlace`, the `tab` getter and `fillCards` all depend on the new
    // index.
    this.tabIndex = index
    this.rememberPlace()
    for (const [each, item] of this.ui.list_switcher.items.entries())
      item.setPage('is_selected', each === index ? 'selected' : 'unselected')
    const { tab } = this
    // `fillCards` sends the same event again with the best room's node. The tab's own node is
    // therefore the last one sent only if there is no best card.
    if (tab) mvc.send(UIEvents.SWITCH_ROOM_LIST, tab)
    this.fillCards()
    this.slideIn()
    if (tab && hasPlayMethod(tab, PlayMethod.BHTTamblo))
      this.explainEightWilds().catch((error) => logger.error(`${this.tag} 打开图解规则失败`, error))
  }

  /** Stores which tab is open, because the hall shows it again after a game. */
  private rememberPlace(): void {
    const { gameId, playMethod = '', playMethods = [] } = this.request
    ShareDataMgr.instance.lastRoomData = { stationId: this.tabIndex, gameId, playMethod, playMethods }
  }

  /** Shows the illustrated rules of the game's variant "eight hearts", once on each device. */
  private async explainEightWilds(): Promise<void> {
    if (await TOVI.Service.instance().getLocalStorage(EIGHT_WILDS_RULE_KEY, false)) return
    // Stored before the pictures load, so that a return to this tab in the meantime doesn't open
    // them a second time.
    TOVI.Service.instance().setLocalStorage(EIGHT_WILDS_RULE_KEY, true)
    const pictures = await PictureComp.show(Number(PlayMethod.BHTTamblo), this.request.gameId)
    // The room list may have been disposed of while the pictures loaded. They would then stay open
    // over another page.
    if (!this.isAlive) pictures?.closeWin()
  }

  private fillCards(): void {
    const { tab } = this
    this.cards = tab ? cardsOf(tab, TOVI.Service.instance().channel()) : []
    // Must be known before `numItems` is set, because `fillCard` marks the best card.
    this.best = bestCard(this.cards, mySelf.happybean)
    this.ui.list_room_type.numItems = this.cards.length
    this.setPage('rooms', this.best ? 'some' : 'none')
    if (this.best) mvc.send(UIEvents.SWITCH_ROOM_LIST, this.best.node)
    else if (tab) {
      // The count tells in the log whether the children lack room data or have it but were left
      // out of the cards.
      const without = tab.filter((child) => !getRawRoomInfo(child)).length
      logger.warn(`${this.tag} 守卫4命中: 房间全隐藏, childCount=${tab.getChildCount()}, nullRoomInfo=${without}`)
    }
  }

  private slideIn(): void {
    const list = this.ui.list_room_type
    list.scrollToTop()
    // Aims one card past the best one, so that its neighbour comes into view too. With five cards,
    // best index 2 scrolls to 3, and best index 4 stays at 4.
    if (this.best) list.scrollToItem(Math.min(this.cards.indexOf(this.best) + 1, this.cards.length - 1))
    // A slide that is still running has to end before `x` is read. Otherwise `home` would be a
    // point on the way, and the list would come to rest too far to the right.
    killTweens(list, true)
    const home = list.x
    list.visible = true
    list.x = home + SLIDE.way
    tween(list, SLIDE.seconds, { x: home }, { ease: 'expoOut' })
  }

  private fillCard(item: UiComponent, card: RoomCard): void {
    const { node, room } = card
    const level = String(GameTreeHelper.parseRoomBehave(node.getUiBehaveId()).roomId)
    // A level for which the card has no page falls back to page 0.
    item.setPage('level', item.getController('level')?.hasPage(level) ? level : 0)
    item.setPage('best', card === this.best ? 1 : 0)
    item.title = node.getName() || room.getName()
    item.setText('txt_basescore', baseScoreText(node, room))
    item.setText('txt_condition', conditionText(room))
    item.setText('txt_number', this.population.of(room.getId(), realPopulation(node), Math.floor(clock.now() / 1000)))
    item.setClick(() => this.choose(node))
  }

  /**
   * The order matters: a node that opens boxes never leads to a room, and a player who is already
   * in a room goes back there, whichever card he tapped. Otherwise `roomMgr` may name another room
   * of the same play method, which replaces the tapped one.
   */
  private choose(chosen: GameTreeNode): void {
    const { gameId } = this.request
    if (opensBoxes(chosen)) mvc.send(UIEvents.SHOW_GAME_BOX, { gameId, fromScene: SCENE })
    else if (roomCtrl.roomId > 0) this.returnToRoom()
    else this.enter(roomMgr.getNewerRoomNode(gameId, playMethodOf(chosen)) ?? chosen)
  }

  private returnToRoom(): void {
    logger.warn(`${this.tag} 已在房间中，快速进入此房间`)
    const room = theObjectMgr.getRoom(roomCtrl.roomId)
    if (room) plazaCtrl.enterRoom(room.getId(), room.getGameId())
  }

  private enter(node: GameTreeNode): void {
    const room = getRawRoomInfo(node)
    if (!room) {
      const text = `${this.tag} Failed to get room info, roomNodeName=${node.getName()}, gameId=${this.request.gameId}`
      reportFault(CrashDef.xvEnterRoomFail, CrashErrorCode.RoomInfoGetFail, text)
      return
    }
    roomCtrl.roomNode = node
    this.rememberPlace()
    enterByCard({ node, room }, this.request)
    // Logs the tap even if `enterByCard` has offered coins, the bank or a higher room instead of
    // entering.
    if (node.getName()) Trace.logClickSecRoomButton(SCENE, node.getName())
  }
}
