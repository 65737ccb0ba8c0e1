import { expect, test } from 'vitest'
import { FakeNative } from '../../platform/host/fake-native'
import type { UiComponent } from '../../platform/ui/component'
import { ErrorCode } from '../core/sdk-defs'
import { type AccountWorld, accountWorld, record } from './test-world'

const REFRESH = '/refresh_token'
const passed = { code: 200, data: { is_had_auth: true, is_can_play: true } }

// The columns after the title are the channel, the saved accounts, autoLogin, the expected screen
// and the reported login methods. An automatic login without a refresh token falls back to the
// login screen. On the HarmonyOS channel, one account without is_harmony is enough to get the
// screen for known users.
test.each([
  ['nobody known', 'release', [], false, 'ToviPhoneLoginComp', ['登录']],
  ['somebody known', 'release', [record(7)], false, 'ToviLoginComp', ['快速登录']],
  ['no token to renew', 'release', [record(7, { refresh_token: undefined })], true, 'ToviLoginComp', []],
  [
    'HarmonyOS accounts only',
    'huaweiharmony',
    [record(7, { is_harmony: true })],
    false,
    'ToviPhoneLoginComp',
    ['快速登录'],
  ],
  [
    'other accounts too',
    'huaweiharmony',
    [record(7, { is_harmony: true }), record(8)],
    false,
    'ToviLoginComp',
    ['快速登录'],
  ],
])('the login with %s', async (_, channel, accounts, autoLogin, screen, methods) => {
  const { ToviUI, users, clock, shown, events } = await accountWorld({ config: { channel } })
  for (const account of accounts) users.setUser(account as ReturnType<typeof record>)
  ToviUI.showLogin({ autoLogin })
  await clock.run(100)
  expect(shown()).toEqual([screen])
  expect(events.map(([, fields]) => fields.tovi_login_method)).toEqual(methods)
})

// A failed renewal doesn't end the login: no callback is called, and the player gets the login
// screen instead. Data that comes with a refusal must not be used, even if it contains a token.
test.each([
  [
    'a renewed login',
    { code: 200, data: { oauth_token: 'fresh', oauth_token_expire: '2031-01-01 00:00:00' } },
    [['in', 7]],
    [],
  ],
  ['a refusal that carries data', { code: 5, msg: 'no', data: { oauth_token: 'bad' } }, [], ['ToviLoginComp']],
  ['an error page', '<html>', [], ['ToviLoginComp']],
  ['no answer', undefined, [], ['ToviLoginComp']],
])('an automatic login meets %s', async (_, answer, end, screens) => {
  const { ToviUI, users, clock, shown, answers, ends, startLogin, network, quillo } = await accountWorld()
  users.setUser(record(7))
  answers['/antiaddiction/user'] = [passed]
  answers[REFRESH] = [answer]
  if (!answer) network.decideFate = () => 'drop'
  startLogin()
  ToviUI.showLogin({ autoLogin: true })
  // Long enough for the dropped request to time out.
  await clock.run(7000)
  expect([ends, shown()]).toEqual([end, screens])
  // After a success the token is the renewed one and not the saved access-7. After a failure
  // nothing has been signed.
  expect(quillo.token).toBe(end.length ? 'fresh' : '')
})

test('a late answer neither ends the next login nor signs for its account', async () => {
  const { ToviUI, sdk, users, clock, answers, ends, startLogin, network, quillo, shown } = await accountWorld()
  users.setUser(record(7))
  answers['/antiaddiction/user'] = [passed]
  answers[REFRESH] = [{ code: 200, data: { oauth_token: 'late' } }]
  // Holds back only the reply to the renewal, by 5000 ms. Other traffic gets undefined and goes
  // its normal way.
  network.decideFate = ({ kind, url }) => (kind === 'reply' && url.includes(REFRESH) ? 5000 : undefined)
  startLogin()
  ToviUI.showLogin({ autoLogin: true })
  await clock.run(1000)
  startLogin()
  ToviUI.showLogin()
  await clock.run(1000)
  // This happens at about 2000 ms, while the renewal of user 7 is still unanswered. Its reply
  // comes at about 5000 ms, when user 8 is already signed in, and has to be ignored.
  sdk.api.notifyLoginSuccess(record(8), '账号密码登录')
  await clock.run(9000)
  expect([ends, shown(), quillo.userid, quillo.token]).toEqual([[['in', 8]], [], '8', 'access-8'])
})

