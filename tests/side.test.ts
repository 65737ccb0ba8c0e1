/*
 * Tests what the hall's bottom bar leads to, the mailbox, the ticket exchange and the settings,
 * and also the window for mini-game hosts. Each test gets a logged-in player from `inTheHall`,
 * together with his account on the server, so that what the screen says can be compared with what
 * is stored. `tap` and `pick` act as the player, `badge` and `column` read what he sees. Server
 * answers are changed with `answerOtherwise` or held up through `world.trouble`, and both affect
 * only what is asked for afterwards.
 */
import { expect, test, vi } from 'vitest'
import { coins, type Grant } from '../server/content/grant'
import { giveItem } from '../server/content/items'
import { sendMail } from '../server/http/mail-routes'
import { lmb_opcodes as lmb } from '../src/net/defs/lmb-opcodes'
import type { UiButton } from '../src/platform/ui/button'
import type { UiList } from '../src/platform/ui/list'
import { salesTo, takeRewards } from './support/buyer'
import { answerOtherwise, tap } from './support/steps'
import { openWorld, type World } from './support/world'

/**
 * Timeout in milliseconds for the tests that run long stretches of the app's time.
 */
const LONG = 60000

/**
 * The account can be read only after the login, when the user's id is known to the back end.
 * `account` is the server's own record, so tests can also change it behind the app's back.
 */
async function inTheHall() {
  const world = await openWorld()
  await world.login()
  await world.run(1000)
  const account = world.server.backend.accounts.get(world.user.id)!
  return { world, account, screen: world.screen, user: world.user }
}

const listOf = ({ screen }: World, name: string) => screen.find(name) as UiList
/**
 * Gives the texts of one child in the order of the rows, so a comparison checks the order as well.
 */
const column = (world: World, list: string, child: string) =>
  listOf(world, list).items.map((row) => row.getChild(child)?.text)

/**
 * Waits a second after the choice, so that the content of the row or tab is there before the next
 * step.
 */
async function pick(world: World, list: string, index: number): Promise<void> {
  await world.screen.pick(list, index)
  await world.run(1000)
}

/** The number on an entry of the hall's bottom bar, or "•" for a dot without a number. */
function badge({ screen }: World, name: string): string {
  // The dot is a state of the button's `tip` controller; the count text is read only when that
  // state is not set.
  const isDot = (screen.find(`listview.${name}.btn`) as UiButton).getController('tip')?.selectedIndex === 1
  return isDot ? '•' : screen.text(`listview.${name}.btn.txt_count`)
}

test(
  'letters arrive while the mailbox is open, and each gift is taken once',
  async () => {
    const { world, screen, account, user } = await inTheHall()
    // Dated by the world's clock, which the app runs on as well.
    const post = async (title: string, gives: Grant[], body = '') => {
      sendMail(account, { title, body, gives, time: world.clock.now() })
      await world.run(500)
    }
    const before = user.profile.beans
    // A new player already has one letter, the welcome.
    expect(badge(world, 'Message')).toBe('1')
    await post('银蛋补偿', [coins(100)])
    expect(badge(world, 'Message')).toBe('2')
    await tap(world, 'listview.Message.btn')
    // Forty lines, so that the text is longer than its window and the drag below has something to
    // scroll.
    await post('公告', [], '很长\n'.repeat(40))
    // The newest letter comes first. The title posted as "银蛋补偿" appears as "金币补偿", because the app
    // replaces the word for the currency.
    expect(column(world, 'mail_list', 'title_text')).toEqual(['公告', '金币补偿', '欢迎来到翻簇'])

    await pick(world, 'mail_list', 0)
    world.app.driver.drag(listOf(world, 'content_bg'), 0, -100)
    expect(listOf(world, 'content_bg').scrollY).toBeGreaterThan(50)
    await tap(world, 'receive_btn')
    // The notice has no gift: the button opens no reward window, and the two letters with gifts
    // are still counted.
    expect([screen.shown.at(-1), badge(world, 'Message')]).toEqual(['MessageMainComp', '2'])

    // Two taps at the same moment must take the gift only once.
    await pick(world, 'mail_list', 1)
    // Emits the clicks directly, with no time between them, so the second comes before the server
    // can have answered the first.
    for (const _ of [1, 2]) screen.find('receive_btn')!.emit('click')
    await world.run(1000)
    // The second click must not bring up an error message either.
    expect(screen.toast).toBe('')
    await takeRewards(world)
    expect([screen.shown.at(-1), user.profile.beans - before]).toEqual(['MessageMainComp', 100])

    await pick(world, 'mail_list', 2)
    await tap(world, 'btn_close')
    // All letters are read now, but the welcome gift is not taken: the number gives way to a dot.
    expect(badge(world, 'Message')).toBe('•')
    await tap(world, 'delete_btn')
    // Nothing may be deleted before the player has answered the question.
    expect([screen.message, account.goods.mails.length]).toEqual([expect.stringContaining('附件未领取'), 3])
    await tap(world, 'btn_agree')
    // Even after he agrees, the letter with the untaken gift stays; the other two go.
    expect([column(world, 'mail_list', 'title_text'), screen.toast]).toEqual([
      ['欢迎来到翻簇'],
      '附件未领取的邮件已保留',
    ])

    const nothing = { mail_title: null, mail_body: null, create_time: null, expire_time: null }
    // `nothing` is spread last, so its nulls replace the title, text and times of each letter,
    // while the gifts stay as they are.
    answerOtherwise(world, /mail\?/, (mails: object[]) => mails.map((mail) => ({ ...mail, ...nothing })))
    await post('再来一份', [coins(5)])
    // A missing text must come out empty and not as the word "null".
    expect(column(world, 'mail_list', 'content_text')).toEqual(['', ''])
    await tap(world, 'receive_btn')
    await takeRewards(world)
    await tap(world, 'receive_btn')
    // One tap took both remaining gifts: 100 from before, 5 from the new letter and 20,000 from
    // the welcome make 20,105. The second tap finds nothing left and says so.
    expect([screen.toast, user.profile.beans - before, badge(world, 'Message')]).toEqual([
      '您没有奖励可以领取',
      20105,
      '',
    ])
    await tap(world, 'delete_btn')
    expect(screen.text('empty')).toEqual('暂无邮件')
  },
  LONG,
)

