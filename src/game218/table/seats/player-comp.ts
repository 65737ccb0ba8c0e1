/*
 * Draws one seat of the table from the client's current data. Most events lead to `updateView`,
 * which looks up the player anew and then either fills the seat or shows it without a player. The
 * events of a hand add their own steps, such as the warning light, the doubling mark and the rank
 * badge. `resetUserState` clears these marks, and the next update puts back those that still
 * apply. While `isHandEnding` is set, an update that finds no player leaves the seat as it is.
 * `bindUi` must run before the first update that shows a person, because it creates the picture
 * frame.
 */
import { EVT } from '../../../framework/core/evt'
import { mySelf } from '../../../framework/managers/my-self'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { headUrl } from '../../../hall/common/head-url'
import { UpdateDefine } from '../../../net/defs/update-define'
import { UiButton } from '../../../platform/ui/button'
import { UiLoader } from '../../../platform/ui/loader'
import { UiObject } from '../../../platform/ui/object'
import { killTweens, tweenValue } from '../../../platform/ui/tween'
import type { BasePlayer } from '../../client/base-player'
import { currentClient } from '../../client/current-client'
import type { GamePayloads } from '../../client/event-payloads'
import type { GameClient } from '../../client/game-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameDataManager } from '../../client/game-data-manager'
import { GameEvents } from '../../client/game-events'
import { GameShare, SlotsId, type View, ViewId } from '../../client/global-def'
import { Utils } from '../../client/utils'
import { InteractionInfoComp } from '../../extras/props/interaction-info-comp'
import { UserInfoComp } from '../../extras/user-info/user-info-comp'
import { VoiceComp } from '../../extras/voice/voice-comp'
import { CARD_TAG } from '../cards/card-tag'
import { OutCardNodeComp } from '../cards/out-card-node-comp'
import { logClick } from '../log-click'
import { GameSoundManager } from '../sound/game-sound-manager'
import { HeadFrame } from './head-frame'
import { type CountReport, isRunningLow, receivedCard, showsCount } from './seat-rules'

const { GAME_SCENE_FREE, GAME_SCENE_OUT_CARD, GAME_SCENE_DOUBLE_TIMES } = GameShare

/**
 * A seat has a light that warns of a player with few cards left. The light fades in and out once in this many seconds.
 */
const BREATH = 2.8

/**
 * Read afresh at each use. With a limit of 5 in a private room the number appears at 5 cards,
 * while null makes `showsCount` fall back to 9.
 */
const countReport = (client: GameClient): CountReport => (roomCtrl.box ? client.limitCardsTipCnt : null)

/** A seat at the table, with the player's picture, name and coins, and how many cards he has left. */
export class PlayerComp extends FuiComp {
  private readonly ui = this.parts({
    loader_head: UiLoader,
    head_frame: UiObject,
    txt_nickname: UiObject,
    txt_hb: UiObject,
    img_forbid: UiObject,
    img_offline: UiObject,
    img_delegate: UiObject,
    img_owner: UiObject,
    img_changeseat: UiButton,
    loader_rank: UiLoader,
    loader_double: UiLoader,
    group_cards_num: UiObject,
    txt_cards_num: UiObject,
    blink: UiObject,
    card_swap: OutCardNodeComp,
    voice_comp: VoiceComp,
  })

  /**
   * The seat's position as this app's player sees the table. The client's data is partly kept by
   * chair, so views and chairs must be converted before they are compared.
   */
  private view: View = ViewId.ME
  private frame!: HeadFrame
  /**
   * True from the end of a hand until its result is closed. Meanwhile the seat shows the player of that hand, even if
   * he has left.
   */
  private isHandEnding = false

  /**
   * The frame around the player's picture. Coins and thrown items that fly across the table start and end at this
   * frame.
   */
  get headFrame(): UiObject {
    return this.ui.head_frame
  }

  /**
   * Everything on the seat depends on the view, so the view is stored first and the whole seat is
   * then drawn again.
   */
  setViewId(view: View): void {
    this.view = view
    this.ui.voice_comp.setViewId(view)
    this.restore()
  }

  private get isMine(): boolean {
    return this.view === ViewId.ME
  }

