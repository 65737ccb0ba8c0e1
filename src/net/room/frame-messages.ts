/*
 * Carries the messages between a table and the room in both directions. Incoming packets enter at
 * `handleFrameOpcode`, which picks a method by sub-opcode; the method reads its fields in wire
 * order, stores what describes the table, and in most cases fires a signal through `doTrigger`,
 * `tell` or `pass`. Outgoing messages are packed by `send` and leave through `sendPacket`. Users
 * and chairs are looked up in `m_pTable`, so while it is null, signals that need a user stay
 * silent.
 */
import { ByteArchive, type FieldTypes, u8, u16 } from '../core/byte-archive'
import type { ClientPacket } from '../core/client-packet'
import { CustomSerializer } from '../core/custom-serializer'
import { Event } from '../core/events'
import { mfc, packetOf } from '../core/wire'
import { gDef } from '../defs/g-def'
import { GameDefine } from '../defs/game-define'
import { gs_opcodes as op } from '../defs/gs-opcodes'
import { SIG_NAME as sig } from '../defs/sig-tag'
import type { GameTable } from './model/game-table'
import type { GameUser } from './model/game-user'
import type { RoomSession } from './room-session'

/**
 * The name of the method that handles each message. A game's client can override these methods, because they are called
 * by name.
 */
const handlers: { readonly [subOpcode: number]: Extract<keyof FrameMessages, `handleFrame${string}`> } = {
  [op.GR_SUB_R_FRAME_SCENE]: 'handleFrameGameSceneOpcode',
  [op.GR_SUB_R_FRAME_USERCHAT]: 'handleFrameUserChatOpcode',
  [op.GR_SUB_R_FRAME_MESSAGE]: 'handleFrameMessageOpcode',
  [op.GR_SUB_R_FRAME_INITFINISH]: 'handleFrameInitCompleteOpcode',
  [op.GR_SUB_R_FRAME_STANDUP_REQ]: 'handleFrameStadUpReqOpcode',
  [op.GR_SUB_R_FRAME_STANDUP_ANS]: 'handleFrameStadUpAnsOpcode',
  [op.GR_SUB_R_FRAME_GAMEINFO]: 'handleFrameGameInfoOpcode',
  [op.GR_SUB_R_FRAME_LOOKONCTRL]: 'handleFrameLookonCtrlOpcode',
  [op.GR_SUB_R_FRAME_KICKEDBYUSER]: 'handleFrameKickedByUserOpcode',
  [op.GR_SUB_R_FRAME_KICKEDBYMASTER]: 'handleFrameKickedByMasterOpcode',
  [op.GR_SUB_R_FRAME_GAMEDISMISS]: 'handleFrameGameDismissOpcode',
  [op.GR_SUB_R_FRAME_KICKEDBYSYSTEM]: 'handleFrameKickedBySystemOpcode',
  [op.GR_SUB_R_FRAME_UPDATE_ROUND]: 'handleFrameUpdateRoundOpcode',
  [op.GR_SUB_R_FRAME_SAFE_STANDUP]: 'handleFrameSafeStandUpOpcode',
  [op.GR_SUB_R_FRAME_USE_INTERACTIVE_ITEM]: 'handleFrameGameUseInteractiveItemOpcode',
  [op.GR_SUB_R_FRAME_USERLOOKONCTRL_REQUEST]: 'handleFrameUserLookonCtrlRequestOpcode',
  [op.GR_SUB_R_FRAME_PLAYER_CALL]: 'handleFramePlayerCallOpcode',
  [op.GR_SUB_R_FRAME_COMPLAIN]: 'handleFrameComplain',
  [op.GR_SUB_R_FRAME_WEB_MSG]: 'handleFrameWebMsg',
  [op.GR_SUB_R_FRAME_CURRENT_ROUND_CHALLENGE]: 'handleFrameCurrentRoundChallenge',
  [op.GR_SUB_R_FRAME_PLAYER_FINISHED_ROUND_CHALLENGE]: 'handleFramePlayerFinishedRoundChallenge',
  [op.GR_SUB_R_FRAME_SEAT_EXCHANGE_REQ]: 'handleFrameSeatExchangeReq',
  [op.GR_SUB_R_FRAME_SEAT_EXCHANGE_ANS]: 'handleFrameSeatExchangeAns',
  [op.GR_SUB_R_FRAME_USE_INTERACTIVE_ITEM2]: 'handleFrameGameUseInteractiveItemOpcode2',
  [op.GR_SUB_R_FRAME_CONSUME_ITEM_VOUCHER]: 'handleFrameGameUseConsumeItemVoucher',
  [op.GR_SUB_R_FRAME_CONSUME_INTERACTIVE_ITEM_VOUCHER]: 'handleFrameGameUseConsumeInteractiveItemVoucher',
}