test(
  'a mailbox that fails to load, or whose gift was taken on another device, says so and recovers',
  async () => {
    const { world, screen, account, user } = await inTheHall()
    const before = user.profile.beans
    // Affects only the requests for mail, so the rest of the hall goes on working.
    world.trouble = ({ url }) => (url.includes('/user/mail') ? 'drop' : undefined)
    await tap(world, 'listview.Message.btn')
    expect(screen.isCovered).toBe(true)
    // The cover has to give way to a message within 11 seconds.
    await world.clock.until(() => screen.toast === '邮件加载失败，请稍后重试', 11000)
    world.trouble = null
    // The app must load the letters by itself once the trouble is over; nothing is tapped in
    // between.
    await world.run(3000)

    await pick(world, 'mail_list', 0)
    // Changed only on the server, so the app still offers the gift and learns the truth from the
    // refusal.
    account.goods.mails[0]!.isTaken = true
    await tap(world, 'receive_btn')
    // After the refusal the button turns into a plain confirmation, and no coins are added.
    expect([screen.toast, screen.text('receive_btn'), user.profile.beans]).toEqual(['领取失败，请重试', '确定', before])
    await tap(world, 'receive_btn')
    expect([screen.shown.at(-1), badge(world, 'Message')]).toEqual(['MessageMainComp', ''])
  },
  LONG,
)

test('letters whose gifts the server has not given are not deleted without a question', async () => {
  const { world, screen } = await inTheHall()
  await tap(world, 'listview.Message.btn')
  // From here on the letters claim that their gifts are not acquired, whatever the server has
  // really done. The app must go by this answer when it decides whether to ask.
  answerOtherwise(world, /mail\?/, (mails: { attachment: object }[]) =>
    mails.map((mail) => ({ ...mail, attachment: { ...mail.attachment, acquired: false } })),
  )
  await tap(world, 'receive_btn')
  await takeRewards(world)
  await tap(world, 'delete_btn')
  expect(screen.message).toContain('附件未领取')
})

test('a gift or prize that the game has no picture for is confirmed in words', async () => {
  const { world, screen, user } = await inTheHall()
  // A gift type that the app doesn't know, used for the letter and again for the prize.
  const unknown = { give_item_type: 99, give_item_param1: 1 }
  answerOtherwise(world, /mail\?/, (mails: { attachment: object }[]) =>
    mails.map((mail) => ({ ...mail, attachment: { ...mail.attachment, giftpkg: { items: [unknown] } } })),
  )
  await tap(world, 'listview.Message.btn')
  await pick(world, 'mail_list', 0)
  await tap(world, 'receive_btn')
  expect(screen.toast).toBe('奖励领取成功！')
  await tap(world, 'btn_close')

  const { mallItem } = await import('../src/hall/common/purchase')
  // Changes the app's own entry for the prize, so that no known reward can be derived from it
  // either.
  Object.assign(mallItem(185201)!, { givepkg: [], itemType: 99 })
  // The pattern ends after the number, so it matches the address of a single item and not longer
  // ones.
  answerOtherwise(world, /mall_item\/\d+$/, (sale: object) => ({ ...sale, givepkg_items: [unknown] }))
  await tap(world, 'listview.Exchange.btn')
  user.change({ tickets: 200 })
  await world.settle()
  world.app.driver.press(listOf(world, 'award_list').items[0]!.getChild('btn'))
  await world.run(1000)
  await tap(world, 'btn_agree')
  // The prize costs 100 of the 200 tickets, and a message must stand in for the reward window.
  expect([screen.toast, user.profile.tickets]).toEqual(['兑换成功', 100])
})

