/*
 * Drives the user centre of the sdk as a player would: account, phone, payments, deletion and
 * login. inTheCentre logs a player in, opens the centre and returns the screen, the account as the
 * server holds it and a recorder for copied text. The tests then compare what the windows say with
 * what the server has stored. Lost answers and cut requests are brought about through
 * world.trouble, which has to be set back to null before the next request that should pass. The
 * sdk is imported inside functions, when a world is already open; the head of the file takes
 * nothing but types from src.
 */
import { expect, test } from 'vitest'
import type { UiList } from '../src/platform/ui/list'
import type { UiText } from '../src/platform/ui/text'
import { troubleOnce } from './support/steps'
import { openWorld, type World } from './support/world'

/**
 * Positions in label_list, not keys. They have to follow the order in which the centre lists its
 * rows, or a test picks the wrong one.
 */
const [SECURITY, REAL_NAME, ORDERS, AGREEMENTS, SERVICE, DELETION] = [0, 1, 2, 3, 4, 5]
const NEW_PHONE = '13900000009'

async function openCentre(world: World): Promise<void> {
  const { TOVI } = await import('../src/sdk/core/service')
  TOVI.Service.instance().showUserCenterView()
  await world.run(100)
}

async function inTheCentre() {
  const world = await openWorld()
  await world.login()
  await openCentre(world)
  const copied: string[] = []
  // push returns the new length of the array, which is at least 1, so this both records the text
  // and reports success.
  world.app.host.actions.copyText = async (text) => copied.push(text) > 0
  return {
    world,
    screen: world.screen,
    copied,
    account: world.server.backend.accounts.get(world.user.id)!,
    // A function, since the windows change during a test. The prefix keeps out the hall and other
    // windows that do not belong to the centre.
    pages: () => world.screen.shown.filter((name) => name.startsWith('Tovi')),
  }
}

async function back(world: World): Promise<void> {
  world.app.stage.emit('key', 'Escape')
  await world.run(300)
}

test('a player looks at his account, binds another phone and switches the account', async () => {
  const { world, screen, copied, pages, account } = await inTheCentre()
  const { id, profile } = world.user
  expect([screen.text('nick_name_txt'), (screen.find('id_txt') as UiText).shownText]).toEqual([
    profile.nickname,
    `用户编号：${id}`,
  ])
  await screen.press('copy_id_btn')
  expect([copied, screen.toast]).toEqual([[String(id)], '编号已复制'])
  // From here on the host reports that it could not copy, and the player must be told to do it by
  // hand.
  world.app.host.actions.copyText = async () => false
  await screen.press('copy_id_btn')
  expect(screen.toast).toBe('复制失败，请手动复制')
  await screen.pick('label_list', REAL_NAME)
  // An account with a verified name gets no further window: the row shows its state, and the
  // centre is still the single page.
  expect([screen.text('real_name_txt'), pages()]).toEqual(['已实名', ['ToviUserComp']])
  await screen.pick('label_list', SERVICE)
  expect(screen.page?.url).toMatch('customer-service')
  await back(world)
  await screen.pick('label_list', AGREEMENTS)
  await screen.press('parents_care_btn')
  expect(screen.page?.url).toMatch('parental-supervision')
  // The words only label the two steps: the first press closes the web page, the second the window
  // of agreements under it.
  for (const _ of ['web page', 'agreements']) await back(world)

  // Two taps at the same moment must open only one page.
  world.app.driver.press((screen.find('label_list') as UiList).items[SECURITY]!)
  await screen.pick('label_list', SECURITY)
  expect([pages(), screen.text('phone_txt')]).toEqual([['ToviUserComp', 'ToviSecuritySafeComp'], account.phone])
  await screen.press('bind_btn')
  // Ten digits of eleven, which the app has to turn down with a message of its own.
  await screen.type('phone_input_txt', NEW_PHONE.slice(0, 10))
  await screen.press('send_sms_btn')
  expect(screen.toast).toBe('请输入正确的手机号')
  await screen.type('phone_input_txt', NEW_PHONE)
  await screen.press('bind_btn')
  expect(screen.toast).toBe('请输入验证码')
  // A request that fails must not start the countdown, because the player tries again at once and
  // that press has to send a code.
  world.trouble = ({ url }) => (url.includes('sms_code') ? 'cut' : undefined)
  await screen.press('send_sms_btn')
  expect(screen.toast).toBe('发送失败')
  world.trouble = null
  await screen.press('send_sms_btn')
  const code = world.server.lastCode(NEW_PHONE)
  await world.run(3000)
  // Typing the number again 3 seconds later must neither send a second code nor restart the
  // countdown: from 60, 3 seconds leave the expected 57s.
  world.app.driver.type(screen.find('phone_input_txt'), NEW_PHONE, true)
  await world.run(100)
  expect([screen.text('send_sms_btn'), world.server.lastCode(NEW_PHONE)]).toEqual(['57s', code])
  await screen.type('sms_input_txt', '1')
  await screen.press('bind_btn')
  expect(screen.toast).toBe('验证码错误或已过期')
  await screen.type('sms_input_txt', code)
  // The answer is lost, but the server has bound the phone, and the app must find that out.
  troubleOnce(world, ({ kind, url }) => kind === 'reply' && url.includes('phone_num'), 'cut')
  await screen.press('bind_btn')
  expect([screen.toast, screen.text('phone_txt'), account.phone]).toEqual(['绑定成功', NEW_PHONE, NEW_PHONE])
  // Neither the code nor the phone number may turn up anywhere in the log.
  expect(world.log.join()).not.toMatch(new RegExp(`${code}|${NEW_PHONE}`))

  await back(world)
  await screen.press('switch_account_btn')
  await world.run(1000)
  expect([world.place, pages()]).toEqual(['login', []])
})

