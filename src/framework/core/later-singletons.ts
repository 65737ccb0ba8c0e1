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
 * Holds singletons of the framework for files that can't import them: files that come earlier in the order of
 * `tools/check-layers.ts`, and files that the singleton's module itself imports. Read the fields only inside functions,
 * because each is set when its singleton's module loads. All other files import the singleton from its module.
 */
export const laterSingletons = {} as LaterSingletons
