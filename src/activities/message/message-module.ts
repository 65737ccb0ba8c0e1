import { inTime } from '../../framework/core/in-time'
import { logger } from '../../framework/core/logger'
import { serverTime } from '../../framework/core/server-time'
import { type Mail, mailMgr } from '../../framework/managers/mail-mgr'
import { mySelf } from '../../framework/managers/my-self'
import type { GrantedItem } from '../../framework/services/give-items'
import { AppEmbedModule, type RewardRecord } from '../../framework/ui/app-embed-module'
import { tellFailure, toast, withWaiting } from '../../framework/ui/tell'
import { mvc } from '../../net/core/mvc'
import { createRedTip } from '../../shell/common/red-tip'
import { mGivePkgToRewards } from '../../shell/common/rewards'
import { UIEvents } from '../../shell/common/ui-events'
import { holdsGifts, isValid, itemsOf } from './letters'

const FETCH_TIMEOUT_MS = 10000
const GRANTED = '奖励领取成功！'

let isBusy = false

export const rewardsOf = (items: readonly GrantedItem[]): RewardRecord[] =>
  mGivePkgToRewards(items.map((item) => ({ give_item_count: item.give_count, ...item })))

/**
 * Reads, claims and deletes the player's letters, which `mailMgr` keeps. No method rejects, and the windows are told of
 * every change.
 */
export const MessageModule = {
  redTip: createRedTip(0),

  getFilteredMails: (): Mail[] => mailMgr.mails.filter((mail) => isValid(mail, serverTime * 1000)),

  refreshRedTip(): void {
    const mails = this.getFilteredMails()
    const unread = mails.filter((mail) => !mail.readed).length
    if (unread > 0) this.redTip.showNumTip(unread)
    else this.redTip.showRedPointIf(mails.some(holdsGifts))
  },

  /**
   * Asks the server for the letters. False if the letters don't come in time. Letters that come later are still used.
   */
  async fetch(): Promise<boolean> {
    try {
      await inTime(FETCH_TIMEOUT_MS, '[MessageModule] 邮件列表请求超时', mailMgr.fetch().then(tellOfChange))
      return true
    } catch (reason) {
      logger.warn('[MessageModule] 获取邮件列表失败', reason)
      return false
    }
  },

  read(mailId: number): void {
    mailMgr.read(mailId).then(tellOfChange, (reason) => logger.warn('[MessageModule] 标记已读失败', reason))
  },

  getAttachment: (mail: Mail): Promise<boolean> =>
    change(mailMgr.getAttachment.bind(mailMgr, mail.mail_id), '领取失败，请重试', () => {
      const rewards = rewardsOf(itemsOf(mail))
      if (rewards.length > 0) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene: '邮件附件奖励' })
      else toast(GRANTED)
    }),

  getAllAttachments: (): Promise<boolean> =>
    change(mailMgr.getAllAttachments.bind(mailMgr), '领取失败，请重试', (answer) => {
      const packs = answer?.list ?? []
      const rewards = rewardsOf(packs.flatMap((pack) => pack.givepkg_items ?? []))
      toast(packs.length > 0 ? GRANTED : '没有新的奖励可领')
      if (packs.length > 0) AppEmbedModule.instance.showReciveRewardsComp(rewards, { fromScene: '邮件附件一键奖励' })
      // The server may have given only some of the rewards. The new list shows which letters still hold rewards, so
      // that the player is warned before he deletes these letters.
      MessageModule.fetch()
    }),

  deleteAll: (): Promise<boolean> => change(mailMgr.deleteAll.bind(mailMgr), '删除失败，请重试'),
}

export function tellOfChange(): void {
  MessageModule.refreshRedTip()
  mvc.send(UIEvents.REDTIP_STATUS_UPDATE, ['Message'])
}

/**
 * Sends a request that changes letters, unless another such request is still running. Returns true if the request
 * succeeds and the same player is still logged in.
 */
async function change<T>(request: () => Promise<T>, failure: string, show?: (answer: T) => void): Promise<boolean> {
  if (isBusy) return false
  const player = mySelf.UID
  isBusy = true
  try {
    const answer = await withWaiting(request())
    if (mySelf.UID !== player) return false
    show?.(answer)
    tellOfChange()
    return true
  } catch (reason) {
    logger.warn(`[MessageModule] ${failure}`, reason)
    if (mySelf.UID !== player) return false
    tellFailure(reason, failure)
    // The letters may have been changed on another device, so the list is asked for again.
    MessageModule.fetch()
    return false
  } finally {
    isBusy = false
  }
}
