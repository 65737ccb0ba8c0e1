import { define } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { methodOfMode, typeOfMode } from '../../framework/core/room-mode'
import { getService } from '../../framework/core/service-center'
import { mySelf } from '../../framework/managers/my-self'
import { getActivity } from '../../framework/services/activity-service'
import type { GiveItem } from '../../framework/services/give-items'
import { logic } from '../../framework/states/logic'
import type {
  AlertCallback,
  AlertOptions,
  EmbedAdapter,
  RebateData,
  ReliefOptions,
  RewardOptions,
  RewardRecord,
  VersionInfo,
} from '../../framework/ui/app-embed-module'
import { mvc } from '../../net/core/mvc'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import type { UiComponent } from '../../platform/ui/component'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../common/app-config-mgr'
import { createScreen, loadedScreen, loadScreen, openScreen, tellFailedToOpen, type ViewOf } from '../common/screens'
import { UIEvents } from '../common/ui-events'
import { Utils } from '../common/utils'
import { lastAccount } from '../loading/consent'
import { AlertComp } from '../overlays/alert-comp'
import { ToastMgr } from '../overlays/toast-mgr'
import { WaitingComp } from '../overlays/waiting-comp'

/**
 * The message to a player who has to leave his team. It is shown as an alert, because he could miss a toast.
 */
const TEAM_KICKED_OUT_MSG = '已被请离队伍'

const warnWithoutScene = (fromScene?: string) => {
  if (!fromScene) logger.warn('[App-AppEmbedAdapter] 奖励展示缺少 fromScene')
}

function openRewards(show: (popup: ViewOf<'ReceiveRewardsComp'>) => void): boolean {
  const fill = (popup: ViewOf<'ReceiveRewardsComp'>) => {
    popup.refreshCurrency()
    show(popup)
  }
  openScreen('ReceiveRewardsComp', fill, true, { isModal: true }).then((isOpen) => {
    // Activities wait for this event, which says that the popup with the rewards has closed. If the popup couldn't be
    // opened, send the event here, so that the activities go on.
    if (!isOpen) mvc.send(UIEvents.RECEIVE_REWARD_BTN_CLICK)
  })
  return true
}

/** Carries out what the framework and the games ask of the shell. */
export class AppEmbedAdapter implements EmbedAdapter {
  constructor(readonly clearUpdateCache: (silent?: boolean) => void) {}

  showToast(text: string, seconds = 2): boolean {
    if (text === TEAM_KICKED_OUT_MSG) this.showAlert(text, { buttonMod: 1 })
    else if (text) ToastMgr.instance.show(text, seconds)
    return true
  }

  showWaiting(...waiting: Parameters<EmbedAdapter['showWaiting']>): boolean {
    WaitingComp.show(...waiting)
    return true
  }

  hideWaiting(source?: string): boolean {
    WaitingComp.hide(source)
    return true
  }

  showAlert(message: string, options: AlertOptions = {}, callback?: AlertCallback): boolean {
    AlertComp.show(message, options, callback)
    return true
  }

  hideAlert(message?: string): boolean {
    return AlertComp.hide(message || undefined)
  }

  getAlertMsg(): string | null {
    return AlertComp.currentMsg
  }

  openShop(page: string): boolean {
    if (page === 'ticket') {
      const exchange = getActivity('Exchange')
      if (exchange?.isActive()) {
        exchange.show()
        return true
      }
    }
    const show = (shop: { refreshCurrency(): void; showShopType(type: string): void }) => {
      shop.refreshCurrency()
      shop.showShopType(page)
    }
    // During a game the shop is a window, so that the table stays in sight.
    if (logic.gameRunning) openScreen('ShopWinComp', show, false, { isModal: true })
    else openScreen('ShopMainComp', show, true)
    return true
  }

  showRewards(rewards: RewardRecord[], options?: RewardOptions, fromScene?: string): boolean {
    warnWithoutScene(fromScene)
    return openRewards((popup) => popup.showRewards(rewards, options, fromScene))
  }

  showReciveRewardsComp(rewards: RewardRecord[], options?: RewardOptions): boolean {
    warnWithoutScene(options?.fromScene)
    return openRewards((popup) => popup.showReciveRewardsComp(rewards, options))
  }

