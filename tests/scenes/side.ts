/*
 * Shows what opens from the side of the hall: mail, exchange and settings. Letters and sales are
 * written straight into the server's account before the window is opened by a tap, so the app
 * finds them when it asks. `letter` and `records` build on the scenes `mailbox` and `exchange`,
 * which also stand alone.
 */
import { coins, item } from '../../server/content/grant'
import { ITEM } from '../../server/content/items'
import { sendMail } from '../../server/http/mail-routes'
import { MiniSettingComp } from '../../src/hall/mini/mini-setting-comp'
import { DAY } from '../../src/sdk/http/calendar'
import { tap } from '../support/steps'
import type { World } from '../support/world'
import type { Scenes } from './scene'

const accountOf = (world: World) => world.server.backend.accounts.get(world.user.id)!

/**
 * The last sentence is repeated twelve times to make a letter that is too long for a short page.
 */
const LONG = `[b]维护时间[/b]：周四[color=#C4291F]凌晨2:00至6:00[/color]。\n${'维护期间无法登录，进行中的对局将被解散，请提前结束对局。'.repeat(12)}`

async function mailbox(world: World): Promise<void> {
  const account = accountOf(world)
  const now = world.clock.now()
  const many = [coins(5000), ...[ITEM.superDouble, ITEM.cardCounter, ITEM.allSign, ITEM.wildCard].map((id) => item(id))]
  sendMail(account, { title: '周末奖励', body: '感谢您的陪伴。', gives: many, time: now - 5 * DAY })
  // Must come before the next letter is sent, while the first entry is still this one.
  Object.assign(account.goods.mails[0]!, { isRead: true, isTaken: true })
  sendMail(account, { title: '维护公告', body: LONG, gives: [], time: now - 3 * DAY })
  sendMail(account, { title: '版本更新'.repeat(8), body: '新增不洗牌玩法，'.repeat(5), gives: [], time: now - DAY })
  await tap(world, 'listview.Message.btn')
}

/**
 * The letters are expected newest first: 0 is from yesterday, 1 the long one, 2 the one already
 * taken. Index 3 is a letter that `mailbox` does not send.
 */
const letter = (index: number) => async (world: World) => {
  await mailbox(world)
  await world.screen.pick('mail_list', index)
}

async function exchange(world: World): Promise<void> {
  world.user.change({ beans: 1285000, tickets: 260 })
  await tap(world, 'listview.Exchange.btn')
}

async function records(world: World, count: number): Promise<void> {
  // Nine records use the item numbers 185201 to 185206 and then start over, and lie 1.3 days
  // apart, so the oldest is 10.4 days back. A `count` of 0 adds none.
  for (let i = 0; i < count; i++)
    accountOf(world).goods.sales.unshift({
      itemId: 185201 + (i % 6),
      count: 1,
      time: world.clock.now() - i * 1.3 * DAY,
    })
  await exchange(world)
  await world.screen.pick('list_switch', 1)
  await world.run(500)
  await tap(world, 'btn_record_help')
}

export default {
  mailbox,
  longLetter: letter(1),
  takenLetter: letter(2),
  letter: letter(3),
  async giftsAtStake(world) {
    await mailbox(world)
    await tap(world, 'delete_btn')
  },
  async noMail(world) {
    // Emptied before the tap, so the window opens without a letter.
    accountOf(world).goods.mails = []
    await tap(world, 'listview.Message.btn')
  },
  exchange,
  // Inside the arrow the name means the function above, not this entry.
  records: (world) => records(world, 9),
  noRecords: (world) => records(world, 0),
  settings: (world) => tap(world, 'listview.Setting.btn'),
  async privacy(world) {
    await tap(world, 'listview.Setting.btn')
    await world.screen.pick('list_switch', 1)
  },
  miniSettings: () => MiniSettingComp.mountToRoot(false, { isModal: true }),
} satisfies Scenes
