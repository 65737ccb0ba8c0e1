import { Severity } from '../../framework/core/enums'
import { queryToJson } from '../../framework/core/helpers'
import { mySelf } from '../../framework/managers/my-self'
import { roomCtrl } from '../../framework/session/room-ctrl'
import type { RoomSession } from '../../framework/session/room-session'
import { ByteArchive, u8, u16 } from '../../net/core/byte-archive'
import type { ClientPacket } from '../../net/core/client-packet'
import { mvc } from '../../net/core/mvc'
import { packetOf } from '../../net/core/wire'
import { GameDefine } from '../../net/defs/game-define'
import { gs_opcodes } from '../../net/defs/gs-opcodes'
import { SIG_NAME as sig } from '../../net/defs/sig-tag'
import type { GameUser } from '../../net/room/model/game-user'
import { clock } from '../../platform/base/clock'
import type { Listener } from '../../platform/base/emitter'
import { guarded } from '../../platform/base/errors'
import { TOVI } from '../../sdk/core/service'
import { CrashDef, CrashErrorCode, toCrashErrorCode } from '../../shell/report/crash-def'
import type { SavedGroups } from '../rules/cards-model-types'
import { BasePlayer } from './base-player'
import type { GameEventName, PayloadOf } from './event-payloads'
import { type Chair, ChatType, opcodes as op, type View, ViewId } from './global-def'
import { readers } from './readers'
import { frameSignals } from './readers/frame-signals'
import { readFrameScene } from './scene'
import { TableState } from './table-state'

/** Milliseconds that must pass between two requests for another seat. */
const SEAT_REQUEST_PAUSE = 5000
/** Milliseconds after which an unanswered move counts as refused, so that the player can move again. */
const MOVE_TIMEOUT = 6000

/**
 * The messages by which the room asks for a player's next move. When one of them comes, the room has handled the
 * player's last move.
 */
const MOVE_REQUESTS: readonly number[] = [
  op.SUB_S_START_JINGONG,
  op.SUB_S_START_HUANGONG,
  op.SUB_S_GAME_PLAY,
  op.SUB_S_OUT_CARD,
  op.SUB_S_PASS,
]

interface Hook {
  callback: Listener
  priority: number
}

/** The game's client at a table. A new client is created when the player takes a seat, and when he has reconnected. */
export class GameClient extends TableState {
  private readonly hooks = new Map<string, readonly Hook[]>()
  private nextSeatRequest = 0
  private movesUntil = 0
  private boxOptions: Record<string, string> = {}

  constructor(holder: RoomSession) {
    super(holder)
    this.initPlayer()
    for (const [signal, handle] of frameSignals)
      this.bindLast(signal, (...args: never[]) => handle(this, ...args), this)
    // After each move, `answer` also asks for the server's time. The room answers in order. So when the time arrives
    // (`sigSystemSync`), the room has handled the move.
    holder.session.bindLast(sig.sigSystemSync, this.endMove, this)
  }

  override destroy(): void {
    for (const [signal] of frameSignals) this.off(signal, undefined, this)
    this.purge()
  }

  override handleGameOpcode(packet: ClientPacket): void {
    if (MOVE_REQUESTS.includes(packet.getSubOpcode())) this.endMove()
    readers[packet.getSubOpcode()]?.(this, new ByteArchive(packet))
  }

  override handleFrameGameSceneOpcode(packet: ClientPacket): void {
    readFrameScene(this, new ByteArchive(packet))
  }

  /** Called when the room has let the player stand up. He may stay in the room and get another table. */
  closeClient(): void {
    this.resetData()
    this.isBoxMode = false
    this.isInitComplete = false
  }

  // Functions that are registered here ("hooks") run before the listeners on `mvc` for the same event. Hooks with a
  // higher `priority` run first.

  registerEventCallback<E extends GameEventName>(
    name: E,
    callback: (...payload: PayloadOf<E>) => void,
    priority = 0,
  ): void {
    const hooks = [...(this.hooks.get(name) ?? []), { callback: callback as Listener, priority }]
    this.hooks.set(
      name,
      hooks.sort((a, b) => b.priority - a.priority),
    )
  }

