import type { configMgr } from '../managers/config-mgr'
import type { plazaCtrl } from '../session/plaza-ctrl'
import type { roomCtrl } from '../session/room-ctrl'
import type { logic } from '../states/logic'

interface LaterSingletons {
  logic: typeof logic
  plazaCtrl: typeof plazaCtrl
  roomCtrl: typeof roomCtrl
  configMgr: typeof configMgr
}

/**
 * Gives singletons of the framework to the files that can't import them: files that come earlier in the order of
 * `tools/check-layers.ts`, and files that the singleton itself imports. Each singleton's module sets its field while it
 * loads, in a statement of its own (`laterSingletons.logic = logic`), so the fields may only be read inside functions.
 * All other files import the singleton from its module.
 */
export const laterSingletons = {} as LaterSingletons
