/*
 * Wires the game into the program through the side effects of being imported, and exports nothing.
 * The framework gets factories for sessions and clients, and `modelPorts` gets the functions that
 * connect it with configuration, crash reports and the log.
 */
import { Severity } from '../../framework/core/enums'
import { gameMgr } from '../../framework/core/game-mgr'
import { logger } from '../../framework/core/logger'
import { configMgr } from '../../framework/managers/config-mgr'
import { registerComponent } from '../../platform/engine/prefab'
import { TOVI } from '../../sdk/core/service'
import { CrashDef, CrashErrorCode, toCrashErrorCode } from '../../shell/report/crash-def'
import { modelPorts } from '../rules/model-ports'
import { GameClient } from './game-client'
import { GameDataManager } from './game-data-manager'
import { GameEntryComponent } from './game-entry-component'
import { GameShare } from './global-def'
import { Session218 } from './session218'

// When the game's script has been loaded, this registers the game, so that the framework can open its rooms.

registerComponent('GameEntryComponent', GameEntryComponent)

gameMgr.register(GameShare.GAME_ID, {
  getSession: () => new Session218(),
  // The client is bound to `GameDataManager` before it is returned, so the manager already has it
  // when the caller receives it.
  getClient(holder) {
    const client = new GameClient(holder)
    GameDataManager.instance.bindClient(client)
    return client
  },
})

Object.assign(modelPorts, {
  // Looks the value up at each call, not once at registration.
  wildBudgets: () => configMgr.getConfig('eightWildsGlobal.wildBudgets'),
  reportCrash: (code) =>
    TOVI.Service.instance().sendCrashEvent({
      eventName: CrashDef.xvGamingFail,
      errorCode: toCrashErrorCode(CrashErrorCode[code]),
      level: Severity.Error,
    }),
  log: logger.debug,
} satisfies Partial<typeof modelPorts>)
