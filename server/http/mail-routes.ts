/*
 * Runs a player's mailbox: `sendMail` puts letters in, and the routes list, read and delete them
 * and hand out their gifts. The letters live in `account.goods.mails`, newest first. The routes
 * see them only through `mailsOf`, which hides expired ones, so an expired letter can be neither
 * read nor emptied. Code that changes a letter or the list has to call `countMail` afterwards, or
 * the unread number goes stale.
 */
import { DAY, dateText } from '../../src/sdk/http/calendar'
import type { Account } from '../accounts'
import { type PlayerCall, type Routes, wholeOf } from './call'
import { give, tellGifts } from './gifts'
import type { Mail } from './goods'
import { CODE, Refusal } from './refusal'

const MAIL_KEPT = 30 * DAY

/** Updates the number of unread letters, which the lobby sends to the app. */
const countMail = ({ user, goods }: Account) => user.changeMail(goods.mails.filter((mail) => !mail.isRead).length, 0)

export function sendMail(account: Account, mail: Pick<Mail, 'title' | 'body' | 'gives' | 'time'>): void {
  const { mails } = account.goods
  // One more than the highest id in the box: ids 3 and 7 give 8, and an empty box gives 1 because
  // of the leading 0.
  const id = Math.max(0, ...mails.map((each) => each.id)) + 1
  mails.unshift({ ...mail, id, isRead: false, isTaken: false })
  countMail(account)
  account.user.receiveLetter(id, mail.title)
}

const tellMail = ({ id, title, body, time, isRead, gives, isTaken }: Mail) => ({
  mail_id: id,
  mail_title: title,
  mail_body: body,
  readed: isRead,
  deleted: false,
  create_time: dateText(time),
  expire_time: dateText(time + MAIL_KEPT),
  ...(gives.length > 0 && { attachment: { acquired: isTaken, giftpkg: { items: tellGifts(gives).givepkg_items } } }),
})

const mailsOf = ({ account, now }: PlayerCall) => account.goods.mails.filter(({ time }) => time + MAIL_KEPT > now)

function mailOf(call: PlayerCall): Mail {
  const mail = mailsOf(call).find(({ id }) => id === wholeOf(call.path.id))
  if (!mail) throw new Refusal(CODE.notFound, '邮件不存在')
  return mail
}

/**
 * Doesn't check for a gift itself. Callers must pass only letters that satisfy `holdsGift`, or the
 * same gift is given twice.
 */
function takeAttachment({ account, world, now }: PlayerCall, mail: Mail) {
  mail.isTaken = true
  mail.isRead = true
  return tellGifts(give(account, mail.gives, now, world.around.random))
}

const holdsGift = (mail: Mail) => !mail.isTaken && mail.gives.length > 0

export const mailRoutes: Routes<PlayerCall> = {
  'GET /user/mail': (call) => mailsOf(call).map(tellMail),
  // Letters that still hold a gift aren't deleted.
  'DELETE /user/mail': (call) => {
    // Starts from `mailsOf`, so an expired letter goes even if its gift was never taken.
    call.account.goods.mails = mailsOf(call).filter(holdsGift)
    countMail(call.account)
    return {}
  },
  'PUT /user/mail/{id}': (call) => {
    mailOf(call).isRead = true
    countMail(call.account)
    return {}
  },
  'PUT /user/mail/{id}/attachment': (call) => {
    const mail = mailOf(call)
    if (!holdsGift(mail)) throw new Refusal(CODE.refused, '附件已领取')
    const gifts = takeAttachment(call, mail)
    countMail(call.account)
    return gifts
  },
  'PUT /user/mail/attachment': (call) => {
    const list = mailsOf(call)
      .filter(holdsGift)
      .map((mail) => takeAttachment(call, mail))
    countMail(call.account)
    return { list }
  },
}