  dispatchEvent<E extends GameEventName>(name: E, ...payload: PayloadOf<E>): void {
    for (const { callback } of this.hooks.get(name) ?? [])
      guarded(`hook ${name}`, () => callback(...(payload as never[])))
    mvc.send<GameEventName>(name, payload[0])
  }

  /**
   * The player who is shown at the seat `view`; null if the seat is empty. As long as the player of this app has no
   * chair, he is shown at the seat `ME`, and the other seats are empty.
   */
  getPlayerWithPos(view: View): BasePlayer | null {
    const me = this.getMyself()
    if (me?.inFree()) {
      if (view !== ViewId.ME) return null
      const player = new BasePlayer(me)
      this.showMyself(player)
      return player
    }
    const chair = this.getChairFromView(view)
    return this.getTable()?.getChair(chair) ? (this.playerList[chair] ?? null) : null
  }

  getSelfPlayer(chair = this.myChairId): BasePlayer | undefined {
    return this.playerList[chair]
  }

  getPlayerCount(): number {
    return this.getTable()?.getPlayerCount() ?? 0
  }

  updatePlayers(): void {
    const table = this.getTable()
    if (!table) return
    this.totalRound = table.getMinRound()
    for (const chair of this.playerList.keys()) {
      const user = table.getChair(chair)
      if (user) this.updateGameUser(user, chair)
    }
  }

  updateGameUser(user: GameUser | null, chair: Chair): void {
    const player = this.playerList[chair]
    if (!player) return
    if (!user) {
      player.reset()
      return
    }
    player.rawdata = user
    if (user.getId() === mySelf.UID) this.showMyself(player)
    else player.strHead = ''
  }

  clearUserData(chair: Chair): void {
    this.playerList[chair]?.reset()
  }

  /** Begins a vote on closing the private room. So far, only the player who has asked for it agrees. */
  openVote(asker: Chair): void {
    this.standUpChair = asker
    for (const [chair, { chairData }] of this.playerList.entries()) chairData.standUpState = chair === asker ? 2 : 0
  }

  resetBoxTotalScore(): void {
    if (!this.isBoxMode) return
    this.setChairs('totalScore', () => 0)
    this.setChairs('lastScore', () => 0)
  }

  /** Takes the player's own picture and name from `mySelf`, because the room's record of him may be outdated. */
  private showMyself(player: BasePlayer): void {
    player.strHead = mySelf.head
    player.strName = mySelf.name
  }

  get promotable(): boolean {
    return this.promoteScore !== 0 && mySelf.happybean >= this.promoteScore
  }

  /** The options with which the private room was created, such as "OpenLiPai" and "RealTimeVoice". */
  get boxCreateOption(): Readonly<Record<string, string>> {
    if (Object.keys(this.boxOptions).length === 0) {
      const pairs = (this.getTable()?.getBoxCreateOption() ?? '').split(',').map((pair) => pair.split('='))
      this.boxOptions = Object.fromEntries(pairs.flatMap(([key, value]) => (value ? [[key!.trim(), value]] : [])))
    }
    return this.boxOptions
  }

  getRoomName(): string {
    return roomCtrl.roomNode?.getName() ?? ''
  }

  /** The mode of the station to which the room belongs. A station is a group of rooms in the hall. */
  getRoomModeByRoomNode(): number {
    const { roomNode } = roomCtrl
    if (!roomNode) return this.roomMode
    let node = roomNode.getParent()
    while (node && node.getType() !== GameDefine.GTI_STATION) node = node.getParent()
    const { PlayMethod, RoomType } = queryToJson(node?.getExtendProperties())
    return 10 * (Number(PlayMethod) || 0) + (Number(RoomType) || 0)
  }

  /**
   * Whether the room hasn't handled the player's last move yet. Until then the app sends no other move, because the
   * room would use the second move for the player's next turn.
   */
  get isMoving(): boolean {
    return clock.now() < this.movesUntil
  }

  /** False while the server plays for the player. */
  get mustMoveHimself(): boolean {
    return !this.getSelfPlayer()?.chairData.bTuoGuan
  }

