/*
 * Drives the account service from outside and checks what a caller, the server and the analytics
 * plug-in get to see. Each world comes from accountWorld with its own modules, so no login,
 * payment or saved account leaks from one to the next. Tests that need replies fill the answers
 * table first, call the service, and then move the simulated clock so that the replies arrive. The
 * outcome is read from the callbacks, the recorded requests and the recorded events.
 */
import { expect, test, vi } from 'vitest'
import { ErrorCode } from '../core/sdk-defs'
import type { Callbacks } from '../core/sdk-types'
import { type AccountWorld, accountWorld, record } from './test-world'

const GATE = '/afd/antiaddiction/user'
const ACCOUNT = '/login/username'
/**
 * The gate test compares with this array by identity, so its table has to hold this very object
 * and not an equal copy.
 */
const REFUSED = [ErrorCode.AUTH_REAL_NAME_FAILED, '登录失败，获取实名信息失败。']

const ok = (data: unknown = {}) => ({ code: 200, msg: 'ok', data })
const inDeletion = { code: 1307111, msg: '注销中' }
const passed = ok({ is_had_auth: true, is_can_play: true })

/**
 * Skips the login request and starts where the server has already accepted the user. The callbacks
 * have to be set first, because notifyLoginSuccess reports to the callbacks that are pending at
 * that moment.
 */
const logIn = ({ sdk, startLogin }: AccountWorld, user = record(7)) => {
  startLogin()
  sdk.api.notifyLoginSuccess(user, '账号密码登录')
}

// The first row needs no answer, because its channel accepts the login without a check. In the
// last row the server's check passes, but on this channel the plug-in is asked as well, and
// without one the login is refused.
test.each([
  ['a channel without a gate', 'xiaomi', record(7), undefined, ['in', 7]],
  ['a grown-up', 'release', record(7), passed, ['in', 7]],
  ['who may not play now', 'release', record(7), ok({ is_had_auth: true, is_can_play: false }), REFUSED],
  ['a failed check', 'appstore', record(7), '<html>', REFUSED],
  ['a login that is over already', 'release', record(7, { oauth_token_expire: undefined }), passed, REFUSED],
  ['HarmonyOS without its plug-in', 'HuaweiHarmony', record(7), passed, REFUSED],
] as const)('the real-name gate: %s', async (_, channel, user, answer, end) => {
  const world = await accountWorld({ config: { channel } })
  const { quillo, users, ends, answers, clock, events, device } = world
  answers[GATE] = [answer]
  logIn(world, user as ReturnType<typeof record>)
  await clock.run(500)
  expect(ends).toEqual([end])
  // Who was refused stays in the list, but nothing is signed for him.
  expect([quillo.userid, quillo.token]).toEqual(end === REFUSED ? ['', ''] : ['7', 'access-7'])
  // The real-name mark follows the server's check and not the end of the login. On HarmonyOS it is
  // set before the plug-in is asked, so it is true there although the login is refused.
  expect([users.lastUserId, users.isRealName()]).toEqual([
    '7',
    answer === passed && user.oauth_token_expire !== undefined,
  ])
  // Neither the events nor the texts stored on the device may contain a token in plain text,
  // although setUser has just saved the account.
  expect(JSON.stringify([events, [...device.texts]])).not.toMatch(/access-7|renew-7/)
})

test('the player gives his name at the gate', async () => {
  const world = await accountWorld()
  const { opened, ends, answers, clock, sdk, requests } = world
  // The first check leads to the form, and the check that follows the form takes the second
  // answer.
  answers[GATE] = [ok({ is_had_auth: false }), passed]
  answers['/real_name_auth'] = [ok()]
  logIn(world)
  await clock.run(100)
  sdk.api.submitRealName('张三', '110101199003070011', { success: opened.ToviRealNameComp!, fail() {} })
  await clock.run(100)
  expect(ends).toEqual([['in', 7]])
  // Index 1 is the submitted form; the two checks are at 0 and 2.
  expect(requests[1]?.fields).toEqual({ auth_type: 2, id_num: '110101199003070011', real_name: '张三' })
})

