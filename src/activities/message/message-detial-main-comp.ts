/*
 * Shows one letter, marks it as read and lets the player claim its rewards. Claiming and reading
 * go through MessageModule, which announces each change by an event; the window answers by drawing
 * the rewards again from the latest record, so it doesn't update itself after a claim.
 */
import { type Mail, mailMgr } from '../../framework/managers/mail-mgr'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { UiText } from '../../platform/ui/text'
import { UIEvents } from '../../shell/common/ui-events'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { fillRewardCell } from '../shared/reward-cell'
import { bodyOf, dateOf, holdsGifts, itemsOf, titleOf } from './letters'
import { MessageModule, rewardsOf } from './message-module'

/** The window with one letter and its rewards. */
export class MessageDetialMainComp extends ActivityWindow<{ mail: Mail }> {
  static readonly PACKS = activityPacks('actMessage')
  static readonly MAIN_PACK = 'actMessage'
  static override readonly MAIN_NAME = 'DetailMain'

  private readonly ui = this.parts({
    'content_bg.page': UiComponent,
    'content_bg.page.text': UiText,
    attachment_list: UiList,
    receive_btn: UiButton,
  })

  /**
   * The letter's record in the latest list. Each fetch of the letters replaces their records, so `createData.mail` may
   * be out of date.
   */
  private get mail(): Mail {
    // The letter may be gone from the latest list, for example after a deletion. The record that
    // the window was opened with then keeps it readable.
    return mailMgr.getMail(this.createData.mail.mail_id) ?? this.createData.mail
  }

  protected override registEvents(): void {
    this.listen(UIEvents.REDTIP_STATUS_UPDATE, this.showAttachment)
    this.ui.receive_btn.onClick(async () => {
      // Without open gifts the button just closes the window. With gifts it closes only after a
      // successful claim, so the player can try again after a failure.
      if (!holdsGifts(this.mail) || (await MessageModule.getAttachment(this.mail))) this.closeWin()
    })
  }

  protected override onUiLoad(): void {
    const { mail } = this
    const { 'content_bg.page': page, 'content_bg.page.text': body } = this.ui
    this.title = titleOf(mail)
    this.setText('time_text', dateOf(mail))
    body.text = bodyOf(mail)
    // The height depends on the text, so it is taken after the text has been set.
    page.height = body.height
    this.showAttachment()
    if (!mail.readed) MessageModule.read(mail.mail_id)
  }

  private showAttachment(): void {
    const { attachment_list, receive_btn } = this.ui
    const rewards = rewardsOf(itemsOf(this.mail))
    const isOpen = holdsGifts(this.mail)
    this.setPage('attachment', rewards.length > 0 ? 'some' : 'none')
    // Rewards that were already claimed stay in the list, but their cells switch to page 1.
    attachment_list.fill(rewards, (cell, reward) => {
      fillRewardCell(cell, reward)
      cell.setPage('is_recive', isOpen ? 0 : 1)
    })
    receive_btn.title = isOpen ? '领取' : '确定'
  }
}
