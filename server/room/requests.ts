import type { ByteArchive } from '../../src/net/core/byte-archive'
import { eachEntry } from '../../src/net/core/wire'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import { GameExtDataVariantType as Variant } from '../../src/net/defs/gs-opdata'
import type { Request } from '../line'
import { frameHandlers } from './frame-requests'
import type { Guest } from './guest'
import type { RoomTable } from './table'
import { teamHandlers } from './team-requests'
import { userHandlers } from './user-requests'

export type Handler = (guest: Guest, body: ByteArchive, requestId: number) => void
export type Handlers = { readonly [sub: number]: Handler }
/** Handles a request that only a player at a table can make. */
export type SeatedHandler = (guest: Guest, table: RoomTable, body: ByteArchive) => void
export type SeatedHandlers = { readonly [sub: number]: SeatedHandler }

const settingReaders: { readonly [type: number]: (body: ByteArchive) => string | number } = {
  [Variant.GAME_EXTDATA_VARIANT_TYPE_INT]: (body) => body.i32(),
  [Variant.GAME_EXTDATA_VARIANT_TYPE_DOUBLE]: (body) => body.f64(),
  [Variant.GAME_EXTDATA_VARIANT_TYPE_STRING]: (body) => body.text(),
}

const MOST_SETTINGS = 16

/**
 * Keeps the settings that the client sends. The settings may come before the player has a chair, while the room still
 * looks for a table for him.
 */
const settings: Handler = ({ settings, table, chair }, body) => {
  // A client sends its settings as soon as it has the result of a hand. So this client needn't be sent the result
  // again.
  table?.game.heardResult(chair)
  eachEntry(body, body.u16(), () => {
    const key = body.text()
    const value = settingReaders[body.u8()]?.(body)
    if (value === undefined) return false
    if (settings.has(key) || settings.size < MOST_SETTINGS) settings.set(key, value)
  })
}

const otherHandlers: { readonly [main: number]: Handlers } = {
  [op.GR_MDM_INFO]: { [op.GR_SUB_INFO_GAME_METADATA]: settings },
  [op.GR_MDM_USER]: { ...userHandlers, ...teamHandlers },
}

/** Handles a player's request. Requests about a table are ignored when the player doesn't sit at a table. */
export function handle(guest: Guest, { main, sub, id, body }: Request): void {
  const { table } = guest
  if (main === op.GR_MDM_GAME) {
    if (table && guest.hasView) table.game.receive(guest.chair, sub, body)
  } else if (main === op.GR_MDM_FRAME) {
    if (table) frameHandlers[sub]?.(guest, table, body)
  } else otherHandlers[main]?.[sub]?.(guest, body, id)
}