test('a gate whose form does not open, or is given up, ends the login once', async () => {
  const world = await accountWorld()
  const { ends, answers, clock, sdk, screens, quillo, shown } = world
  answers[GATE] = [ok({ is_had_auth: false })]
  logIn(world)
  await clock.run(100)
  // Plays the part of a form that the player gives up. Ending the login restores the earlier user
  // of the HTTP layer, which is empty here, and closes the form.
  sdk.api.notifyLoginFail(REFUSED[0] as number, REFUSED[1] as string, '登录')
  expect([quillo.userid, shown()]).toEqual(['', []])
  // With no screen to show, askPlayer gets no form and has to refuse by itself. Otherwise the
  // login would wait forever.
  Object.assign(screens, { ToviRealNameComp: undefined })
  logIn(world)
  await clock.run(100)
  expect(ends).toEqual([REFUSED, REFUSED])
})

// The first request carries cancellation_behavior 1. Only the repeat after the player's consent
// carries 0. Without the reminder screen there is no question and no repeat, so the server's own
// code and message are reported.
test.each([
  ['takes the deletion back', 'onContinueLogin', [['in', 7]], ['1', '0']],
  ['gives the login up', 'onSwitchAccount', [[-1, '用户取消登录']], ['1']],
  ['can not be asked', undefined, [[1307111, '注销中']], ['1']],
] as const)('an account in its deletion period: the player %s', async (_, choice, end, behaviors) => {
  // A password login and a token renewal can both meet an account in deletion, and both have to
  // treat it alike.
  for (const road of ['account', 'refresh']) {
    const { sdk, opened, screens, answers, clock, requests, events } = await accountWorld()
    if (!choice) Object.assign(screens, { ToviFriendlyReminderComp: undefined })
    const heard: unknown[][] = []
    const success = ({ user_id }: { user_id?: number }) => void heard.push(['in', user_id])
    const fail = (code: number, message: string) => void heard.push([code, message])
    answers['/login'] = []
    answers[ACCOUNT] = [inDeletion, ok(record(7))]
    answers['/refresh_token'] = [inDeletion, ok(record(7))]
    if (road === 'account') sdk.api.accountLogin({ username: 'a', password: 'digest', success, fail })
    else
      sdk.api.refreshOAuthToken({ refresh_token: 'r' }, ({ code, msg, data }) =>
        data ? success(data) : fail(code, msg),
      )
    await clock.run(100)
    if (choice) {
      // While the question is open, neither callback may have been called.
      expect(heard).toEqual([])
      opened.ToviFriendlyReminderComp![choice]()
      await clock.run(100)
    }
    expect(heard).toEqual(end)
    // Compared as text, so that a number and the same number in a string count as equal.
    expect(requests.map(({ fields }) => String(fields.cancellation_behavior))).toEqual(behaviors)
    // A login that needed two requests still reports a single result.
    expect(events.filter(([name]) => name === 'tovi_receive_ms_login_result')).toHaveLength(1)
  }
})

test('consent to one account does not hold for the next', async () => {
  const { sdk, opened, answers, clock, requests } = await accountWorld()
  answers[ACCOUNT] = [inDeletion, { code: 5, msg: 'busy' }]
  const request = { username: 'a', password: 'digest', success() {}, fail() {} }
  sdk.api.accountLogin(request)
  await clock.run(100)
  opened.ToviFriendlyReminderComp!.onContinueLogin()
  await clock.run(100)
  sdk.api.accountLogin({ ...request, username: 'b' })
  await clock.run(100)
  // The first account sends 1, then 0 after the consent, and that repeat fails as busy. The second
  // account has to start with 1 again, or its deletion would be cancelled without a question.
  expect(requests.map(({ fields }) => fields.cancellation_behavior)).toEqual([1, 0, 1])
})

test('new tokens reach the saved account, though the login that brought them is given up', async () => {
  const { sdk, ToviUI, users, startLogin, answers, clock, ends } = await accountWorld()
  users.setUser(record(7))
  answers['/refresh_token'] = [ok({ oauth_token: 'second', refresh_token: 'next' })]
  startLogin()
  ToviUI.showLogin({ autoLogin: true })
  // The renewal is under way at this point. Giving up the login drops its callbacks, so ends stays
  // empty, but the reply must still be saved.
  sdk.api.abandonLogin()
  await clock.run(100)
  // Only the two fields in the reply change; the name and the expiry time of the saved record
  // stay.
  expect([ends, users.getUser(7)]).toEqual([[], record(7, { oauth_token: 'second', refresh_token: 'next' })])
})

