/*
 * Drives the screen of saved accounts through a simulated player, with scripted server answers and
 * a clock that moves only when told. Each test stores its accounts first, because the screen reads
 * them when it opens, then presses buttons and compares what the player sees, hears as a toast and
 * ends up with. The helpers look into the topmost screen again at each call, so they must run
 * while the account list is still open.
 */
import { expect, test } from 'vitest'
import type { UiList } from '../../../platform/ui/list'
import { record } from '../test-world'
import { type Player, player } from './test-player'

const passed = { code: 200, data: { is_had_auth: true, is_can_play: true } }

async function returning(accounts: object[], options?: Parameters<typeof player>[0]): Promise<Player> {
  const one = await player(options)
  for (const account of accounts) one.users.setUser(account as ReturnType<typeof record>)
  one.answers['/antiaddiction/user'] = [passed]
  one.startLogin()
  one.ToviUI.showLoginMain()
  await one.clock.run(100)
  return one
}

/**
 * The last item is the foot with the buttons for adding and deleting. It has no `account_txt`, so
 * `names` drops it.
 */
const rows = (one: Player) => (one.find('account_list') as UiList).items
const names = (one: Player) => rows(one).flatMap((row) => row.getChild('account_txt')?.text ?? [])
const current = (one: Player) => one.find('current_account_comp.account_txt').text

test('the player takes another account and is in with one press', async () => {
  const one = await returning([record(7), record(8)])
  const [refused, empty, fresh] = [{ code: 5 }, { code: 200, msg: 'ok' }, { oauth_token: 'fresh' }]
  // One answer for each press of the login button below: four that fail, then the one that brings
  // the token. Code 200 with missing or empty data must also count as an expired login.
  one.answers['/refresh_token'] = ['<html>', refused, empty, { ...empty, data: {} }, { code: 200, data: fresh }]
  expect([current(one), names(one)]).toEqual(['玩家8', ['玩家8', '玩家7']])
  await one.press('current_account_comp')
  // The list reads 8, 7, so index 1 is account 7.
  rows(one)[1]!.emit('click')
  expect([current(one), one.find('account_list').visible]).toEqual(['玩家7', false])
  const over = '登录已过期，请使用其他方式登录'
  for (const text of ['登录失败，请稍后再试。', over, over, over]) {
    await one.press('quick_login_btn')
    expect([one.hears(), one.ends]).toEqual([text, []])
  }
  await one.press('quick_login_btn')
  expect([one.ends, one.sees(), one.quillo.token]).toEqual([[['in', 7]], [], 'fresh'])
})

test('who chooses another account while the first is on its way in gets the other', async () => {
  const one = await returning([record(7), record(8)])
  one.answers['/refresh_token'] = [{ code: 200, data: { oauth_token: 'fresh' } }]
  // Holds each reply back for 3000. The row is clicked about 200 after the first login starts, and
  // the run of 4000 then lets that late reply arrive.
  one.network.decideFate = ({ kind }) => (kind === 'reply' ? 3000 : undefined)
  await one.press('quick_login_btn')
  await one.press('current_account_comp')
  rows(one)[1]!.emit('click')
  await one.clock.run(4000)
  // Choosing account 7 has started a new attempt, so the reply for account 8 must not log anyone
  // in.
  expect(one.ends).toEqual([])
  await one.press('quick_login_btn')
  await one.clock.run(8000)
  expect(one.ends).toEqual([['in', 7]])
})

test('accounts are deleted in edit mode; after the last one the phone login opens', async () => {
  const one = await returning([record(7), record(8)])
  await one.press('current_account_comp')
  const foot = rows(one).at(-1)!
  foot.getChild('delete_account_btn')!.emit('click', { stopPropagation() {} })
  // In edit mode a click on a row must not choose its account, so account 8 stays current.
  rows(one)[1]!.emit('click')
  expect(current(one)).toBe('玩家8')
  const remove = async () => {
    rows(one)[0]!
      .getChild('delete_btn')!
      .emit('click', { stopPropagation() {} })
    await one.clock.run(100)
  }
  // Deletes account 8, which is the selected one, so the selection must fall to account 7.
  await remove()
  expect([current(one), names(one)]).toEqual(['玩家7', ['玩家7']])
  await remove()
  expect([one.sees(), one.users.count]).toEqual([['ToviPhoneLoginComp'], 0])
})

test('accounts of HarmonyOS are not listed, one without its token asks for another way', async () => {
  // Account 7 is listed although it has no refresh token; the login stops at the toast before any
  // request.
  const accounts = [record(7, { refresh_token: undefined }), record(8, { is_harmony: true })]
  const one = await returning(accounts, { config: { channel: 'huaweiharmony' } })
  expect([current(one), names(one)]).toEqual(['玩家7', ['玩家7']])
  await one.press('quick_login_btn')
  expect(one.hears()).toBe('该账号无登录凭证，请使用其他方式登录')
  await one.press('other_login_btn')
  expect(one.sees()).toEqual(['ToviPhoneLoginComp'])
  await one.press('back_btn')
  expect(one.sees()).toEqual(['ToviLoginComp'])
})