test(
  'tickets buy prizes, which the records then show',
  async () => {
    const { world, screen, user } = await inTheHall()
    // 1 for a card with a red dot, 0 for one without.
    const dots = () => listOf(world, 'award_list').items.map((card) => Number(card.getChild('redtip')?.visible))
    const choose = async (index: number) => {
      world.app.driver.press(listOf(world, 'award_list').items[index]!.getChild('btn'))
      await world.run(1000)
    }
    world.trouble = ({ url }) => (url.includes('mall_sale_log') ? 'cut' : undefined)
    await tap(world, 'listview.Exchange.btn')
    await pick(world, 'list_switch', 1)
    expect(screen.text('record_comp.empty')).toBe('记录加载失败')
    let asked = 0
    // `void` makes the function return undefined, so the requests pass untouched and are merely
    // counted. It also replaces the failure set before.
    world.trouble = ({ url, kind }) => void (kind === 'request' && url.includes('mall_sale_log') && asked++)
    await pick(world, 'list_switch', 0)
    user.change({ tickets: 200 })
    await world.settle()
    // With 200 tickets three of the six cards carry a dot.
    expect(dots()).toEqual([1, 0, 1, 1, 0, 0])
    for (const tab of [1, 0, 1]) await pick(world, 'list_switch', tab)
    // The records are opened twice here but requested once: after a failure the app asks again,
    // after a success it keeps the answer.
    expect([asked, screen.text('record_comp.empty')]).toEqual([1, '暂无兑换记录'])

    await pick(world, 'list_switch', 0)
    await choose(1)
    expect(screen.toast).toBe('奖券不足')
    // Chosen and then closed again, which must not cost any tickets.
    await choose(2)
    await tap(world, 'bg.btn_close')
    await choose(0)
    expect(screen.message).toBe('是否消耗100奖券兑换20万金币?')
    await tap(world, 'btn_agree')
    await takeRewards(world)
    // The range keeps the ticket prizes and drops other sales, such as those that the app claims
    // by itself.
    expect(salesTo(world, user.id).filter((id) => id > 185200 && id < 185300)).toEqual([185201])
    // The prize adds 20万 coins to reach 26万, and 200 - 100 leaves 100 tickets, which is enough for
    // the first card only.
    expect([column(world, 'wealth_list', 'title'), dots()]).toEqual([
      ['26万', '100'],
      [1, 0, 0, 0, 0, 0],
    ])
    // The list was loaded while it was empty, so the new purchase must find its way into it.
    await pick(world, 'list_switch', 1)
    expect(['txt_name', 'txt_examine'].map((name) => column(world, 'record_list', name))).toEqual([
      ['20万金币'],
      ['发货成功'],
    ])
    await tap(world, 'btn_close')
    expect(badge(world, 'Exchange')).toEqual('•')
  },
  LONG,
)

test(
  'red-packet tickets are exchanged silently, once in a run of the app and only if a prize is configured',
  async () => {
    const { world, screen, user } = await inTheHall()
    const PRIZE = 185203
    // Logs out and in again within the same run of the app. The prize is set after the login;
    // without an argument it is undefined, as if none were configured. The 4 seconds give the app
    // time to exchange.
    const comeBack = async (mallId?: number) => {
      await world.logout()
      await world.login()
      Object.assign(world.app.configMgr.getConfig<object>('global')!, { ticketExchangeMallId: mallId })
      await world.run(4000)
      // One number for each sale of the prize, so [2] means a single sale of two pieces, while two
      // sales of one would give [1, 1].
      return world.server.backend.accounts
        .get(user.id)!
        .goods.sales.flatMap((sale) => (sale.itemId === PRIZE ? sale.count : []))
    }
    user.change({ tickets: 1000 })
    giveItem(user, 20205, 2, 0)
    // The calls run one after the other. Without a prize nothing happens, then both tickets go in
    // one sale, and the third login adds no other.
    expect([await comeBack(), await comeBack(PRIZE), await comeBack(PRIZE)]).toEqual([[], [2], [2]])
    // Silently means that neither a window nor a message is left on the screen.
    expect([screen.shown, screen.toast]).toEqual([['HallMainComp'], ''])
  },
  LONG,
)

