import { substrWith } from '../../framework/core/helpers'
import { mySelf } from '../../framework/managers/my-self'
import { FuiComp } from '../../framework/ui/fui-comp'
import { toast } from '../../framework/ui/tell'
import type { Point } from '../../platform/base/geometry'
import { UiLoader } from '../../platform/ui/loader'
import { OpenDataContextMgr, OpenDataMsgAction } from '../common/open-data-context-mgr'
import { invitationTitle, shareImage } from './team-invitation'
import { canvasButtonAt } from './team-rules'

/**
 * In the settings of the mini-game host, the player can give the app access to his friends. Until he does so, the app
 * checks for the access every `every` milliseconds, at most `times` times.
 */
const POLL = { every: 2000, times: 30 }

const friends = OpenDataContextMgr.instance

/**
 * The player's friends, on a canvas that the mini-game host draws. Without a host there is only the button that copies
 * an invitation.
 */
export class FriendsComp extends FuiComp {
  private readonly ui = this.parts({ ldr_Canvas: UiLoader })
  private isActive = false
  private isAuthorized = true

  protected override bindUi(): void {
    const canvas = this.ui.ldr_Canvas
    canvas.onClick(({ x, y }) => this.touch(canvas.globalToLocal(x, y)))
  }

  get isDrawnByHost(): boolean {
    return !!friends.getOpenDataContext()
  }

  async show(): Promise<void> {
    if (this.isActive || !this.isDrawnByHost) return
    this.isActive = true
    this.setPage('c_source', 'host')
    shareImage().then((path) => path && friends.setShareImageUrl(path))
    this.draw(await friends.isFriendAuthorized())
  }

  hide(): void {
    if (!this.isActive) return
    this.isActive = false
    this.cancelAllSchedules()
    friends.hideRank()
  }

  protected override onDispose(): void {
    this.hide()
  }

  private draw(isAuthorized: boolean): void {
    if (!this.isActive) return
    const canvas = this.ui.ldr_Canvas
    const action = isAuthorized ? OpenDataMsgAction.Team2v2Show : OpenDataMsgAction.Team2v2NoAuth
    this.isAuthorized = isAuthorized
    friends.showRank(action, { cvsWidth: canvas.width, cvsHeight: canvas.height, interval: 100 }, canvas)
    this.cancelAllSchedules()
    if (!isAuthorized) this.schedule(POLL.every, () => this.drawWhen(friends.isFriendAuthorized()), POLL.times)
  }

  private async drawWhen(isGranted: Promise<boolean>): Promise<void> {
    if ((await isGranted) && !this.isAuthorized) this.draw(true)
  }

  private touch(pos: Point): void {
    const button = canvasButtonAt(pos, this.isAuthorized)
    const { team, name } = mySelf
    if (!button || !team) return
    if (button === 'authorize') this.drawWhen(friends.requestFriendAuthorize())
    else if (button === 'invite' && !mySelf.isCaptain) toast('队伍已满员')
    else {
      const title = `${invitationTitle(name.length > 6 ? substrWith(name, 4) : name)}队伍号：${team.getInviteCode()}`
      friends.postMessage(OpenDataMsgAction.Team2v2Click, { pos, imageUrl: friends.shareImageUrl, title })
    }
  }
}
