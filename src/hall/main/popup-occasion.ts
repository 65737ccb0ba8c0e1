import type { PopupScene } from '../../framework/services/popup-service'
import type { ShareDataMgr } from '../../shell/common/share-data-mgr'

/** Milliseconds. A player who returns to the hall sooner than this gets no popups. */
const MIN_TIME_AWAY = 180000

/**
 * Which chain of popups the player gets when he enters the hall; null for none. `reason` says why he left the hall
 * last, and is '' after a login. `timeAway` is in milliseconds.
 */
export function popupOccasion(
  reason: ShareDataMgr['lastLeftPlazaReason'],
  timeAway: number,
): { scene: PopupScene; fromScene: string } | null {
  if (!reason) return { scene: 'signInPlaza', fromScene: '登录大厅' }
  if (timeAway < MIN_TIME_AWAY) return null
  return { scene: 'backPlaza', fromScene: reason === 'replay' ? '回放返回二级房间' : '结算页面返回二级房间' }
}
