/*
 * Fetches the dress-up bundle and then its folders, after up to two waits that let other loading
 * go first. The first wait ends with the event for the module `plaza` or after `HALL_PATIENCE`,
 * the second with `RoomInited`. Failures end in the log or in a fault report, so `DressupMgr` can
 * start the work without awaiting it.
 */
import { ResServiceEvent, Severity } from '../../../framework/core/enums'
import { EVT } from '../../../framework/core/evt'
import { logger } from '../../../framework/core/logger'
import { getService } from '../../../framework/core/service-center'
import type { ModuleEvent } from '../../../framework/services/res-service'
import { roomCtrl } from '../../../framework/session/room-ctrl'
import { logic } from '../../../framework/states/logic'
import { mvc } from '../../../net/core/mvc'
import { clock } from '../../../platform/base/clock'
import { CrashDef, CrashErrorCode } from '../../../shell/report/crash-def'
import { reportFault } from '../../../shell/report/report-fault'

export const DRESS_UP_BUNDLE = 'dressUp'

const FOLDERS = ['table_scene', 'head_frame', 'card_frame', 'ani_prop']
const HALL_PATIENCE = 12000

const hallPreloaded = () =>
  new Promise<void>((resolve) => {
    // Runs on the event or on the timeout, whichever comes first, and removes the other, so that
    // neither the timer nor the listener outlives the wait.
    const goOn = () => {
      clock.clearTimeout(timeout)
      mvc.off(ResServiceEvent.ResPreLoadSuccessd, hear)
      resolve()
    }
    const hear = ({ moduleName }: ModuleEvent) => moduleName === 'plaza' && goOn()
    const timeout = clock.setTimeout(() => {
      logger.warn('[DressupMgr] 等待 plaza 预加载超时，直接开始装扮预加载')
      goOn()
    }, HALL_PATIENCE)
    mvc.on(ResServiceEvent.ResPreLoadSuccessd, hear)
  })

/**
 * Loads the dress-ups in the background. Waits until the hall is loaded and, if the player returns to a running game,
 * until the room is ready. A dress-up that fails to load here is loaded when it is shown.
 */
export async function preloadDressUp(): Promise<void> {
  const resources = getService('ResService')
  if (!resources) {
    const message = '[DressupMgr] ResService not found'
    return reportFault(CrashDef.xvServiceUnregister, CrashErrorCode.DressupResServiceFail, message, Severity.Warning)
  }
  // If the hall is already loaded, its event may have passed, and waiting for it would only end
  // with the timeout.
  if (!resources.isModulePreloaded('plaza')) await hallPreloaded()
  // Read after the first wait, so a room that the player entered in the meantime counts too.
  if (logic.startWithPlay || roomCtrl.roomId > 0) {
    logger.info('[DressupMgr] 检测到续房进游戏，推迟装扮预加载至房间初始化完成')
    await new Promise((resolve) => mvc.once(EVT.RoomInited, resolve))
  }
  try {
    const bundle = await resources.loadBundle(DRESS_UP_BUNDLE, { priority: -2 })
    // The folders load one at a time. Each has its own `catch`, so a folder that fails doesn't
    // keep the next ones from loading.
    for (const folder of FOLDERS)
      await bundle.preloadDir(folder).catch((error) => logger.warn('[DressupMgr] 预加载失败', folder, error))
  } catch (error) {
    const message = `[DressupMgr] Failed to load dressUp bundle: ${(error as Error).message}`
    reportFault(CrashDef.xvRemoteFetchFail, CrashErrorCode.DressupLoadFail, message, Severity.Warning)
  }
}
