import { EVT } from '../../../framework/core/evt'
import { logger } from '../../../framework/core/logger'
import { methodOfMode } from '../../../framework/core/room-mode'
import { mySelf } from '../../../framework/managers/my-self'
import { gameTreeManager } from '../../../framework/session/game-tree-manager'
import { plazaCtrl } from '../../../framework/session/plaza-ctrl'
import { OUT_OF_TEAM } from '../../../framework/session/plaza-signals'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { countSeconds } from '../../../framework/ui/count-seconds'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { toast } from '../../../framework/ui/tell'
import { canAfford, chooseByPopulation, openRoomsOf, rankRooms } from '../../../hall/rooms/room-choice'
import { passesWildCardGate } from '../../../hall/rooms/wild-card-gate'
import { mvc } from '../../../net/core/mvc'
import { theMyself } from '../../../net/lobby/model/plaza-user'
import { UiButton } from '../../../platform/ui/button'
import { UiObject } from '../../../platform/ui/object'
import { killTweens, tween } from '../../../platform/ui/tween'
import { TOVI } from '../../../sdk/core/service'
import { currentClient } from '../../client/current-client'
import { GameEvents } from '../../client/game-events'
import { GameEndState, GameInstance } from '../../client/game-instance'
import { ETeamStatus, GameShare } from '../../client/global-def'
import type { HandEnd } from '../../client/settlement'
import { TraceGame } from '../../client/trace-game'
import { showActivityStrip } from '../../table/activity-strip'
import { END_PACKS } from '../../table/packs'
import { TipRateComp } from '../../table/panels/tip-rate-comp'
import { GameSoundManager } from '../../table/sound/game-sound-manager'
import { closeResult, isInRoom, offerCoinsHere } from '../../table/start/starting'
import { mates } from '../../table/start/team-wait'
import { BgComp } from './bg-comp'
import { ContentComp } from './content-comp'
import { countGuide, guidesToday } from './guide-record'
import { invitation, nextStep } from './next-step'
import { PlayerInfoItemComp } from './player-info-item-comp'

const { GAME_ID } = GameShare

/** Seconds for which the result of a private room's last hand is open. Then the final standings replace the result. */
const LAST_ROUND_COUNTDOWN = 25

/** Milliseconds after which a player who wants to play on in his team can ask his mate again. */
const ASK_AGAIN_AFTER = 5000

const SCENE = '结算页面'
const TOO_RICH = '您的财富超出房间上限\n已为您匹配合适的房间'

const tracePress = (button: string) => TraceGame.logClickEndGameButton(roomCtrl.roomId, roomCtrl.name, SCENE, button)

/**
 * The player's coins. While the player sits at a table, the balance comes from the room, because the lobby's balance is
 * outdated then.
 */
function ownCoins(): number {
  const me = currentClient()?.getMyself()
  return me && !me.inFree() ? me.getHpBean() : theMyself.getHpBean()
}

/**
 * The window with the result of a hand. From here the player goes on at this table, at another one, or in a room that
 * suits his coins.
 */
export class GameEndResultComp extends FuiWinComp<{ gameEndData: HandEnd }> {
  static PACKS = END_PACKS
  static MAIN_PACK = 'gEnd'
  static MAIN_NAME = 'GameEndResultComp'
  static get COMP_LINKS() {
    return {
      'ui://gEnd/ContentComp': ContentComp,
      'ui://gEnd/BgComp': BgComp,
      'ui://gEnd/PlayerInfoItemComp': PlayerInfoItemComp,
      'ui://gEnd/TipRateComp': TipRateComp,
    }
  }

  private readonly ui = this.parts({
    graph_Di: UiObject,
    comp_Content: ContentComp,
    activity_list: UiObject,
    btn_Exit: UiButton,
    btn_Change: UiButton,
    btn_Again: UiButton,
  })
  // The room mode is read when the window opens. Later there may be no client to read it from, because the room can put
  // the player out while he looks at the result.
  private readonly roomMode = currentClient()?.roomMode ?? 0
  private isLastHand = false
  private isMoving = false
  private readonly fade = {}

