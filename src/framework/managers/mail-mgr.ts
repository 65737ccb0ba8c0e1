import { mvc } from '../../net/core/mvc'
import { mailAttachment, mailAttachmentAll, mailDelAll, mailList, mailRead } from '../../sdk/http/endpoints'
import { ask } from '../core/ask'
import { EVT } from '../core/evt'
import { claim, granted } from '../services/claim'
import type { GrantedItem } from '../services/give-items'

export interface Mail {
  mail_id: number
  mail_title?: string
  mail_body?: string
  create_time?: string
  expire_time?: string
  readed: boolean
  deleted?: boolean
  attachment?: { acquired: boolean; giftpkg?: { items?: GrantedItem[] } } | null
}

/** The answer to `getAllAttachments`, with one entry for each letter that had an attachment. */
type TakenGifts = { list?: { givepkg_items?: GrantedItem[] }[] }

const isAcquirable = (mail: Mail): boolean => !!mail.attachment && !mail.attachment.acquired

/**
 * The player's letters. A request that fails rejects with a text for the player. If the server may have carried out the
 * request although no answer came, the request rejects with an `Ending` instead.
 */
export class MailManager {
  /**
   * The letters, and how many of them are unread. A logout replaces this object, so that a late answer doesn't change
   * the letters of the next player.
   */
  private box = { mails: [] as Mail[], unread: 0 }

  constructor() {
    mvc.on(EVT.LoginOut, () => (this.box = { mails: [], unread: 0 }), this)
  }

  get mails(): Mail[] {
    return this.box.mails
  }
  get unReadCnt(): number {
    return this.box.unread
  }
  setUnReadCnt(count: number): void {
    this.box.unread = count
  }
  /** Whether any letter has an attachment that can be taken. */
  get aquirable(): boolean {
    return this.mails.some(isAcquirable)
  }

  getMail(id: number): Mail | null {
    return this.mails.find((mail) => mail.mail_id === id) ?? null
  }

  async fetch(): Promise<Mail[]> {
    const { box } = this
    box.mails = await ask<Mail[]>((hear) => mailList({ is_mall_mail: true }, hear), { needsData: true })
    box.unread = box.mails.filter((mail) => !mail.readed).length
    return box.mails
  }

  async read(id: number): Promise<unknown> {
    const { box } = this
    const mail = this.getMail(id)
    if (!mail || mail.readed) throw '邮件状态异常'
    const data = await ask((hear) => mailRead({ mailId: id }, hear), { needsData: true })
    markRead(box, current(box, mail))
    return data
  }

  async getAttachment(id: number): Promise<unknown> {
    const { box } = this
    const mail = this.getMail(id)
    if (!mail?.attachment || mail.attachment.acquired) throw '邮件状态异常'
    const look = () => this.lookFor([mail])
    const data = granted(await claim(`mail ${id}`, (hear) => mailAttachment({ mailId: id }, hear), look))
    const { attachment } = current(box, mail)
    if (attachment) attachment.acquired = true
    return data
  }

  async getAllAttachments(): Promise<TakenGifts | undefined> {
    const { box } = this
    if (box.mails.length === 0) throw '无邮件'
    if (!this.aquirable) throw '无可领取附件'
    const wanted = box.mails.filter(isAcquirable)
    const look = () => this.lookFor(wanted)
    const data = granted<TakenGifts | undefined>(await claim('all mails', (hear) => mailAttachmentAll({}, hear), look))
    for (const mail of wanted.map((each) => current(box, each))) {
      if (mail.attachment) mail.attachment.acquired = true
      markRead(box, mail)
    }
    return data
  }

  /**
   * Called when an answer to `getAttachment` or `getAllAttachments` was lost. Fetches the letters again to see which
   * attachments of `mails` the server has handed out, and returns them in the form of the answer to
   * `getAllAttachments`; null if there are none.
   */
  private async lookFor(mails: readonly Mail[]): Promise<TakenGifts | null> {
    await this.fetch()
    const taken = mails.filter(({ mail_id }) => this.getMail(mail_id)?.attachment?.acquired)
    return taken.length > 0 ? { list: taken.map((mail) => ({ givepkg_items: mail.attachment?.giftpkg?.items })) } : null
  }

  async deleteAll(): Promise<unknown> {
    const { box } = this
    const data = await ask((hear) => mailDelAll({}, hear))
    box.mails = []
    box.unread = 0
    return data
  }
}

/**
 * Finds the letter in `box` again, because a `fetch` may have replaced the object `mail` while an answer was on its
 * way.
 */
const current = (box: { mails: Mail[] }, mail: Mail): Mail =>
  box.mails.find((each) => each.mail_id === mail.mail_id) ?? mail

function markRead(box: { unread: number }, mail: Mail): void {
  if (!mail.readed) box.unread = Math.max(0, box.unread - 1)
  mail.readed = true
}

export const mailMgr = new MailManager()