/** What the carrier's page answers, and where the player stands then. */
test.each([
  ['is closed', { success: false, reason: 'cancel' }, [], ['ToviPhoneLoginComp'], []],
  ['hands over to the phone', { success: false, reason: 'extension' }, [], [], []],
  ['fails', { success: false, msg: '无网络' }, [], [], [[ErrorCode.AUTH_LOGIN_FAILED, '无网络']]],
  [
    'knows nobody',
    { success: true, token: 't' },
    [],
    [],
    [[ErrorCode.AUTH_LOGIN_FAILED, '登录失败，未获取到账号信息']],
  ],
  ['knows one account', { success: true, token: 't' }, [7], [], [['in', 7]]],
  ['knows two accounts', { success: true, token: 't' }, [7, 8], ['ToviAccountSelectComp'], []],
  ['says nothing', undefined, [], [], [[ErrorCode.AUTH_LOGIN_FAILED, '验证失败，请稍后再试。']]],
  ['knows one account on iOS', { success: true, token: 't' }, [7], [], [['in', 7]], true],
])("the carrier's page %s", async (_, reply, ids, screens, end, isApple = false) => {
  const native = new FakeNative()
  const say = (action: string, fields: object) =>
    native.say(`jverification_${action}`, JSON.stringify({ action, ...fields }))
  // The iOS method names carry one colon for each argument, as Objective-C selectors do, so
  // staticInit has two there. The Android names have none.
  const [platform, adapter, colon] = isApple
    ? (['ios', 'PluginJVerificationAdapter', ':'] as const)
    : (['android', 'com/qzgame/ozna/jverification/VerificationAdapter', ''] as const)
  // The start succeeds only if the parameters from the configuration arrive as exactly this JSON.
  // With an undefined reply, staticVerify stays silent, so that the login has to end by its own
  // timeout.
  Object.assign(native.statics, {
    [`${adapter}.staticInit${colon}${colon}`]: (_signature: string, params: string) =>
      say('init', { success: params === '{"key":1}' }),
    [`${adapter}.staticIsSupportVerify${colon}`]: () => true,
    [`${adapter}.staticVerify${colon}`]: () => reply && say('verify', reply),
  })
  const plugins = [{ name: 'jverification', params: { key: 1 } }]
  const world = await accountWorld({ native, facts: { platform }, config: { tovi: { plugins } } })
  const { ToviUI, clock, shown, answers, ends, startLogin, opened } = world
  // An empty list of ids gives a successful answer without users, which has to fail the login. A
  // single user is chosen without asking the player.
  answers['/jiguang'] = [
    { code: 200, data: { users: ids.map((user_id) => ({ user_id })), token: 'device', phone_num: '138' } },
  ]
  answers['/user_choose'] = [{ code: 200, data: record(7) }]
  answers['/antiaddiction/user'] = [passed]
  startLogin()
  await clock.run(10)
  ToviUI.showLogin()
  // Has to outlast the wait for a carrier's page that says nothing.
  await clock.run(21000)
  expect([shown(), ends]).toEqual([screens, end])
  // The selection screen needs the phone number and the device token to complete the choice later.
  if (ids.length > 1)
    expect(opened.ToviAccountSelectComp).toMatchObject({ phoneNum: '138', mobileLoginData: { token: 'device' } })
})

/**
 * Clicks a button of the topmost page, which is the last child of the stage's root. A wrong path
 * throws and so fails the test.
 */
const press = ({ stage }: AccountWorld, path: string) => {
  const page = stage.root.children.at(-1) as UiComponent
  page.getChild(`Canvas.${path}`)!.emit('click')
}

test('web pages tell how they were left, once, and are gone', async () => {
  const world = await accountWorld({ config: { userAgreementUrl: 'https://terms' } })
  const { ToviUI, clock, stage } = world
  const log: unknown[] = []
  const scene = { url: 'https://pay', onClose: () => log.push('closed'), paySuccessed: () => log.push('paid') }
  const box = { onAccept: (url: string) => log.push(url), onRefuse: () => log.push('refused') }
  ToviUI.showWebScene(scene)
  await clock.run(0)
  const view = (stage.root.children.at(-1) as UiComponent).getChild('Canvas.WebView')!
  expect(view.visual).toEqual({ kind: 'web', url: 'https://pay' })
  // Navigating to this address reports the payment and closes the page. The log then has "paid"
  // without a "closed", because a page reports only one way of leaving.
  view.emit('navigate', 'qzgame://paySuccessed')
  ToviUI.showWebScene(scene)
  await clock.run(0)
  press(world, 'Close')
  for (const button of ['Accept', 'Refuse', 'Close']) {
    ToviUI.showUserAgreement(box)
    await clock.run(0)
    const page = stage.root.children.at(-1) as UiComponent
    // The prefab has its parts directly under Canvas, but here they are found inside
    // ScaleContainer. The accept button stays disabled until the terms have loaded.
    const accept = page.getChild('Canvas.ScaleContainer.Accept')!
    expect(accept.enabled).toBe(false)
    page.getChild('Canvas.ScaleContainer.WebView')!.emit('loaded')
    expect(accept.enabled).toBe(true)
    press(world, `ScaleContainer.${button}`)
  }
  // Accepting reports the address of the terms. Closing the box counts as refusing, hence
  // "refused" twice.
  expect(log).toEqual(['paid', 'closed', 'https://terms', 'refused', 'refused'])
  expect(stage.root.children.filter(({ name }) => name !== 'UIRoot')).toEqual([])
})

test('a payment goes to the SDK of its channel, else to the player, and never stays without an answer', async () => {
  const { ToviUI, sdk, clock, requests, answers } = await accountWorld()
  const heard: unknown[] = []
  const pay = { success() {}, fail: (_code: number, message: string) => void heard.push(message) }
  answers['/app/pay/alipay'] = [{ code: 5, msg: '限额' }]
  sdk.api.setPayCallback(pay)
  // An empty itemInfo names no payment channel, and the release channel doesn't pay by itself
  // here. The payment fails before a request is sent.
  ToviUI.showPay({ ...pay, itemInfo: {} })
  await clock.run(100)
  expect([heard, requests]).toEqual([['支付失败'], []])
  sdk.api.setPayCallback(pay)
  ToviUI.showPay({ ...pay, itemInfo: { channel: 'alipay' } })
  await clock.run(100)
  // The server's refusal adds one entry, although the callbacks were handed over both to
  // setPayCallback and to showPay.
  expect(heard).toHaveLength(2)
})