/**
 * The messages between a table and its players. If a message names a user who isn't at the table, most handlers ignore
 * it. A chat message is ignored only if its sender isn't at the table.
 */
export abstract class FrameMessages extends Event {
  /**
   * This class only reads the session and `m_pMyself`; a subclass has to set them. Without a
   * session, whatever is sent is dropped.
   */
  protected m_pSession: RoomSession | null = null
  protected m_pMyself: GameUser | null = null
  /**
   * Taken from `m_pMyself` when the room reports the end of the initialization. While it is null,
   * `user` and `chair` find nobody.
   */
  protected m_pTable: GameTable | null = null
  protected m_allowedLookon = false
  /** The game's own number for the state of the table; 0 while no hand is played. */
  protected m_GameScene = 0
  /**
   * Set by two messages: the game info, which fires no signal, and the update of the round, which
   * does.
   */
  protected m_currentRound = 0
  /**
   * Keeps its last value when a game info comes without an owner.
   */
  protected m_ownerUserId = 0

  abstract handleFrameGameSceneOpcode(packet: ClientPacket): void
  abstract handleUnknownOpcode(packet: ClientPacket): void
  /** Called when onlookers have become allowed or forbidden at the table. */
  abstract handleAllowedLookonChanged(): void

  /**
   * Events are keyed by strings, hence the conversion. The arguments are handed on as one array.
   */
  doTrigger(signal: number, ...args: unknown[]): void {
    this.trigger(String(signal), args)
  }

  /**
   * Sends a packet to the room. Nothing is sent while a recorded game is replayed, because there is no session then.
   */
  sendPacket(packet: ClientPacket): void {
    this.m_pSession?.sendPacket(packet)
  }

  sendGetReady(): void {
    this.send(op.GR_SUB_FRAME_USERREADY)
  }

  sendUserChat(first: number, message: string | undefined, third: number, fourth: number): void {
    // Without a message nothing is sent at all. The plain numbers are packed with 32 bits, while
    // `fourth` takes one byte, so the `u8` is part of the format.
    if (message !== undefined) this.send(op.GR_SUB_FRAME_USERCHAT, first, third, mfc(message), u8(fourth))
  }

  /** Asks the room for the state of the table. */
  sendFrameInit(_flag = false): void {
    // The old number no longer counts once the state is asked for again. The next game info sets
    // it.
    this.m_GameScene = 0
    this.send(op.GR_SUB_FRAME_INIT)
  }

  sendStandUpReq(text: string): void {
    // In an anti-cheating room, send no text, because the text could reveal which player is asking.
    const isSecret = this.m_pSession?.getGameRoom().hasRoomOption(GameDefine.ROOM_OPT_ANTICHEATING)
    // The field itself is sent in both cases, so the layout of the message stays the same. Without
    // a session `isSecret` is undefined, but then nothing is sent anyway.
    this.send(op.GR_SUB_FRAME_STANDUP_REQ, isSecret ? '' : (text ?? ''))
  }

  sendStandUpAns(chairId: number, answer: boolean): void {
    // A chair's number takes 16 bits, as it does where `chair` reads it. Without `u16` it would
    // take 32 bits and shift the answer.
    this.send(op.GR_SUB_FRAME_STANDUP_ANS, u16(chairId), answer)
  }

  sendForceStandUp(): void {
    this.send(op.GR_SUB_FRAME_FORCESTANDUP)
  }

  sendSafeStandUp(): void {
    this.send(op.GR_SUB_FRAME_SAFE_STANDUP)
  }

  sendUserInteractiveItem(itemId: number, targetUserId: number, flag: boolean): void {
    this.send(op.GR_SUB_FRAME_USE_INTERACTIVE_ITEM, itemId, targetUserId, flag)
  }

  sendSeatExchangeReq(chairId: number, value: number): void {
    this.send(op.GR_SUB_FRAME_SEAT_EXCHANGE_REQ, u16(chairId), value)
  }

  sendSeatExchangeAns(chairId: number, answer: boolean | number): void {
    this.send(op.GR_SUB_FRAME_SEAT_EXCHANGE_ANS, u16(chairId), answer)
  }

  sendRelayMessage(text: string): void {
    // The same layout that `handleFrameMessageOpcode` reads: a byte, a 32-bit number, the text and
    // the content type. The type is fixed to voice, whatever the text is.
    this.send(op.GR_SUB_FRAME_RELAY_MESSAGE, u8(0), 0, mfc(text), u8(gDef.ContentType.CONTENT_TYPE_VOICE))
  }

  sendConsumeItemVoucher(first: number, second: number, voucher: string, fourth: number): void {
    this.send(op.GR_SUB_FRAME_CONSUME_ITEM_VOUCHER, first, second, voucher, fourth)
  }

