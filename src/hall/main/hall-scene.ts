import { poll } from '../../framework/core/in-time'
import { logger } from '../../framework/core/logger'
import { CLASSIC_BEGINNERS, USUAL_MIN_SCORE } from '../../framework/core/room-mode'
import { getService } from '../../framework/core/service-center'
import { mySelf } from '../../framework/managers/my-self'
import { plazaCtrl } from '../../framework/session/plaza-ctrl'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiPackageManager } from '../../framework/ui/fui-package-manager'
import { mvc } from '../../net/core/mvc'
import { clock } from '../../platform/base/clock'
import { isInReach } from '../../platform/ui/reach'
import { BRIDGE_EVENT_PLATFORM_ON_SHOW } from '../../sdk/core/bridge-events'
import { TOVI } from '../../sdk/core/service'
import { QuilloRequest } from '../../sdk/http/request'
import { ShareDataMgr } from '../../shell/common/share-data-mgr'
import { ZScene } from '../../shell/common/z-scene'
import { UrlJumper } from '../../shell/start/url-jumper'
import { HallMainComp } from './hall-main-comp'
import { popupOccasion } from './popup-occasion'
import { TeamNotice } from './team-notice'

/** Seconds from the opening of the hall until the first window may open over the hall. */
const FIRST_WINDOW_DELAY = 0.2

/** Opens the hall. Then asks about a friend's invitation, gives the gifts of a first login, or starts the popups. */
export class HallScene extends ZScene {
  protected readonly Main: typeof HallMainComp = HallMainComp
  protected readonly teamNotice: TeamNotice | null = new TeamNotice()
  private main: HallMainComp | null = null

  override async start(): Promise<void> {
    try {
      const main = await this.mountMain()
      if (!main || !this.isValid) return main?.dispose()
      this.main = main
      mvc.on(BRIDGE_EVENT_PLATFORM_ON_SHOW, this.checkInvitation, this)
      this.teamNotice?.start()
      this.scheduleOnce(() => this.checkFirstEntry(), FIRST_WINDOW_DELAY)
    } catch (error) {
      logger.error('HallScene: 挂载 HallMainComp 失败', error)
      if (this.isValid)
        AppEmbedModule.instance.showAlert('大厅加载失败，请重试', { buttonMod: 1 }, () => this.isValid && this.start())
    }
  }

  override onDestroy(): void {
    ShareDataMgr.instance.hallExitTime = clock.now()
    mvc.offAll(this)
    this.teamNotice?.stop()
    this.main?.dispose()
  }

  /**
   * Opens the hall. If the player has left the scene while the packages were loading, the hall isn't built, because its
   * music would play at the table. The result is then null.
   */
  private async mountMain(): Promise<HallMainComp | null> {
    const packs = await FuiPackageManager.ensurePackages(this.Main.PACKS)
    try {
      // Index 0 keeps the hall under windows that have already opened, such as one for a late reward.
      return this.isValid ? await this.Main.mountToRoot(true, { index: 0 }) : null
    } finally {
      FuiPackageManager.releasePackages(packs)
    }
  }

  /**
   * Asks about a friend's invitation before `greet`, because `greet` can lead a new player into another game, away from
   * the waiting friend.
   */
  protected checkFirstEntry(): void {
    if (!this.checkInvitation()) this.greet()
  }

  protected greet(): void {
    const shared = ShareDataMgr.instance
    logger.info('[HallScene] 是否首次登录:', mySelf.firstLogin ? '是' : '否')
    if (mySelf.firstLogin && !shared.bShowFirstLoginRewards) {
      shared.bShowFirstLoginRewards = true
      UrlJumper.jump('qzgame://goto_register?')
    } else this.checkPopUp()
  }

  /**
   * If a friend's link to a private room has opened the app, asks the player whether he wants to join the room, and
   * returns true. `greet` is called only if he declines. Without a link the result is false.
   */
  protected checkInvitation(): boolean {
    const boxId = TOVI.Service.instance().takeLaunchQuery('boxId') ?? ''
    if (!/^\d{1,9}$/.test(boxId)) return false
    logger.info('[HallScene] 检测到启动参数 boxId:', boxId)
    AppEmbedModule.instance.showAlert(
      `检测到好友房链接，包厢号：${boxId}，是否加入？`,
      { buttonMod: 2 },
      (_, agreed) => {
        if (!this.isValid) return
        if (!agreed) return this.greet()
        logger.info('[HallScene] 用户确认加入包厢:', boxId)
        // Skips the gifts of a first login. When the player comes back to the hall, the gifts would lead him into
        // another game, away from his friends.
        ShareDataMgr.instance.bShowFirstLoginRewards = true
        plazaCtrl.joinBox(Number(boxId))
      },
    )
    return true
  }

  async checkPopUp(): Promise<void> {
    const shared = ShareDataMgr.instance
    const occasion = popupOccasion(shared.lastLeftPlazaReason, clock.now() - shared.hallExitTime)
    shared.lastLeftPlazaReason = ''
    if (!occasion) return
    // Waits until the mall has told how often the player may still buy each item, and until the server has answered all
    // other questions, but at most three seconds. Most popups depend on such answers, and a popup that is skipped isn't
    // tried again.
    const isTold = () => QuilloRequest.readsUnderWay === 0
    await Promise.all([getService('MallService')?.waitForCounters(), poll(isTold, 15, 200)])
    // The popups don't cover a window that the player has opened meanwhile, but wait until he has closed it.
    await poll(() => !this.main || !this.isValid || isInReach(this.main), Number.POSITIVE_INFINITY, 200)
    if (!this.isValid) return
    const { scene, fromScene } = occasion
    getService('PopupService')?.startPopup(scene, {
      roomMode: CLASSIC_BEGINNERS,
      minScore: USUAL_MIN_SCORE,
      fromScene,
      roomId: 0,
    })
  }
}
