import { EVT } from '../../framework/core/evt'
import { poll } from '../../framework/core/in-time'
import { getService } from '../../framework/core/service-center'
import { SingletonManager } from '../../framework/core/singleton'
import { audio } from '../../framework/managers/audio'
import { mySelf } from '../../framework/managers/my-self'
import { reconnectWaiting } from '../../framework/session/reconnect-waiting'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { logic } from '../../framework/states/logic'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiExtensionManager } from '../../framework/ui/fui-extension-manager'
import { askThen, toast, withWaiting } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { gameHelperInit } from '../rules/card-rules'
import { BoxVote } from './box-vote'
import { CardViewManager } from './card-view-manager'
import { currentClient } from './current-client'
import type { GameClient } from './game-client'
import { GameEvents } from './game-events'
import { GameShare, WhereToPlaza } from './global-def'
import { gameScreens } from './screens'
import type { HandEnd } from './settlement'

/** Whether the result of the last hand is still open. */
export enum GameEndState {
  /** The result is open or about to open. */
  Ending = 'ending',
  /** The player has closed the result. */
  Ended = 'ended',
  None = 'none',
}

const BUNDLE = 'game218'

/**
 * Handles how the player leaves the room, and keeps data that is needed for longer than one hand. The object exists
 * from the opening of a table or a recording until `clear`.
 */
export class GameInstance {
  private static _instance: GameInstance | undefined
  static get instance(): GameInstance {
    GameInstance._instance ??= new GameInstance()
    return GameInstance._instance
  }

  gameEndState = GameEndState.None
  /** The result of the last hand in a private room that is being dissolved. It is shown when the room closes. */
  boxDismissEndData: HandEnd | null = null
  boxDismissed = false
  /** True while the room is being opened again, after the player was put out of it. */
  private isRestarting = false
  private question = ''
  private readonly vote = new BoxVote()

  constructor() {
    mvc.on(EVT.BeKickedoutOfRoom, this.onKicked, this)
    mvc.on(EVT.RoomInited, this.onRoomInited, this)
  }

  /** Called when the table or a recording opens. */
  init(): void {
    gameScreens.GameSoundManager?.instance.init()
    gameHelperInit()
  }

  /**
   * Releases everything that the game or the recording has used. The next game or recording gets a new `GameInstance`.
   */
  clear(): void {
    mvc.offAll(this)
    this.vote.dispose()
    if (this.question) AppEmbedModule.instance.hideAlertByTxt(this.question)
    GameInstance._instance = undefined
    SingletonManager.instance.releaseAll()
    audio.clearAudioPackages('gSound', { bundle: BUNDLE, path: 'fui/gSound' })
    FuiExtensionManager.clear(BUNDLE)
    getService('ResService')?.clearRes(BUNDLE)
  }

  /**
   * Clears the table after a hand. Does nothing while the result is open or about to open, because the player can still
   * look at the table. The table is cleared when he closes the result.
   */
  clearTable(): void {
    if (this.gameEndState === GameEndState.Ending) return
    this.client?.returnToChairs()
    CardViewManager.inst.reset()
    mvc.send(GameEvents.TableCleared)
  }

  /**
   * Clears the table without showing a result, for example because the hand was broken off. The player stays at the
   * table and can ask for his next hand.
   */
  abandonHand(client: GameClient | null): void {
    client?.setGameScene(GameShare.GAME_SCENE_FREE)
    this.clearTable()
    mvc.send(GameEvents.RoomGoneStayStart)
  }

  ready(): void {
    roomCtrl.ready()
  }

  cancelMatch(): void {
    roomCtrl.cancelMatch()
  }

  /** Lets the player take part in the next hand. If he was put out of the room, the room is opened again first. */
  start(): void {
    if (roomCtrl.client || roomCtrl.connect) {
      roomCtrl.autoStart()
      return
    }
    if (this.isRestarting) return
    this.isRestarting = true
    roomCtrl.clearReconnectEntry()
    roomCtrl.retryReconnect()
    reconnectWaiting.forceHide()
    roomCtrl.init()
  }

