import { i32, u16 } from '../../src/net/core/byte-archive'
import { GameDefine } from '../../src/net/defs/game-define'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import { props } from '../content/items'
import { type Guest, SIT } from './guest'
import type { SeatedHandler, SeatedHandlers } from './requests'
import { misfit } from './user-requests'

const USED = 0
const NO_ITEM = 2

const ready: SeatedHandler = (guest, table) => {
  const { KICKED_OUT_TABLE_LESSTHANROOMMINSCORE: tooPoor, KICKED_OUT_TABLE_GREATERTHANROOMMAXSCORE: tooRich } =
    GameDefine
  const reason = misfit(guest, tooPoor, tooRich)
  if (table.game.isPlaying) return
  if (table.box || !reason) return table.ready(guest)
  guest.tell(op.GR_MDM_FRAME, op.GR_SUB_R_FRAME_KICKEDBYSYSTEM, Uint8Array.of(reason))
  guest.room.standUp(guest)
  guest.room.tidy(table)
}

/**
 * Lets a player leave his chair between two hands. Ignores the request during a hand, because the player may have sent
 * it just before the hand was dealt.
 */
const safeStandUp: SeatedHandler = (guest, table) => {
  if (table.game.isPlaying) return
  guest.room.stepAway(guest)
  guest.tell(op.GR_MDM_FRAME, op.GR_SUB_R_FRAME_SAFE_STANDUP, true)
}

/** Lets a player leave his chair. During a hand he keeps the chair, and the table plays for him. */
const forceStandUp: SeatedHandler = (guest, table) => {
  if (table.game.isPlaying) guest.room.leaveGame(guest)
  else guest.room.stepAway(guest)
}

/**
 * Lets a player change chairs at a private table. If another player sits on the new chair, the two change places. The
 * other player isn't asked, because the client has no window for such a question. For this reason, players can change
 * chairs only before the first hand.
 */
const exchangeSeats: SeatedHandler = (guest, table, body) => {
  const from = guest.chair
  const to = body.u16()
  if (!table.box || table.game.round > 0 || table.game.isPlaying || to === from || to >= table.chairs.length) return
  const { room } = guest
  const other = table.chairs[to] ?? null
  const move = (who: Guest, chair: number) => {
    Object.assign(who, { chair, state: SIT })
    table.chairs[chair] = who
  }
  table.game.leave(from)
  if (other) table.game.leave(to)
  table.chairs[from] = null
  move(guest, to)
  if (other) move(other, from)
  table.game.sit(to)
  if (other) table.game.sit(from)
  room.tellSeat(guest)
  if (other) room.tellSeat(other)
  if ([guest, other].some((who) => who?.user.id === table.box?.ownerId)) room.tellBox(table)
  table.sendFrameAll(op.GR_SUB_R_FRAME_SEAT_EXCHANGE_ANS, true, u16(to), u16(from))
  table.readyRobots()
}

/** Adds the charm of thrown items, which can be negative, to the charm of the player who is hit. */
function hit({ user }: Guest, itemId: number, count: number): void {
  const charm = props.find(({ id }) => id === itemId)?.charm ?? 0
  user.change({ charm: user.profile.charm + charm * count })
}

/** Throws one of the player's items at somebody who sits at the same table. */
const throwItem: SeatedHandler = (guest, table, body) => {
  const [itemId, targetId] = [body.u32(), body.u32()]
  const target = table.guests.find(({ user }) => user.id === targetId)
  if (!target) return
  const tell = (result: number) =>
    [op.GR_SUB_R_FRAME_USE_INTERACTIVE_ITEM2, i32(result), guest.user.id, itemId, targetId] as const
  if (!guest.user.take(itemId)) return table.sendFrame(guest.chair, ...tell(NO_ITEM))
  table.sendFrameAll(...tell(USED))
  hit(target, itemId, 1)
}

/**
 * Throws items that the player has just bought. `voucher` is a text that the purchase has given him in place of the
 * items.
 */
const throwBought: SeatedHandler = (guest, table, body) => {
  const [itemId, targetId] = [body.u32(), body.u32()]
  body.u32()
  const [voucher, count] = [body.text(), body.u32()]
  const target = table.guests.find(({ user }) => user.id === targetId)
  if (!target) return
  const sub = op.GR_SUB_R_FRAME_CONSUME_INTERACTIVE_ITEM_VOUCHER
  const tail = [guest.user.id, itemId, targetId, count]
  if (!guest.user.useVoucher(voucher, itemId, count)) return table.sendFrame(guest.chair, sub, NO_ITEM, ...tail)
  table.sendFrameAll(sub, USED, ...tail)
  hit(target, itemId, count)
}

export const frameHandlers: SeatedHandlers = {
  [op.GR_SUB_FRAME_INIT]: (guest, table) => table.openView(guest),
  [op.GR_SUB_FRAME_USERREADY]: ready,
  [op.GR_SUB_FRAME_SAFE_STANDUP]: safeStandUp,
  [op.GR_SUB_FRAME_FORCESTANDUP]: forceStandUp,
  [op.GR_SUB_FRAME_STANDUP_REQ]: (guest, table, body) => table.askToDissolve(guest.chair, body.text()),
  [op.GR_SUB_FRAME_STANDUP_ANS]: (guest, table, body) => {
    // The message names the chair that votes. Ignores the vote if this isn't the player's own chair.
    if (body.u16() === guest.chair) table.answerVote(guest.chair, body.bool())
  },
  [op.GR_SUB_FRAME_SEAT_EXCHANGE_REQ]: exchangeSeats,
  [op.GR_SUB_FRAME_USE_INTERACTIVE_ITEM]: throwItem,
  [op.GR_SUB_FRAME_CONSUME_INTERACTIVE_ITEM_VOUCHER]: throwBought,
}