  /**
   * Null if there is no table or nobody to show. Before a hand (`GAME_SCENE_FREE`), another
   * player's seat is looked up by chair, and a player without a name counts as nobody. The own
   * seat, and all seats in other scenes, take what the client has for the view, with or without a
   * name.
   */
  private get player(): BasePlayer | null {
    const client = currentClient()
    if (!client?.getTable()) return null
    if (this.isMine || client.getGameScene() !== GAME_SCENE_FREE) return client.getPlayerWithPos(this.view)
    const player = client.getSelfPlayer(client.getChairFromView(this.view))
    return player?.strName ? player : null
  }

  protected override bindUi(): void {
    // `HeadFrame` calls back with false as soon as the frame changes and with true once the new
    // one is in place, so the plain frame shows while a frame loads.
    this.frame = new HeadFrame(this.ui.head_frame, (isWorn) => this.setPage('frame', isWorn ? 'worn' : 'plain'))
    this.setPage('currency', roomCtrl.box ? 'score' : 'beans')
    this.ui.loader_head.onClick(this.showUserInfo, this)
    this.ui.loader_head.access = { role: 'button', name: '玩家信息' }
    this.ui.img_changeseat.onClick(() => currentClient()?.exchangeSeat(this.view))
    this.getChild('btn_addhb')?.onClick(() => {
      AppEmbedModule.instance.openShop('happybean')
      logClick('银蛋加号')
    })
  }

  protected override registEvents(): void {
    // Wraps a handler so that it runs only for events about this seat. The view is compared when
    // the event comes, so a later `setViewId` needs no new listeners. `call` is needed because the
    // methods are handed over unbound.
    const here = (act: () => void) => (view: View) => view === this.view && act.call(this)
    for (const event of [GameClientEvent.GameDisCard, GameClientEvent.GameXiPai, GameClientEvent.GameUserDataUpdate])
      this.listen(event, this.updateView)
    for (const event of [GameRoomEvent.GameUserUpdate, GameRoomEvent.ChangeSeat, GameEvents.SilencePlayer])
      this.listen(event, this.updateView)
    for (const event of [GameRoomEvent.GameUserLeft, GameRoomEvent.GameUserOffLine, GameClientEvent.GameTuoGuan])
      this.listen(event, here(this.updateView))
    this.listen(EVT.SetPlayerAvatar, this.updateView)
    this.listen(EVT.EquipSlotUpdate, this.updateView)
    this.listen(EVT.UpdatePlazaUser, this.onOwnUpdate)
    this.listen(GameRoomEvent.GameUserChat, this.onChat)
    this.listen(GameRoomEvent.GameUserCome, this.onCome)
    this.listen(GameRoomEvent.GameUserReady, here(this.updateView))

    this.listen(GameRoomEvent.GameInitFrameComplete, this.restore)
    this.listen(EVT.MatchTableStart, this.onMatching)
    this.listen(GameClientEvent.GameStart, this.startOver)
    this.listen(GameClientEvent.GameDoubleResult, this.stampDoubling)
    // A swap concerns two seats and its event names both views, so `here` doesn't fit.
    this.listen(GameEvents.JHGongPlaySwapAnimationEnd, ({ viewId1, viewId2 }) => {
      if (viewId1 === this.view || viewId2 === this.view) this.showReceivedCard()
    })
    this.listen(GameClientEvent.GameOutCard, this.onPlay)
    this.listen(GameClientEvent.GameUserRankUpdate, this.showRank)
    // The flag must be set before `updateView`. If the player has already left, the update would
    // otherwise clear his seat while the result is open.
    this.listen(GameClientEvent.GameEnd, () => {
      this.isHandEnding = true
      this.stopWarning()
      // Shows the new scores. If the player has reconnected while the result is open, no later event updates the
      // scores.
      this.updateView()
    })
    this.listen(GameEvents.TableCleared, this.startOver)
  }

  updateView(): void {
    const client = currentClient()
    const { player } = this
    if (client && player) this.showPlayer(client, player)
    else if (!this.isHandEnding) this.showNobody(client)
  }