  protected override registEvents(): void {
    const { graph_Di, btn_Exit, btn_Change, btn_Again } = this.ui
    graph_Di.on('touchBegin', () => this.peek(true))
    graph_Di.on('touchEnd', () => this.peek(false))
    btn_Exit.onClick(this.onClickExit, this)
    btn_Change.onClick(this.changeTable, this)
    btn_Again.onClick(this.onContinue, this)
    // When a lost connection is back, the result stays open. But the buttons of this window can't start a team's next
    // hand then, so a player in a team leaves the room.
    this.listen(EVT.RoomInited, () => mySelf.inTeam && this.leaveRoom())
    this.listen(EVT.BoxRoomDismissed, this.showStandings)
    this.listen(EVT.TeamCheckOver, this.onTeamCheckOver)
    this.listen(EVT.TeamStateChange, this.onTeamStateChange)
    this.listen(EVT.TeamDismiss, this.leaveRoom)
    this.listen(GameEvents.TeamInviteAgreed, this.awaitMate)
  }

  protected override onUiAttached(): void {
    const { gameEndData } = this.createData
    GameInstance.instance.gameEndState = GameEndState.Ending
    this.setPage('type', roomCtrl.isTeamRoom ? 'team' : roomCtrl.box ? 'box' : 'normal')
    this.play('show')
    this.ui.comp_Content.gameEndData = gameEndData
    if (gameEndData.isWin) GameSoundManager.instance.playWin()
    else GameSoundManager.instance.playLost()
    this.isLastHand = roomCtrl.box && !!gameEndData.boxEnd
    if (this.isLastHand) this.countDown()
    showActivityStrip(this.ui.activity_list, 'result')
    // If the room was dissolved while this window loaded, the final standings replace this window.
    if (GameInstance.instance.boxDismissed) this.scheduleOnce(0, () => this.showStandings())
  }

  protected override onMaskClick(): void {}

  onClickExit(): void {
    tracePress(roomCtrl.isTeamRoom ? '组队返回' : '返回')
    if (mySelf.inTeam) plazaCtrl.quitTeam()
    if (roomCtrl.isTeamRoom) this.leaveRoom()
    else if (this.isLastHand) this.showStandings()
    else this.exit()
  }

  onContinue(): void {
    if (this.isLastHand) this.showStandings()
    else if (mySelf.inTeam) this.continueInTeam()
    else if (roomCtrl.isTeamRoom) {
      toast(OUT_OF_TEAM)
      this.leaveRoom()
    } else if (roomCtrl.box) {
      tracePress('继续')
      this.continueHere()
    } else this.changeTable()
  }

  changeTable(): void {
    if (this.isMoving) return
    tracePress('换桌')
    if (!this.passesGate('结算界面换桌') || !this.checkWealth()) return
    if (roomCtrl.autoMatch) currentClient()?.sendSafeStandUp()
    roomCtrl.changeTable()
    this.goOn()
  }

  exit(): void {
    if (!this.isAlive) return
    this.dispose()
    closeResult()
  }

  private continueHere(): void {
    tracePress('准备')
    if (currentClient()?.inSit()) GameInstance.instance.ready()
    else GameInstance.instance.start()
    this.goOn()
  }

  /** Closes the result after the player has asked for his next hand. */
  private goOn(): void {
    if (isInRoom()) mvc.send(GameEvents.NextHandAsked)
    this.exit()
  }

  /** Makes the window transparent while the player holds its background, so that he can look at the table. */
  private peek(isHeld: boolean): void {
    this.ui.comp_Content.rateTipHide()
    killTweens(this.fade)
    if (isHeld) tween<UiObject>(this, 0.35, { alpha: 0 }, { owner: this.fade })
    else tween<UiObject>(this, 0.2, { alpha: 1 }, { owner: this.fade, ease: 'quartOut' })
  }

  private countDown(): void {
    const show = (left: number) => {
      this.ui.btn_Again.title = `战绩(${left})`
    }
    countSeconds(this, LAST_ROUND_COUNTDOWN, show, () => this.showStandings())
  }

  private showStandings(): void {
    this.exit()
    mvc.send(GameEvents.LastRoundGameEndToBoxEnd, this.createData.gameEndData)
  }

  // In a team, the window stays open until the mate (the team's other player) has answered.

  private continueInTeam(): void {
    const { btn_Again } = this.ui
    if (!btn_Again.enabled) return
    const poor = mates().find((mate) => mate.getHappBean() < roomCtrl.scoreMin)
    if (!currentClient()?.isBoxMode && ownCoins() < roomCtrl.scoreMin) this.offerTopUp()
    else if (poor) toast(`队友${poor.getNickName()}财富不足，无法继续`)
    else {
      this.awaitMate()
      tracePress('组队继续')
      mvc.send(GameEvents.TeamContinueStart)
      roomCtrl.continue()
    }
  }