  /**
   * Offers relief (free coins) to a player who has too few coins for any classic room. Returns false if he has enough
   * coins. While the data about relief or the code for the game tree isn't loaded, opens the offer in any case.
   */
  showRelief(options: ReliefOptions): boolean {
    const line = loadedScreen('GameTreeHelper')?.getReliefBrokenLine() ?? Number.POSITIVE_INFINITY
    const hasRelief = !!getService('ReliefService')?.getReliefInfo()
    if (hasRelief && line <= mySelf.happybean) return false
    openScreen('ReliefMainComp', (popup) => popup.show(options), false, { isModal: true }).then((isOpen) => {
      if (!isOpen) getService('PopupService')?.onPopupClose('Relief', false)
    })
    return true
  }

  showRuleByMode(mode = 0, gameId = 0): boolean {
    loadScreen('GameRuleComp').then(
      (rules) => rules.show(mode, gameId),
      (error) => tellFailedToOpen('GameRuleComp', error),
    )
    return true
  }

  closeRule(_gameId = 0): boolean {
    loadedScreen('GameRuleComp')?.close()
    return true
  }

  getHonoraryTitleComp(score: number): Promise<UiComponent | null> {
    return createScreen('HonoraryTitleComp', '创建荣誉称号组件失败', (title) => title.showHonoraryTitle(score))
  }

  getAristocratLevelComp(level: number): Promise<UiComponent | null> {
    return createScreen('AristocratLevelComp', '创建大会员等级图标组件失败', (icon) => icon.showLevel(level))
  }

  getHeadFrameComp(itemId: number, scale: number): Promise<UiComponent | null> {
    return createScreen('HeadFrameComp', '创建头像框组件失败', (frame) => frame.showHeadFrame(itemId, scale))
  }

  getActivityListComp(place: string, layout: unknown, gameId: number): Promise<UiComponent | null> {
    return createScreen('HallActivityListComp', '创建活动列表组件失败', (list) =>
      list.showActivities(place, layout, gameId),
    )
  }

  getDressUpItemUrl(itemId: number): string | null {
    return AppConfigMgr.instance.getDressupConfig()[itemId]?.url || null
  }

  convertGivepkgToRewards(items: GiveItem[]): RewardRecord[] {
    return Utils.givepkgToRewards(items)
  }

  setInfinitePlayReplenishCount(replenishCount: number): boolean {
    return getActivity('InfinitePlay')?.setServerReplenishInfo({ replenishCount }) ?? false
  }

  setGreatRebateData({ loseScore, roomMode, roomId, gameId }: RebateData): void {
    getActivity('GreatRebate')?.initGameModule(loseScore, roomMode, roomId, gameId)
  }

  async exchangeGameRoom(roomMode: number, gameId: number, lastRoomId: number): Promise<number> {
    const roomMgr = await loadScreen('roomMgr')
    const game = gameId || define.GameId
    const roomType = typeOfMode(roomMode)
    const room = await roomMgr.calculateFastStartRoom(theObjectMgr.getGameTreeRoot(), game, {
      limitPlayMethod: true,
      lastPlayMethod: methodOfMode(roomMode),
      lastRoomType: roomType,
      favRoomType: roomType,
      sameRoomFirst: false,
      lastRoomId,
      gameId: game,
      ignoreCurrency: false,
    })
    return (room && roomMgr.getRawRoomInfo(room)?.getId()) || 0
  }

  getVersionInfo(): VersionInfo {
    const configs = AppConfigMgr.instance
    return {
      appVersion: configs.getAppVersion(),
      hotVersion: configs.getResVersion(),
      contentVersion: configs.getContentVersion(),
    }
  }

  /**
   * Opens the customer service and sends it the player's id and name. Before the login, these are the id and name of
   * the player who was logged in last.
   */
  openCustomerService(_options?: unknown): boolean {
    const { customServiceUrl } = AppConfigMgr.instance.getAppConfig()
    if (!customServiceUrl) return false
    const last = lastAccount()
    const query = {
      channel: TOVI.Service.instance().channel(),
      userId: mySelf.UID || last?.uid || '',
      nickname: mySelf.name || last?.name || '',
      appId: define.AppId,
    }
    const text = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    TOVI.Service.instance().openService({ url: `${customServiceUrl}?${text.join('&')}` })
    return true
  }
}