  sendConsumeInteractiveItemVoucher(
    itemId: number,
    targetUserId: number,
    mallItemId: number,
    voucher: string,
    count: number,
  ): void {
    this.send(op.GR_SUB_FRAME_CONSUME_INTERACTIVE_ITEM_VOUCHER, itemId, targetUserId, mallItemId, voucher, count)
  }

  handleFrameOpcode(packet: ClientPacket): void {
    // A sub-opcode that isn't in the table gives undefined, and the packet goes to
    // `handleUnknownOpcode`.
    const name = handlers[packet.getSubOpcode()]
    if (name) this[name](packet)
    else this.handleUnknownOpcode(packet)
  }

  handleFrameUserChatOpcode(packet: ClientPacket): void {
    const a = new ByteArchive(packet)
    const sendUser = this.user(a)
    // Read this even if the sender is unknown, because the color and the text come after it. The
    // receiver may be null in the signal, for instance when the id belongs to nobody at the table.
    const recvUser = this.user(a)
    const color = a.u32()
    const msg = CustomSerializer.MfcLoadString(a)
    if (sendUser) this.doTrigger(sig.sigUserChat, { sendUser, recvUser, color, msg })
  }

  handleFrameMessageOpcode(packet: ClientPacket): void {
    const a = new ByteArchive(packet)
    const message = [a.u8(), a.u32(), CustomSerializer.MfcLoadString(a)]
    const contentType = a.u8()
    const { CONTENT_TYPE_TEXT, CONTENT_TYPE_VOICE } = gDef.ContentType
    // Text and voice go out as `sigHubMsg` together with their type. With any other type, the same
    // three values go out as `sigSysMsg`, without the type.
    if (contentType === CONTENT_TYPE_TEXT || contentType === CONTENT_TYPE_VOICE)
      this.doTrigger(sig.sigHubMsg, ...message, contentType)
    else this.doTrigger(sig.sigSysMsg, ...message)
  }

  handleFrameInitCompleteOpcode(_packet: ClientPacket): void {
    // Look up the table before the signal, so that listeners already find it and later messages
    // can find their users.
    this.m_pTable = this.m_pMyself?.getTable() ?? null
    this.doTrigger(sig.sigFrameInitComplete)
  }

  handleFrameStadUpReqOpcode(packet: ClientPacket): void {
    const a = new ByteArchive(packet)
    const user = this.chair(a)
    const text = a.text()
    // The room may leave out the last two fields. If they are there, the number comes first on the
    // wire, although the signal carries the bits before it.
    const [value, bits] = a.peek() > 0 ? [a.u32(), CustomSerializer.LoadBitset(a)] : [0, '']
    this.tell(sig.sigStandUpReq, user, text, bits, value)
  }

  handleFrameStadUpAnsOpcode(packet: ClientPacket): void {
    const a = new ByteArchive(packet)
    // The answer is read before the chair, because arguments are evaluated from left to right.
    // Swapping them would read the wrong bytes.
    this.tell(sig.sigStandUpAns, a.u8(), this.chair(a))
  }

  handleFrameGameInfoOpcode(packet: ClientPacket): void {
    const a = new ByteArchive(packet)
    this.m_GameScene = a.u8()
    this.m_currentRound = a.u32()
    // The owner is optional. After a message with round 6 and owner 77, one with only round 7
    // leaves the owner at 77.
    if (a.peek() > 0) this.m_ownerUserId = a.u32()
  }

  handleFrameLookonCtrlOpcode(packet: ClientPacket): void {
    // Store the value before the call, so that the subclass reads the new one. The call is made
    // for each such message, even if the value is the same as before.
    this.m_allowedLookon = new ByteArchive(packet).bool()
    this.handleAllowedLookonChanged()
  }

  handleFrameKickedByUserOpcode(packet: ClientPacket): void {
    const a = new ByteArchive(packet)
    // Two ids are read in a row, and the signal fires only if both users are at the table.
    this.tell(sig.sigKickedByUser, this.user(a), this.user(a))
  }

  handleFrameKickedByMasterOpcode(packet: ClientPacket): void {
    this.tell(sig.sigKickedByMaster, this.user(new ByteArchive(packet)))
  }

  handleFrameGameDismissOpcode(packet: ClientPacket): void {
    this.pass(sig.sigGameDismiss, packet, 'uint8')
  }

  handleFrameKickedBySystemOpcode(packet: ClientPacket): void {
    this.pass(sig.sigKickedOutBySystem, packet, 'uint8')
  }

  handleFrameUpdateRoundOpcode(packet: ClientPacket): void {
    this.m_currentRound = new ByteArchive(packet).u32()
    this.doTrigger(sig.sigUpdateRound)
  }