test("the player's payments are listed, and the number of a doubtful one can be copied", async () => {
  const { world, screen, copied, pages, account } = await inTheCentre()
  await screen.pick('label_list', ORDERS)
  expect(screen.text('empty')).toBe('暂无充值记录')
  await screen.press('close_btn')
  expect(pages()).toEqual([])

  // Two purchases in a fixed order: the first is paid, the second is given up and becomes the
  // doubtful one.
  for (const isPaid of [true, false]) {
    world.app.ServiceCenter.instance.getService('MallService')!.purchase({ mallId: 155477 })
    await world.run(500)
    await screen.press('confirm_pay_btn')
    const page = screen.page!
    if (isPaid) {
      // The payment is made at the server first, and the link then tells the app of its success,
      // as a real payment page would by leading there.
      world.server.backend.request({ method: 'POST', url: page.url })
      page.goTo('qzgame://paySuccessed')
    } else for (const _ of ['web page', 'question']) await back(world)
    await world.run(3000)
  }
  await openCentre(world)
  // In a replacement $& stands for the matched text. So "data":[ becomes
  // "data":[{"recharge_status_enum":9}, and the list begins with an order whose state the app does
  // not know.
  const unheardOf = (answer: string) => answer.replace('"data":[', '$&{"recharge_status_enum":9},')
  world.trouble = ({ kind, url, data }) =>
    kind === 'reply' && url.includes('order_list')
      ? new TextEncoder().encode(unheardOf(new TextDecoder().decode(data)))
      : undefined
  await screen.pick('label_list', ORDERS)
  world.trouble = null
  const states = (screen.find('record_list') as UiList).items.map((row) => row.getController('state')?.selectedPage)
  // The inserted order comes first, then the player's own with the newest on top. An unknown state
  // must not keep the others from being listed.
  expect(states).toEqual(['unknown', 'doubtful', 'paid'])
  // The same name is pressed twice: the first press leads to the doubtful orders, the second
  // copies the number of the one shown there.
  for (const _ of ['to the doubtful ones', 'copy']) await screen.press('state_txt')
  expect(copied).toEqual([account.goods.orders[0]?.number])

  // The app logs out by itself while the list loads. That closes the user centre, and the late answer opens nothing.
  await back(world)
  // Replies take 2 seconds, so the logout overtakes the answer with the orders. The 3 seconds
  // after it are enough for that answer to arrive.
  world.trouble = ({ kind }) => (kind === 'reply' ? 2000 : undefined)
  await screen.press('doubt_btn')
  await world.logout()
  await world.run(3000)
  expect(pages()).toEqual([])
})