test('the login by code: what is sent and what is reported', async () => {
  const { sdk, answers, clock, requests, events } = await accountWorld({
    config: { channel: 'release', spm: '9' },
    facts: { os: 'android' },
  })
  sdk.api.setDistinctId('distinct')
  answers['/sms'] = [{ code: 200 }]
  answers['/login/mobile'] = [ok({ users: [{ user_id: 7 }], token: 'device' })]
  answers['/user_choose'] = [{ code: 5, msg: '' }]
  const heard = vi.fn()
  sdk.api.sendMobileSMS({ phone_num: '13800000000' }, heard)
  sdk.api.mobileLogin('13800000000', '123456', { success: heard, fail: heard })
  sdk.api.mobileChoiceLogin('13800000000', 'device', 7, { success: heard, fail: heard })
  await clock.run(100)
  // A missing or empty msg reaches the callbacks as an empty string. The event for the failed
  // choice gives a default reason instead.
  expect(heard.mock.calls).toEqual([[{ code: 200, msg: '' }], [{ users: [{ user_id: 7 }], token: 'device' }], [5, '']])
  const common = {
    phone_num: '13800000000',
    os_type: 3,
    download_channel: 'release',
    cancellation_behavior: 1,
    spm: '9',
    distinct_id: 'distinct',
  }
  expect(requests.map(({ fields }) => fields)).toEqual([
    { phone_num: '13800000000' },
    { ...common, sms_code: '123456', client_type: '2', version: 'v2' },
    { ...common, device_token: 'device' },
  ])
  const time = { tovi_request_time_consuming: 0.002 }
  // The successful mobileLogin has no result event here, because it brought only a list of users.
  // The login result that is listed belongs to the failed choice.
  expect(events).toEqual([
    ['tovi_send_sms', {}],
    ['tovi_send_ms_login_request', { tovi_login_type: '手机临时口令登录', tovi_request_version: 'v1' }],
    ['tovi_receive_ms_send_sms_result', { tovi_request_is_success: true, tovi_request_fail_reason: '', ...time }],
    ['tovi_receive_ms_login_result', { tovi_request_is_success: false, tovi_request_fail_reason: '登录失败', ...time }],
  ])
})

test('a payment reports once, whatever comes later', async () => {
  const { sdk, events } = await accountWorld()
  const heard: unknown[] = []
  sdk.api.setPayCallback({ success: (result) => heard.push(result), fail: (code) => heard.push(code) })
  sdk.api.notifyPayFail(ErrorCode.PAY_IAP_CANCEL, '用户取消支付')
  sdk.api.notifyPaySuccess('late')
  sdk.api.notifyPayFail(1, 'late')
  // The first failure takes the callbacks, so the later calls find none. Each notifyPayFail still
  // sends its event, which makes two events for one reported result.
  expect([heard, events.length]).toEqual([[ErrorCode.PAY_IAP_CANCEL], 2])
})

test('a payment that was left waiting ends with the next one, and does not end that', async () => {
  const { sdk, clock, answers, quillo } = await accountWorld()
  // Imported only now, because accountWorld resets the modules. An import at the top of the file
  // would bring other instances than the ones this world uses.
  const { doThirdPay } = await import('../core/dispatch')
  const { registerPlugins } = await import('../core/plugins')
  const waiting: Callbacks[] = []
  const pay = { init() {}, pay: (_order: unknown, callbacks: Callbacks) => void waiting.push(callbacks) }
  registerPlugins('vivo', { pay })
  // No login runs in this test, so the expiry time that a login would set is filled in by hand.
  quillo.tokenExpireTime = Number.POSITIVE_INFINITY
  answers['/pay/vivo'] = [ok()]
  const heard: unknown[] = []
  for (const name of ['first', 'second']) {
    sdk.api.setPayCallback({ success: () => heard.push(`${name} paid`), fail: () => heard.push(`${name} failed`) })
    doThirdPay('vivo', {})
    await clock.run(100)
  }
  // The first payment already failed when the second setPayCallback replaced it. Its late timeout
  // must not use up the callbacks of the second, which can then still report success.
  waiting[0]!.fail(ErrorCode.PAY_IAP_OZNA_TIME_OUT, '支付超时')
  waiting[1]!.success({})
  expect(heard).toEqual(['first failed', 'second paid'])
})

test('a page tells the update check the version of its files', async () => {
  const { sdk, clock, requests } = await accountWorld({ config: { resVersion: '7.1.4' } })
  sdk.api.checkUpdate({ success() {}, fail() {} })
  await clock.run(100)
  expect(requests[0]?.fields.appversion).toBe('7.1.4')
})