  handleFrameSafeStandUpOpcode(packet: ClientPacket): void {
    this.pass(sig.sigSafeStandup, packet, 'bool')
  }

  handleFrameGameUseInteractiveItemOpcode(packet: ClientPacket): void {
    const a = new ByteArchive(packet)
    const user = this.user(a)
    // On the wire the item stands between the two users, but in the signal it comes last. It is
    // kept here so that the second user is read after it.
    const itemId = a.u32()
    this.tell(sig.sigUseInteractiveItem, user, this.user(a), itemId)
  }

  handleFrameUserLookonCtrlRequestOpcode(packet: ClientPacket): void {
    this.pass(sig.sigUserLookonCtrlRequest, packet, 'uint32')
  }

  handleFramePlayerCallOpcode(packet: ClientPacket): void {
    const a = new ByteArchive(packet)
    // If either chair is empty, nothing is fired.
    this.tell(sig.sigPlayerCall, this.chair(a), this.chair(a))
  }

  handleFrameComplain(packet: ClientPacket): void {
    this.pass(sig.sigComplain, packet, 'uint32')
  }

  handleFrameWebMsg(packet: ClientPacket): void {
    this.pass(sig.sigWebMsg, packet, 'string', 'uint32')
  }

  handleFrameCurrentRoundChallenge(_packet: ClientPacket): void {
    this.doTrigger(sig.sigCurrentRoundChallengeUpdated)
  }

  handleFramePlayerFinishedRoundChallenge(packet: ClientPacket): void {
    this.tell(sig.sigPlayerFinishedRoundChallenge, this.chair(new ByteArchive(packet)))
  }

  handleFrameSeatExchangeReq(packet: ClientPacket): void {
    this.pass(sig.sigSeatExchangeReq, packet, 'int32', 'uint16')
  }

  handleFrameSeatExchangeAns(packet: ClientPacket): void {
    // The chairs are passed on as bare numbers and not looked up, so the signal fires even if one
    // of them is empty.
    this.pass(sig.sigSeatExchangeAns, packet, 'bool', 'uint16', 'uint16')
  }

  handleFrameGameUseInteractiveItemOpcode2(packet: ClientPacket): void {
    const a = new ByteArchive(packet)
    // The result is signed, so a code such as -3 arrives as it was sent. What follows is laid out
    // as in `handleFrameGameUseInteractiveItemOpcode`.
    const result = a.i32()
    const user = this.user(a)
    const itemId = a.u32()
    this.tell(sig.sigUseInteractiveItem2, result, user, this.user(a), itemId)
  }

  handleFrameGameUseConsumeItemVoucher(packet: ClientPacket): void {
    this.pass(sig.sigUseConsumeItem, packet, 'uint32', 'uint32', 'uint32')
  }

  handleFrameGameUseConsumeInteractiveItemVoucher(packet: ClientPacket): void {
    const a = new ByteArchive(packet)
    const result = a.u32()
    const user = this.user(a)
    const itemId = a.u32()
    // The last number is read after the second user, as on the wire. Result 0, user 1, item 60,
    // user 5 and 2 become 0, user 1, user 5, 60, 2.
    this.tell(sig.sigUseConsumeInteractiveItem, result, user, this.user(a), itemId, a.u32())
  }

  /**
   * Packs the values in the order given, so the order and the types of a caller's arguments are
   * the format of its message.
   */
  private send(sub: number, ...body: unknown[]): void {
    this.sendPacket(packetOf(0, op.GR_MDM_FRAME, sub, body))
  }

  /** Reads a user's id and gives the user; null if he isn't at the table. */
  private user(a: ByteArchive): GameUser | null {
    const id = a.u32()
    return this.m_pTable?.findUser(id) ?? null
  }

  /** Reads a chair's number and gives the user on that chair, or null. */
  private chair(a: ByteArchive): GameUser | null {
    // If the message is cut off here, `pop` gives undefined. A plain read would give 0, which is
    // the number of a real chair.
    const [id] = a.pop(['uint16'])
    return this.m_pTable?.getChair(id) ?? null
  }

  /** Fires the signal, unless an argument is null. Null stands for a user who isn't at the table. */
  private tell(signal: number, ...args: unknown[]): void {
    // Only null among the arguments themselves holds the signal back. Values such as 0, false or
    // undefined go through.
    if (!args.includes(null)) this.doTrigger(signal, ...args)
  }

  /**
   * For messages that need no lookup. The fields are read in the order of their type names and
   * become the arguments of the signal: 'string', 'uint32' gives a text and then a number.
   */
  private pass(signal: number, packet: ClientPacket, ...fields: (keyof FieldTypes)[]): void {
    this.doTrigger(signal, ...new ByteArchive(packet).pop(fields))
  }
}
