import { EVT } from '../../framework/core/evt'
import { mySelf } from '../../framework/managers/my-self'
import { askPlayer } from '../../framework/session/ask-player'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { mvc } from '../../net/core/mvc'

/**
 * Asks the player whether he wants to leave his team. In a team he can't play alone, and only the mini-game build of
 * this app has a page for teams. The alert stays until he leaves the team, the team ends, or its captain starts a game.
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
