/*
 * Offers the mailbox through an entry with a red tip. The letters are fetched at preload, so the
 * tip can count them before the window is opened. A new-letter event makes the tip count again
 * from the letters that `mailMgr` holds.
 */
import { EVT } from '../../framework/core/evt'
import { mvc } from '../../net/core/mvc'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { MessageMainComp } from './message-main-comp'
import { MessageModule, tellOfChange } from './message-module'

export const MessageEntry = entryOf('Message', '邮件', 'ui://activities/message_btn')

export class MessageActivity extends WindowActivity {
  protected readonly Window = MessageMainComp
  protected override readonly Entry = MessageEntry
  protected override readonly redTip = MessageModule.redTip

  override preload(): void {
    mvc.on(EVT.RecvNewLetter, tellOfChange, this)
    MessageModule.fetch()
  }

  protected override refreshRedTip(): void {
    MessageModule.refreshRedTip()
  }
}
