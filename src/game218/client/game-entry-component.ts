import { CMD } from '../../framework/core/cmd'
import { EVT } from '../../framework/core/evt'
import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import type { ReplayContext } from '../../framework/services/replay-service'
import { roomCtrl } from '../../framework/session/room-ctrl'
import { logic } from '../../framework/states/logic'
import { toast } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { loadBundle } from '../../platform/engine/assets'
import { Component } from '../../platform/engine/component'
import { GameInstance } from './game-instance'
import { GameShare } from './global-def'
import { gameScreens, type Screen } from './screens'

/**
 * A component of the game's prefab. It opens the table or a recording, and clears the game when the prefab is
 * destroyed.
 */
export class GameEntryComponent extends Component {
  /** `src/shell/start/game-loader.ts` finds the component by this name. */
  override name = 'GameEntryComponent'
  private replayCtx: ReplayContext | null = null

  /** Must be called before `start`. */
  setEntryMode(mode: 'game' | 'replay', replayCtx?: ReplayContext): void {
    this.replayCtx = (mode === 'replay' && replayCtx) || null
  }

  override start(): void {
    GameInstance.instance.init()
    if (this.replayCtx) this.openReplay(this.replayCtx)
    else this.openTable()
  }

  override onDestroy(): void {
    GameInstance.instance.clear()
  }

  private async openTable(): Promise<void> {
    gameScreens.PropItemAnimationComp?.warmupOnGameLoad()
    try {
      await this.show(gameScreens.GameRootComp?.mountToRoot(true))
    } catch (error) {
      logger.error('[Game218] 牌桌加载失败: ', error)
      // Without the table there is no button to leave the room, so the player is taken out of the room here.
      if (!this.isValid) return
      toast('游戏加载失败，请重试')
      roomCtrl.exit()
    }
  }

  private async openReplay(context: ReplayContext): Promise<void> {
    try {
      if (!gameScreens.ReplayProvider218) await loadBundle('replay218')
      if (!this.isValid) return
      if (!gameScreens.ReplayProvider218) throw new Error('回放不可用')
      await this.show(gameScreens.ReplayProvider218.instance.openReplay(context))
    } catch (error) {
      logger.error('[Game218] 进入回放失败: ', error)
      if (!this.isValid) return
      const reason = error instanceof Error ? error.message : String(error)
      mvc.send(EVT.ReplayEnterFailed, { gameId: GameShare.GAME_ID, replayId: context.uuid, reason })
      toast(`进入回放失败：${reason}`)
      const service = getService('ReplayService')
      if (service) service.exitReplay()
      else logic.handle(CMD.ExitReplay)
    }
  }

  /**
   * Waits for a screen to open. If the player has left the game meanwhile, disposes the screen, because it would cover
   * the hall.
   */
  private async show(opening: Promise<Screen> | undefined): Promise<void> {
    const screen = await opening
    if (!this.isValid) screen?.dispose()
  }
}
