import { lmb_opcodes as lmb } from '../defs/lmb-opcodes'
import { gameRoomHandlers, gameTreeHandlers, sysMsgHandlers } from './list-handlers'
import {
  equipSlotHandlers,
  itemHandlers,
  mailHandlers,
  mallHandlers,
  plazaHandlers,
  questHandlers,
  systemHandlers,
} from './other-handlers'
import { teamHandlers } from './team-handlers'
import { userHandlers } from './user-handlers'
import type { Handlers } from './wire'

/** The handler of each message, by main and sub opcode. */
export const handlers: { readonly [mainOpcode: number]: Handlers } = {
  [lmb.LMB_MDM_SYSTEM]: systemHandlers,
  [lmb.LMB_MDM_USER]: { ...userHandlers, ...teamHandlers },
  [lmb.LMB_MDM_GAMETREE]: gameTreeHandlers,
  [lmb.LMB_MDM_GAMEROOM]: gameRoomHandlers,
  [lmb.LMB_MDM_PLAZA]: plazaHandlers,
  [lmb.LMB_MDM_MAIL]: mailHandlers,
  [lmb.LMB_MDM_ITEM]: itemHandlers,
  [lmb.LMB_MDM_QUEST]: questHandlers,
  [lmb.LMB_MDM_EQUIPSLOT]: equipSlotHandlers,
  [lmb.LMB_MDM_MALL]: mallHandlers,
  [lmb.LMB_MDM_CONFIG]: sysMsgHandlers,
}
