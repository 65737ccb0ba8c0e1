import type { configMgr } from '../managers/config-mgr'
import type { plazaCtrl } from '../session/plaza-ctrl'
import type { roomCtrl } from '../session/room-ctrl'
import type { logic } from '../states/logic'

interface Late {
  logic: typeof logic
  plazaCtrl: typeof plazaCtrl
  roomCtrl: typeof roomCtrl
  configMgr: typeof configMgr
}

/**
 * Singletons of the framework for the files that can't import them: earlier ones, and those which they need themselves.
 * Each module fills its own field when it loads, in a statement of its own (`late.logic = logic`), and those files read
 * it inside functions. Everyone else imports the singleton from its own file.
 */
export const late = {} as Late
