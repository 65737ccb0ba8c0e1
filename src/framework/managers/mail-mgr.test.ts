/*
 * Checks how `MailManager` keeps its letters and its unread count in step with the answers of a
 * simulated server. Each test starts with the four letters already fetched. `world.settle` waits
 * for a request and hands back its result or, if it was rejected, the reason, so refusals are
 * compared as plain values.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { EVT } from '../core/evt'
import { MailManager } from './mail-mgr'
import { apiWorld } from './test-api'

/**
 * A function, so that each fetch gets new objects and no test sees letters that another has
 * changed. Letters 2, 3 and 4 are unread; 1 and 2 have an attachment to take.
 */
const mails = () => [
  { mail_id: 1, readed: true, attachment: { acquired: false } },
  { mail_id: 2, readed: false, attachment: { acquired: false } },
  { mail_id: 3, readed: false },
  { mail_id: 4, readed: false, attachment: { acquired: true } },
]
let world: Awaited<ReturnType<typeof apiWorld>>
let mailMgr: MailManager

beforeEach(async () => {
  vi.spyOn(console, 'debug').mockImplementation(() => {})
  world = await apiWorld({
    'GET /user/mail': () => ({ data: mails() }),
    'PUT /user/mail/2': () => ({ data: {} }),
    'PUT /user/mail/2/attachment': () => ({}),
    'PUT /user/mail/attachment': () => ({ data: { list: [] } }),
    'DELETE /user/mail': () => ({}),
  })
  mailMgr = new MailManager()
  await world.settle(mailMgr.fetch())
})

test('reads and takes, and counts what is unread', async () => {
  expect([mailMgr.mails.length, mailMgr.unReadCnt, mailMgr.aquirable]).toEqual([4, 3, true])
  // A second tap before the answer counts no second letter.
  await world.settle(Promise.all([mailMgr.read(2), mailMgr.read(2)]))
  // Both calls pass the check, because `readed` changes only after the answer. The second answer
  // finds the letter read already, so the count goes from 3 to 2, not to 1.
  expect([mailMgr.getMail(2)?.readed, mailMgr.unReadCnt]).toEqual([true, 2])
  await world.settle(mailMgr.getAttachment(2))
  expect(mailMgr.getMail(2)?.attachment?.acquired).toBe(true)
  await world.settle(mailMgr.deleteAll())
  expect([mailMgr.mails, mailMgr.unReadCnt]).toEqual([[], 0])
})

test('taking everything reads the letters that held something', async () => {
  expect(await world.settle(mailMgr.getAllAttachments())).toEqual({ list: [] })
  // Letter 1 was read before and letter 2 was not, so the count drops by one, from 3 to 2. Letter
  // 3 holds nothing and stays unread.
  expect([mailMgr.aquirable, mailMgr.unReadCnt, mailMgr.getMail(3)?.readed]).toEqual([false, 2, false])
  expect(await world.settle(mailMgr.getAllAttachments())).toBe('无可领取附件')
})

test('what makes no sense is refused without asking, what the server refuses in its words', async () => {
  const asked = world.asked.length
  expect(await world.settle(mailMgr.read(1))).toBe('邮件状态异常')
  expect(await world.settle(mailMgr.getAttachment(4))).toBe('邮件状态异常')
  expect(world.asked.length).toBe(asked)
  // Letter 3 is unread and passes the manager's own check, but the world has no answer set up for
  // it and refuses. The letter is marked only after a good answer, so the count stays 3.
  expect(await world.settle(mailMgr.read(3))).toBe('不行')
  expect(mailMgr.unReadCnt).toBe(3)
})

test('an answer that comes after the logout is not for the next player', async () => {
  // `fetch` takes hold of the current box before it waits. The logout puts a new box in its place,
  // and the late letters land in the old one.
  const late = mailMgr.fetch()
  mvc.send(EVT.LoginOut)
  await world.settle(late)
  expect([mailMgr.mails, mailMgr.unReadCnt]).toEqual([[], 0])
})
