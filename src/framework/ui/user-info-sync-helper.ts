import type { UiObject } from '../../platform/ui/object'
import { ensureUiRoot } from '../../platform/ui/root'
import { TOVI } from '../../sdk/core/service'
import { logger } from '../core/logger'

const PADDING = 12

/**
 * Helps to show the button with which a host app for mini-games, such as a messenger, asks the player for his name and
 * picture. The host app shows this button over a button of the mini-game.
 */
export const UserInfoSyncHelper = {
  /**
   * Always false, because this app doesn't run inside a host app for mini-games, and only such a host app has the
   * button.
   */
  isSupported: (): boolean => false,

  async isAuthorized(): Promise<boolean> {
    try {
      return (await TOVI.Service.instance().getUserSetting()).auth?.userInfo === true
    } catch (error) {
      logger.warn('[UserInfoSyncHelper] 查询授权状态失败，按已授权处理:', error)
      return true
    }
  },

  destroyAuthButton(): void {
    TOVI.Service.instance().destroyUserInfoButton()
  },

  /**
   * Gives the position and the size with which the host app's button covers `button`, in pixels of the host app's
   * window.
   */
  calcAuthButtonStyle(button: UiObject): { left: number; top: number; width: number; height: number } {
    const root = ensureUiRoot()
    const { windowWidth = 0, windowHeight = 0 } = TOVI.Service.instance().getSystemInfo() ?? {}
    const { x, y, width, height } = button.rectIn(root)
    const across = along(x, width, root.width, windowWidth)
    const down = along(y, height, root.height, windowHeight)
    return { left: across.start, top: down.start, width: across.size, height: down.size }
  },
}

/**
 * Converts the position and the size of a rectangle on one axis from the UI root to the host's window, with `PADDING`
 * at both ends. If the size of the window is unknown (0), only adds the padding.
 */
function along(start: number, size: number, rootSize: number, windowSize: number): { start: number; size: number } {
  const scale = windowSize / rootSize || 1
  const padded = { start: (start - PADDING) * scale, size: (size + 2 * PADDING) * scale }
  if (!windowSize) return padded
  const fitted = Math.min(padded.size, windowSize)
  return { start: Math.min(Math.max(0, padded.start), windowSize - fitted), size: fitted }
}