  private showPlayer(client: GameClient, player: BasePlayer): void {
    const { ui } = this
    const { chairData } = player
    const scene = client.getGameScene()
    this.visible = true
    this.setPage('seat', 'taken')
    // An entry with tool 0 means that nothing is worn in the slot. `worn` is then undefined, and
    // `showPerson` falls back to frame 0, the plain one.
    const worn = chairData.toolInfo.find(({ slotId, toolId }) => slotId === SlotsId.HEAD_SLOT && toolId !== 0)
    const purse = roomCtrl.box ? String(chairData.totalScore) : player.strShowHb
    this.showPerson(player.strName, this.isMine ? mySelf : player, purse, worn?.toolId)
    ui.img_forbid.visible = GameDataManager.instance.isPlayerSilenced(player.dwID)
    ui.img_offline.visible = chairData.bOffLine
    // A player who is offline gets only the offline mark, even if `bTuoGuan` is set too.
    ui.img_delegate.visible = chairData.bTuoGuan && !chairData.bOffLine
    ui.img_owner.visible = roomCtrl.box && client.ownerPos === this.view
    this.showCount(client, player)
    if (scene === GAME_SCENE_FREE) ui.loader_double.visible = false
    else {
      // While the players choose their doubling, words at the seats show the choices. The mark for the doubling appears
      // only when all players have chosen.
      if (scene !== GAME_SCENE_DOUBLE_TIMES) this.showDoubling(player)
      this.showReceivedCard()
      this.showRank()
    }
  }

  /**
   * The own seat stays visible and is filled from `mySelf`. Another seat is visible only as an
   * open seat in box mode before a hand, and is hidden otherwise. Without a client, every seat but
   * the own one is hidden.
   */
  private showNobody(client: GameClient | null): void {
    const isOpenSeat = !this.isMine && !!client?.isBoxMode && client.getGameScene() === GAME_SCENE_FREE
    this.resetUserState()
    this.visible = this.isMine || isOpenSeat
    this.setPage('seat', isOpenSeat ? 'empty' : 'taken')
    if (this.isMine) this.showPerson(mySelf.name, mySelf, roomCtrl.box ? '0' : Utils.formatMoneyShort(mySelf.happybean))
  }

  private showPerson(name: string, face: { faceId: number; customFaceId: string }, purse: string, frameId = 0): void {
    const { ui } = this
    ui.txt_nickname.text = name
    ui.txt_hb.text = purse
    ui.loader_head.url = headUrl(face)
    // The own frame comes from the player's equipment, so `frameId` counts only for the others.
    // `wear` returns at once if the item is unchanged, so frequent updates don't load the frame
    // again.
    this.frame.wear(this.isMine ? (mySelf.getItemIdBySlot(SlotsId.HEAD_SLOT) ?? 0) : frameId)
  }

  private showUserInfo(): void {
    if (this.player) UserInfoComp.mountOrTell(true, { view: this.view, onlyOne: true })
  }

  private onChat(chat: GamePayloads['GameUserChat']): void {
    if (chat.pos !== this.view || GameDataManager.instance.isPlayerSilenced(this.player?.dwID ?? 0)) return
    if ('msgType' in chat) InteractionInfoComp.mountOrTell(true, { ...chat, gate: false })
  }

  /**
   * Updates this seat whenever a player comes to any seat, because that player may have sat here before. If the player
   * of this app has changed seats, all seats show other players.
   */
  private onCome(view: View): void {
    this.updateView()
    if (view === this.view) GameSoundManager.instance.playCome()
  }

  /**
   * At a table, `showPlayer` takes the name from the table's player and not from `mySelf`. A new
   * nickname must therefore be copied there before the update.
   */
  private onOwnUpdate(fields: number[]): void {
    if (!this.isMine) return
    const { player } = this
    if (player && fields.includes(UpdateDefine.USER_FIELD_NICKNAME)) player.strName = mySelf.name
    this.updateView()
  }

  /**
   * Passing null hides the other seats without asking the client, which may still hold the players
   * of the last table.
   */
  private onMatching(): void {
    if (this.isMine) return
    this.isHandEnding = false
    this.showNobody(null)
  }

  /**
   * Clears the marks but leaves picture, name and coins. Hiding the rank badge also matters for
   * the next hand, because `showRank` animates only a hidden badge.
   */
  resetUserState(): void {
    const { ui } = this
    this.isHandEnding = false
    this.stopWarning()
    const marks = [ui.img_offline, ui.img_delegate, ui.img_forbid, ui.img_owner]
    for (const part of [...marks, ui.loader_rank, ui.group_cards_num, ui.loader_double, ui.card_swap])
      part.visible = false
  }

  /**
   * The reset comes first because it clears `isHandEnding`. With the flag still set, the update
   * couldn't empty the seat of a player who has left.
   */
  private startOver(): void {
    this.resetUserState()
    this.updateView()
  }

