/*
 * Lists the valid letters and offers to claim or delete them all at once. The list is drawn in
 * `showMails` alone, first from the known letters and then whenever MessageModule announces a
 * change. Fetching, claiming and deleting therefore don't pass letters back to the window; they
 * change what `mailMgr` holds, and the event brings the window up to date.
 */
import { serverTime } from '../../framework/core/server-time'
import type { Mail } from '../../framework/managers/mail-mgr'
import { askThen, toast, withWaiting } from '../../framework/ui/tell'
import { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { UiText } from '../../platform/ui/text'
import { UIEvents } from '../../shell/common/ui-events'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { openWindow } from '../shared/window-activity'
import { dateOf, daysLeft, holdsGifts, previewOf, titleOf } from './letters'
import { MessageDetialMainComp } from './message-detial-main-comp'
import { MessageModule } from './message-module'

/**
 * The question that the player must answer before he deletes letters whose rewards he hasn't claimed. Some servers keep
 * such letters, others delete them too.
 */
const GIFTS_AT_STAKE = '还有附件未领取，删除后可能无法找回。\n是否全部删除？'

const hasGifts = (): boolean => MessageModule.getFilteredMails().some(holdsGifts)

/** The player's mailbox. It shows the letters that are already known while it asks the server for the current list. */
export class MessageMainComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actMessage')
  static readonly MAIN_PACK = 'actMessage'

  private readonly ui = this.parts({ mail_list: UiList, delete_btn: UiButton, receive_btn: UiButton, empty: UiText })

  protected override bindUi(): void {
    this.ui.delete_btn.onClick(() => {
      // The window may have been closed while the question was open, so it is checked before
      // anything is deleted.
      if (hasGifts()) askThen(GIFTS_AT_STAKE, () => this.isAlive && this.deleteAll())
      else this.deleteAll()
    })
    this.ui.receive_btn.onClick(() => {
      if (hasGifts()) MessageModule.getAllAttachments()
      else toast('您没有奖励可以领取')
    })
  }

  protected override registEvents(): void {
    // Other red tips may be named in the same event, so the list is redrawn only if this one is
    // among them.
    this.listen(UIEvents.REDTIP_STATUS_UPDATE, (names: string[]) => names.includes('Message') && this.showMails())
  }

  protected override onUiLoad(): void {
    this.showMails()
    this.fetch()
  }

  private async fetch(): Promise<void> {
    const hasCome = await withWaiting(MessageModule.fetch())
    if (!this.isAlive) return
    // The rows were already redrawn by the event that a successful fetch sends. What remains is
    // the text for an empty list, which must tell an empty mailbox from a failed request.
    this.ui.empty.text = hasCome ? '暂无邮件' : '邮件加载失败'
    if (!hasCome) toast('邮件加载失败，请稍后重试')
  }

  private async deleteAll(): Promise<void> {
    // False also when another change is still running or the player has changed, so no second
    // message is needed here.
    if (!(await MessageModule.deleteAll())) return
    await this.fetch()
    // Asked after the new list was requested, because that list shows which letters the server has
    // kept.
    if (hasGifts()) toast('附件未领取的邮件已保留')
  }

  private showMails(): void {
    const mails = MessageModule.getFilteredMails()
    this.setPage('have', mails.length > 0 ? 1 : 0)
    this.ui.mail_list.fill(mails, fillRow)
  }
}

function fillRow(row: UiComponent, mail: Mail): void {
  // `serverTime` counts seconds, whereas `daysLeft` expects milliseconds.
  const days = daysLeft(mail, serverTime * 1000)
  const end = row.getChild<UiText>('deltime_time')!
  // A letter that never expires has null days, so its label is hidden; 0 days, the last day, is
  // still shown.
  end.setVar('day', days ?? 0).visible = days !== null
  row.setText('title_text', titleOf(mail))
  row.setText('content_text', previewOf(mail))
  row.setText('time_text', dateOf(mail))
  row.setPage('is_read', mail.readed ? 1 : 0)
  row.setPage('is_reward', holdsGifts(mail) ? 0 : 1)
  row.setClick(() => openWindow(MessageDetialMainComp, { mail }))
}