  /**
   * Disables the button to play on while the player waits for his mate's answer. If the mate agrees, the window closes
   * by itself.
   */
  private awaitMate(): void {
    const { btn_Again } = this.ui
    btn_Again.enabled = false
    this.scheduleOnce(ASK_AGAIN_AFTER, () => {
      btn_Again.enabled = true
    })
  }

  /**
   * Leaves the room and returns to the team's page in the hall, where the player can meet his mate again or invite
   * another one. Despite its name, `exitTeam` doesn't take the player out of his team.
   */
  private leaveRoom(): void {
    GameInstance.instance.exitTeam()
    this.exit()
  }

  private onTeamCheckOver(): void {
    if (!mySelf.inTeam) return
    logger.info('[GameEndResultComp] 组队继续确认，自动关闭结算界面')
    this.exit()
  }

  private onTeamStateChange(): void {
    const status = mySelf.team?.getTeamStatus()
    if (status === ETeamStatus.PLAZA_TEAM_MATCH_TABLE || status === ETeamStatus.PLAZA_TEAM_IN_SIT) this.exit()
  }

  /** Whether the player's coins let him play on in this room. If not, this offers him more coins or another room. */
  checkWealth(): boolean {
    const { promoteScore, promoteMode } = this.createData.gameEndData
    const { scoreMin, scoreMax } = roomCtrl
    const step = nextStep({
      coins: ownCoins(),
      roomCoins: mySelf.happybean,
      scoreMin,
      scoreMax,
      promoteScore,
      promoteMode,
      guidesToday: guidesToday(this.roomMode),
    })
    if (step === 'topUp') this.offerTopUp()
    else if (step === 'moveUp') this.moveUp(promoteMode || this.roomMode, TOO_RICH)
    else if (step === 'invite') this.invite(promoteMode)
    else if (step === 'recommend') this.moveToRecommended()
    return step === 'stay'
  }

  private offerTopUp(): void {
    offerCoinsHere(this.roomMode, roomCtrl.scoreMin, '游戏内开始按钮')
  }

  private invite(targetMode: number): void {
    countGuide(this.roomMode)
    TraceGame.logPopupUpgradeTipDialog(roomCtrl.roomId, roomCtrl.name, SCENE)
    AppEmbedModule.instance.showAlert(invitation(this.roomMode, targetMode), { buttonMod: 2 }, (_alert, agreed) => {
      TraceGame.logClickUpgradeTipButton(roomCtrl.roomId, roomCtrl.name, SCENE, agreed ? '确定' : '取消')
      if (!this.isAlive) return
      if (agreed) this.moveUp(targetMode)
      else this.continueHere()
    })
  }

  private async moveUp(targetMode: number, reason = ''): Promise<void> {
    this.isMoving = true
    const roomId = await AppEmbedModule.instance.exchangeGameRoom(targetMode, GAME_ID, roomCtrl.roomId)
    if (!this.isAlive) return
    if (roomId) this.moveTo(roomId, '结算界面点下一局', reason)
    else {
      toast('没有找到合适的房间，请稍后再试！')
      GameInstance.instance.exit()
      this.exit()
    }
  }

  /** Moves the player to the best room for his coins in which the same variant of the game is played. */
  private moveToRecommended(): void {
    const { root } = gameTreeManager
    const player = { happybean: ownCoins(), wealth: 0, channel: TOVI.Service.instance().channel(), isNovice: false }
    const options = { gameId: GAME_ID, lastPlayMethod: methodOfMode(this.roomMode), limitPlayMethod: true }
    const [best] = root ? rankRooms(root, player, options) : []
    const room = best && chooseByPopulation(openRoomsOf(best).filter((each) => canAfford(player, each)))
    if (room) this.moveTo(room.getId(), '结算界面', TOO_RICH)
    else toast('找不到合适的房间')
  }

  private moveTo(roomId: number, gateScene: string, reason: string): void {
    if (!this.passesGate(gateScene, roomId)) return
    roomCtrl.changeRoom(roomId)
    if (reason) toast(reason)
    this.exit()
  }

  /**
   * Whether the player can enter the room at once. For a room with eight wild cards, he may first be offered the item
   * that gives him an extra wild card. Then this window closes for the offer, and the result is false.
   */
  private passesGate(scene: string, roomId = roomCtrl.roomId): boolean {
    const passes = passesWildCardGate(scene, gameTreeManager.findRoomNode(gameTreeManager.root, roomId))
    if (!passes) this.exit()
    return passes
  }
}
