import { toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { hasScript } from '../../platform/engine/assets'
import { UIEvents } from '../common/ui-events'
import { HotUpdateMgr } from '../loading/hot-update-mgr'
import { CrashDef, CrashErrorCode } from '../report/crash-def'
import { reportFault } from '../report/report-fault'

export interface GameCheck {
  /** True if the game needed an update, even if the update has failed. */
  updated: boolean
  success: boolean
  error?: string
}

export type GameCheckCallback = (check: GameCheck) => void

export const GAME_NOT_OPEN = '该游戏暂未开放，敬请期待'

const TIMEOUT = 60000

const running = new Set<number>()

/** Updates a game if needed, before the player enters the game. Returns true if an update has begun. */
export function checkGame(gameId: number, callback?: GameCheckCallback): boolean {
  // Refuses a game that the lobby lists but whose code isn't in this build.
  if (!hasScript(`script${gameId}`)) {
    toast(GAME_NOT_OPEN)
    return false
  }
  if (running.has(gameId)) {
    toast('游戏资源加载中，请稍后再试')
    return false
  }
  if (!HotUpdateMgr.instance.hasBundleUpdate(`game${gameId}`)) {
    callback?.({ updated: false, success: true })
    return false
  }
  running.add(gameId)
  update(gameId).then((error) => {
    running.delete(gameId)
    callback?.(error === null ? { updated: true, success: true } : { updated: true, success: false, error })
  })
  return true
}

/** Updates the game. Returns null after a success, otherwise the reason for the failure. */
async function update(gameId: number): Promise<string | null> {
  const bundle = { bundleName: `game${gameId}`, gameId }
  const end = (success: boolean) => mvc.send(UIEvents.HOTUPDATE_END, { ...bundle, success })
  mvc.send(UIEvents.HOTUPDATE_START, bundle)
  try {
    const { updated, state } = await HotUpdateMgr.instance.updateBundle(bundle.bundleName, TIMEOUT, (progress) =>
      mvc.send(UIEvents.HOTUPDATE_PROGRESS, { ...bundle, ...progress }),
    )
    end(updated)
    if (updated) return null
    toast('更新失败')
    return state
  } catch (error) {
    const { message } = error as Error
    const report = `[AppManager] Game bundle ${bundle.bundleName} (${gameId}) update failed: ${message}`
    reportFault(CrashDef.xvRemoteFetchFail, CrashErrorCode.GameBundleUpdateFail, report)
    end(false)
    toast('更新失败')
    return message
  }
}
