import type { audio } from '../managers/audio'
import type { configMgr } from '../managers/config-mgr'
import type { mailMgr } from '../managers/mail-mgr'
import type { monthCardMgr } from '../managers/month-card-mgr'
import type { mySelf } from '../managers/my-self'
import type { questMgr } from '../managers/quest-mgr'
import type { plazaCtrl } from '../session/plaza-ctrl'
import type { reconnectWaiting } from '../session/reconnect-waiting'
import type { roomCtrl } from '../session/room-ctrl'
import type { app } from '../states/app'
import type { logic } from '../states/logic'

interface Late {
  app: typeof app
  logic: typeof logic
  plazaCtrl: typeof plazaCtrl
  roomCtrl: typeof roomCtrl
  reconnectWaiting: typeof reconnectWaiting
  mySelf: typeof mySelf
  configMgr: typeof configMgr
  questMgr: typeof questMgr
  mailMgr: typeof mailMgr
  monthCardMgr: typeof monthCardMgr
  audio: typeof audio
}

/**
 * The framework's singletons that need each other. Each module fills its own field when it loads, in a
 * statement of its own (`late.app = app`), and the others read it inside functions: so no import goes in a circle.
 * Outside the framework each is imported from its own file.
 */
export const late = {} as Late
