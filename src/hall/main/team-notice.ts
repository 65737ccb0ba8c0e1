import { EVT } from '../../framework/core/evt'
import { mySelf } from '../../framework/managers/my-self'
import { askPlayer } from '../../framework/session/ask-player'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { mvc } from '../../net/core/mvc'

/**
 * For a hall without a page for the team, which a player brings along from the mini-game or joins by a link. In a
 * team he can't play alone, so the notice stands until he leaves it, it ends, or its captain takes him to a table.
 */
export class TeamNotice {
  private withdraw: (() => void) | null = null

  start(): void {
    mvc.on(EVT.TeamInfoUpdate, this.show, this)
    mvc.on(EVT.TeamDismiss, this.hide, this)
    this.show()
  }

  stop(): void {
    mvc.offAll(this)
    this.hide()
  }

  private show(): void {
    if (!mySelf.inTeam || this.withdraw) return
    this.withdraw = askPlayer('您正在组队中，退出队伍后才能单独游戏', { confirmButtonText: '退出队伍' }, () => {
      this.withdraw = null
      plazaCtrl.quitTeam()
    })
  }

  private hide(): void {
    this.withdraw?.()
    this.withdraw = null
  }
}