  /**
   * Shows the current state of the hand at this seat, because the player may have reconnected in the middle of a hand.
   */
  private restore(): void {
    // `startOver` puts the light out, and apart from this method only a play lights it. So it is
    // lit again here, without the voice that goes with a play.
    this.startOver()
    if (currentClient()?.getGameScene() === GAME_SCENE_OUT_CARD && this.isRunningLow) this.startWarning()
  }

  /**
   * Each play updates the number at every seat, but only the seat that played checks its light.
   * With a limit of 9, going from 10 cards to 8 starts light and voice. Going on to 6 changes
   * nothing, because the light is already on, and 0 cards put it out.
   */
  private onPlay({ curChairId }: GamePayloads['GameOutCard']): void {
    const client = currentClient()
    const { player } = this
    if (!client || !player) return
    this.showCount(client, player)
    if (client.getViewFromChair(curChairId) !== this.view) return
    if (!this.isRunningLow) this.stopWarning()
    else if (!this.ui.blink.visible) {
      this.startWarning()
      this.scheduleOnce(100, () => GameSoundManager.instance.playLittleCard(player.gender))
    }
  }

  /**
   * The own seat never shows the number. The text is set even while the group is hidden.
   */
  private showCount(client: GameClient, { chairData: { dwCardNum } }: BasePlayer): void {
    this.ui.group_cards_num.visible = !this.isMine && showsCount(dwCardNum, client.getGameScene(), countReport(client))
    this.ui.txt_cards_num.text = String(dwCardNum)
  }

  /**
   * Leaves the scene out of account, so `restore` has to check it itself. A seat without a player
   * counts as 0 cards, which gives no warning.
   */
  private get isRunningLow(): boolean {
    const client = currentClient()
    return !!client && isRunningLow(this.player?.chairData.dwCardNum ?? 0, countReport(client))
  }

  private startWarning(): void {
    const { blink } = this.ui
    // Half a sine wave: the light is dark at share 0, full at 0.5 and dark again at 1, so each
    // round joins the next without a jump.
    const glow = (share: number) => {
      blink.alpha = Math.sin(Math.PI * share)
    }
    // Sets the light dark before it becomes visible, or it could flash with the strength left from
    // the last warning.
    glow(0)
    blink.visible = true
    tweenValue(blink, BREATH, 0, 1, glow, { ease: 'linear', repeat: -1 })
  }

  private stopWarning(): void {
    killTweens(this.ui.blink)
    this.ui.blink.visible = false
  }

  private showDoubling({ chairData }: BasePlayer): void {
    this.ui.loader_double.url = `ui://gMain/double_flag_${chairData.doubleTimesFlag}`
    this.ui.loader_double.visible = true
  }

  /**
   * The mark drops onto the seat, shrinking from 2.2 times its size to normal. Updates through
   * `showPlayer` show the same mark without this movement.
   */
  private stampDoubling(): void {
    const { player } = this
    if (!player) return
    const mark = this.ui.loader_double
    this.showDoubling(player)
    tweenValue(mark, 0.16, 2.2, 1, (scale) => mark.setScale(scale), { ease: 'quadIn' })
  }

  private showRank(): void {
    const rank = this.player?.chairData.rank
    const badge = this.ui.loader_rank
    if (!rank) return
    badge.url = `ui://gMain/rank_${rank}`
    // `showPlayer` calls this method on every update during a hand. A badge that is already
    // visible gets its new picture, but neither grows nor sounds again.
    if (badge.visible) return
    badge.visible = true
    badge.setScale(0)
    tweenValue(badge, 0.3, 0, 1, (scale) => badge.setScale(scale), { ease: 'backOut' })
    if (rank === GameShare.USER_RANK_SATAES_FIRST) GameSoundManager.instance.playRank()
  }

  private showReceivedCard(): void {
    const client = currentClient()
    const card = client ? receivedCard(client.gongPaiSwapSnapshots, client.getChairFromView(this.view)) : 0
    // Card 0 means that this chair took part in no swap, and hides the card left from before.
    this.ui.card_swap.visible = card !== 0
    if (!client || !card) return
    this.ui.card_swap.showByte(card, client.nowMainCard)
    this.ui.card_swap.setCardTag(CARD_TAG.TRIBUTE)
  }
}