  /**
   * Sends the player's play. `positions` are the places of the played cards in the server's list of the hand. Cards
   * that were played before are no longer in this list.
   */
  sendOutCard(cardType: number, keyCard: number, _bombLine: number, positions: readonly number[]): void {
    // The position is -1 for a card that the hand doesn't hold.
    if (!this.isMyTurn || positions.some((position) => position < 0)) return
    this.answer(op.SUB_C_OUT_CARD, u8(cardType), u8(keyCard), u16(positions.length), Uint8Array.from(positions))
  }

  sendPass(): void {
    if (!this.isMyTurn) return
    const player = this.getSelfPlayer()
    if (player) this.answer(op.SUB_C_PASS, player.chairData.bTuoGuan)
    else
      TOVI.Service.instance().sendCrashEvent({
        eventName: CrashDef.xvGamingFail,
        errorCode: toCrashErrorCode(CrashErrorCode.Game218SelfPlayerError),
        level: Severity.Error,
      })
  }

  /** Asks the server to store the arranged groups. The server sends them back when the player returns to the table. */
  sendSortCard(groups: readonly SavedGroups[]): void {
    const entries = groups.flatMap(({ cardType, cards }) => [
      u8(cardType),
      u8(cards.length),
      ...cards.flatMap((list) => [u16(list.length), Uint8Array.from(list)]),
    ])
    this.ask(op.SUB_C_SAVE_SORTED_CARD_TYPES, u8(groups.length), ...entries)
  }

  /**
   * Sends the player's tribute. `position` is the place of the card in the hand as it was dealt. If the hand lacks the
   * card, `position` is -1, and nothing is sent.
   */
  sendJinGong(position: number): void {
    if (position >= 0) this.answer(op.SUB_C_JINGONG, u8(position))
  }

  sendHuanGong(position: number): void {
    if (position >= 0) this.answer(op.SUB_C_HUANGONG, u8(position))
  }

  /** `kind` is 0 to leave the stake as it is, 1 to double it, and 2 to double it twice, for which an item is needed. */
  sendDoubleTimes(kind: number, itemId: number, count: number): void {
    this.ask(op.SUB_C_DOUBLE_TIMES, u16(kind), ...(kind === 2 ? [itemId, u16(count)] : []))
  }

  sendUserBuyDoubleToolState(kind: number, isBought: boolean): void {
    if (kind === 2) this.ask(op.SUB_C_USER_NEED_BUY_DOUBLE_TOOl, u8(kind), u16(isBought ? 1 : 2))
  }

  sendUseTool(toolId: number, count: number): void {
    this.ask(op.SUB_C_USE_TOOL, toolId, u16(count))
  }

  /** Switches auto-play: with 1 the server plays for the player, with 0 the player plays himself. */
  sendGameDelegate(on: number): void {
    this.ask(op.SUB_C_TUO_GUAN, on)
  }

  sendShortMsg(kind: ChatType, index: number): void {
    const code = kind === ChatType.Text ? 100 + index : kind === ChatType.Emoji ? index : 0
    if (code > 0) this.ask(op.SUB_C_SHORT_MSG, u8(code))
  }

  sendReady(): void {
    this.sendGetReady()
  }

  sendStandUpAnswer(agree: boolean): void {
    this.sendStandUpAns(this.getChairFromView(ViewId.ME), agree)
  }

  exchangeSeat(view: View): void {
    if (clock.now() < this.nextSeatRequest) return
    this.nextSeatRequest = clock.now() + SEAT_REQUEST_PAUSE
    this.sendSeatExchangeReq(this.getChairFromView(view), 0)
  }

  private get isMyTurn(): boolean {
    return this.myChairId === this.curChairId
  }

  private answer(sub: number, ...body: unknown[]): void {
    if (this.isMoving) return
    this.movesUntil = clock.now() + MOVE_TIMEOUT
    this.ask(sub, ...body)
    this.getRoomSession()?.getSystemTime()
  }

  private endMove(): void {
    this.movesUntil = 0
  }

  private ask(sub: number, ...body: unknown[]): void {
    this.sendGamePacket(packetOf(0, gs_opcodes.GR_MDM_GAME, sub, body))
  }
}
