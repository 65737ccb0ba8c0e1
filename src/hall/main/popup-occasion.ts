import type { PopupScene } from '../../framework/services/popup-service'
import type { ShareDataMgr } from '../../shell/common/share-data-mgr'

/** Milliseconds. Who is back so soon is left in peace. */
const QUIET = 180000

/** Which chain of popups greets a player who had left the hall for that reason and that long. */
export function popupOccasion(
  reason: ShareDataMgr['lastLeftPlazaReason'],
  timeAway: number,
): { scene: PopupScene; fromScene: string } | null {
  if (!reason) return { scene: 'signInPlaza', fromScene: '登录大厅' }
  if (timeAway < QUIET) return null
  return { scene: 'backPlaza', fromScene: reason === 'replay' ? '回放返回二级房间' : '结算页面返回二级房间' }
}
