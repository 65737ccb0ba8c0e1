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
 * Gives access to the framework's singletons where an import would be circular, or against the order of folders in
 * `tools/check-layers.ts`. Each field is set when its singleton's module loads, so read the fields only inside
 * functions.
 */
export const laterSingletons = {} as LaterSingletons