test('a player has his account deleted, and a login takes that back', async () => {
  const { world, screen, pages, account } = await inTheCentre()
  await screen.pick('label_list', DELETION)
  await screen.press('next_btn')
  expect(screen.toast).toBe('请先阅读并勾选同意注销协议')
  await screen.press('check')
  const answer = async (button: string) => {
    await screen.press('next_btn')
    await world.run(300)
    await screen.press(button)
  }
  // Cancelling the question must leave the account alone. The next answer goes wrong on the line,
  // and the account is still not in deletion then.
  await answer('cancel_btn')
  world.trouble = ({ url }) => (url.includes('cancellation') ? 'cut' : undefined)
  await answer('continue_btn')
  expect([screen.toast, account.inDeletion]).toEqual(['注销申请提交失败', false])
  world.trouble = null
  await answer('continue_btn')
  // Behind the message the app still sends requests, which the servers refuse. The message must stay all the same.
  const { mailList } = await import('../src/sdk/http')
  mailList({})
  await world.run(1000)
  // The back key must not close this message either: confirm_btn can still be pressed afterwards.
  await back(world)
  await screen.press('confirm_btn')
  await world.run(1000)
  expect([account.inDeletion, world.place, pages()]).toEqual([true, 'login', []])

  await screen.press('btn_login')
  expect(pages()).toEqual(['ToviPhoneLoginComp'])
  // Goes through the login until the app asks whether to continue, as it does for an account in
  // deletion.
  while (!screen.find('continueLogin')) {
    await world.player.act()
    await world.run(300)
  }
  await screen.press('continueLogin')
  await world.login()
  expect([account.inDeletion, world.user.id]).toEqual([false, account.user.id])
})

test('an alert of the app opens over the user centre, which stays open', async () => {
  const { world, screen, pages } = await inTheCentre()
  const { AppEmbedModule } = await import('../src/framework/ui/app-embed-module')
  AppEmbedModule.instance.showAlert('服务器即将维护', { buttonMod: 1 })
  await world.run(500)
  await screen.press('btn_agree')
  await world.run(500)
  expect([screen.message, pages()]).toEqual(['', ['ToviUserComp']])
})

test('a login that is refused or given up ends on the login page, where the player can try again', async () => {
  const { world, screen, account } = await inTheCentre()
  await world.logout()
  await world.run(1000)
  // The change is made at the server, so the login itself goes through the usual steps and fails
  // when the app wants the player's real-name data.
  account.isAdult = false
  for (const button of ['btn_login', 'btn_agree', 'quick_login_btn']) await screen.press(button)
  await world.run(500)
  expect([screen.shown, screen.message]).toEqual([['LoadingComp', 'AlertComp'], '登录失败，获取实名信息失败。'])
  await screen.press('btn_agree')
  await world.run(500)

  for (const button of ['btn_login', 'other_login_btn']) await screen.press(button)
  // The first step back leads from the other way of logging in to the quick one, the second to the
  // bare login page.
  await back(world)
  expect(screen.shown.at(-1)).toBe('ToviLoginComp')
  await back(world)
  expect(screen.shown).toEqual(['LoadingComp'])
  account.isAdult = true
  // Passes just if the refused and the abandoned attempt have left nothing behind that blocks a
  // new login.
  await world.login()
})