test(
  'settings take effect at once and are kept, and their window leads to the account',
  async () => {
    // `screen` is not taken here, because the app is closed and opened again halfway through the
    // test.
    const { world, user } = await inTheHall()
    const isOn = (name: string) => (world.screen.find(name) as UiButton).selected
    await tap(world, 'listview.Setting.btn')
    expect([user.profile.gender, world.app.audio.isMusicPlaying()]).toEqual([2, true])
    await tap(world, 'checkbox_male')
    // The chosen box must not react to a touch, or the player could end up with neither of the two
    // selected.
    await expect(world.screen.press('checkbox_male')).rejects.toThrow("can't be touched")
    await tap(world, 'check_music')
    expect([isOn('checkbox_male'), isOn('checkbox_female'), world.app.audio.isMusicPlaying()]).toEqual([
      true,
      false,
      false,
    ])
    await tap(world, 'close_game_btn')
    await tap(world, 'btn_agree')
    expect(world.isClosed).toBe(true)

    await world.open()
    await world.login()
    await world.run(1000)
    const { screen, app } = world
    // Must be switched off before the window opens, which then leaves out the button for the
    // online service.
    app.configMgr.appSwitch.customservice = false
    await tap(world, 'listview.Setting.btn')
    // The choices made before the app was closed are back, and the sound effects, which were not
    // touched, are still on.
    expect(['checkbox_male', 'check_music', 'check_effect'].map(isOn)).toEqual([true, false, true])
    expect([app.audio.isMusicPlaying(), screen.find('online_service_btn')]).toEqual([false, null])
    await pick(world, 'list_switch', 1)
    await tap(world, 'parent_custody_btn')
    expect(screen.page?.url).toMatch('children-privacy')
    screen.page?.close()
    await pick(world, 'list_switch', 0)
    // Changed right before the player leaves, to check that the new value still reaches the
    // server.
    await tap(world, 'checkbox_female')
    await tap(world, 'switch_account_btn')
    await world.clock.until(() => world.place === 'login')
    expect(user.profile.gender).toBe(2)

    await world.login()
    await world.run(1000)
    await tap(world, 'listview.Setting.btn')
    await tap(world, 'btn_userCenter')
    expect(screen.shown.at(-1)).toBe('ToviUserComp')
    // Ends the player's connection with the notice of a login elsewhere, while the account window
    // lies over the settings.
    world.server.backend.lobby.visitor(user.id)!.line.retire(lmb.LMB_MDM_USER, lmb.LMB_SUB_R_USER_LOGINOTHERWHERE)
    await world.run(2000)
    expect([screen.shown.at(-1), screen.message]).toEqual(['AlertComp', '您的账号在其他地方登录'])
    await tap(world, 'btn_agree')
    // Confirming the message must also clear away the windows that were open below it.
    expect(screen.shown.includes('SettingMainComp')).toEqual(false)
  },
  LONG,
)

test(
  'a mini-game host is asked for name and picture until the player agrees',
  async () => {
    const { world, screen, user } = await inTheHall()
    const { MiniSettingComp } = await import('../src/hall/mini/mini-setting-comp')
    const { UserInfoSyncHelper } = await import('../src/framework/ui/user-info-sync-helper')
    const service = (await import('../src/sdk/core/service')).TOVI.Service.instance()
    // The spy still calls the real method and records the arguments. Tests can thus call the
    // stored callbacks themselves and play the host's answer.
    const placed = vi.spyOn(service, 'updateUserInfo').mock
    // Cleared, so that calls from before this point don't count.
    const removed = vi.spyOn(service, 'destroyUserInfoButton').mockClear()
    const open = async () => {
      MiniSettingComp.mountToRoot(false, { isModal: true })
      await world.run(1000)
    }
    await open()
    // Without support from the host there is no button, and the host isn't asked.
    expect([screen.find('wx_sync_btn'), placed.calls.length]).toEqual([null, 0])
    await tap(world, 'btn_close')
    // The button is removed on closing even though none was placed.
    expect(removed).toHaveBeenCalledOnce()

    vi.spyOn(UserInfoSyncHelper, 'isSupported').mockReturnValue(true)
    await open()
    // The second argument holds the callbacks. After the refusal the app must ask again, which
    // gives the second call used below.
    placed.calls[0]![1]?.fail?.(1, 'refused')
    await world.run(100)
    placed.calls[1]![1]?.success?.()
    user.change({ nickname: '月下听竹' })
    await world.run(500)
    expect([screen.toast, screen.find('wx_sync_btn'), screen.text('user_name_text')]).toEqual([
      '同步成功',
      null,
      '月下听竹',
    ])
    // Once the player has agreed, the host must not be asked a third time.
    expect(placed.calls.length).toEqual(2)
  },
  LONG,
)
