/*
 * Ties the shared handler type to `RoomSession` and adds an empty handler.
 */
import type { HandlerOf } from '../core/wire'
import type { RoomSession } from './room-session'

export type Handler = HandlerOf<RoomSession>
export type Handlers = { readonly [subOpcode: number]: Handler }

export const ignore: Handler = () => {}