  exit(): void {
    if (this.isPlaying) this.refuse()
    else if (roomCtrl.box && !mySelf.inTeam) this.exitBox()
    else {
      if (mySelf.inTeam || roomCtrl.autoMatch) roomCtrl.cancelMatch()
      this.standUpAndLeave()
    }
  }

  exitTeam(): void {
    if (this.isPlaying) this.refuse()
    else {
      roomCtrl.exit()
      mvc.send(GameEvents.ExitGameRoom)
    }
  }

  private get client(): GameClient | null {
    return currentClient()
  }

  /**
   * Whether the player can't leave because a hand is running. Always false in a private room, where the player can ask
   * the others for a vote on closing the room.
   */
  private get isPlaying(): boolean {
    return !roomCtrl.box && (this.client?.inPlay() ?? false)
  }

  private onRoomInited(): void {
    this.isRestarting = false
    this.clearTable()
  }

  private refuse(): void {
    toast('您正在游戏中')
  }

  /**
   * Asks the player whether he wants to leave a private room. Once the first hand has begun, asks him instead whether
   * he wants a vote on closing the room. `agreedTo` is the question that the player has just confirmed. If the first
   * hand has begun since then, the player is asked the new question, too.
   */
  private exitBox(agreedTo = ''): void {
    const { client } = this
    const offer = (question: string, act: () => void) =>
      question === agreedTo ? act() : this.ask(question, () => this.exitBox(question))
    if (!client) this.leave()
    else if (client.getCurrentRound() > 0) offer('是否需要申请解散？', () => this.vote.ask())
    else if (client.getTable()?.getOwnerChairId() === client.myChairId)
      offer('确定解散牌桌吗？', () => this.vote.closeRoom())
    else offer('游戏未开始，\n离开当前房间将解散', () => this.standUpAndLeave())
  }

  /**
   * Asks the player a question in an alert. Also stores the text of the question. If the game closes while the alert is
   * open, `clear` finds the alert by this text and removes it.
   */
  private ask(question: string, onAgreed: () => void): void {
    this.question = question
    askThen(question, onAgreed)
  }

  /**
   * Asks the room to free the player's chair, and leaves the room when it has done so, or after three seconds without an
   * answer. If the room has dealt him a hand instead, he stays and plays it.
   */
  private async standUpAndLeave(): Promise<void> {
    const { client } = this
    const isSeated = client !== null && (client.inSit() || client.inReady())
    if (isSeated) client.sendSafeStandUp()
    const isAnswered = () => {
      const { self, isBetweenHands } = roomCtrl
      return !isSeated || !logic.gameRunning || !!self?.inPlay() || (isBetweenHands && !!self?.inFree())
    }
    await withWaiting(poll(isAnswered, 30, 100))
    if (!logic.gameRunning) return
    if (roomCtrl.self?.inPlay()) this.refuse()
    else this.leave()
  }

  private leave(): void {
    roomCtrl.exitWith({ from: WhereToPlaza.Game })
    mvc.send(GameEvents.ExitGameRoom)
  }

  /**
   * Called when the room has put the player out. A player in a team or a private room goes back to the hall, and so
   * does a player who has reconnected after his hand had ended. All others stay at the table and can start again.
   */
  private onKicked(): void {
    if (mySelf.inTeam || roomCtrl.box) {
      this.leave()
      return
    }
    const cameBackTooLate = roomCtrl.reconnectEntry && this.gameEndState === GameEndState.None
    roomCtrl.retryReconnect()
    reconnectWaiting.forceHide()
    if (!cameBackTooLate) {
      this.abandonHand(null)
      return
    }
    reconnectWaiting.reclaimAlert()
    const options = { buttonMod: 1, showCloseBtn: false, autoClose: true } as const
    AppEmbedModule.instance.showAlert('游戏已结束，即将返回大厅', options, () => this.leave())
  }
}
