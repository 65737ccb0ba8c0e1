/*
 * Tests how the login to the lobby and its connection survive faults. Each test starts an app of
 * its own, causes a fault through `decideFate`, the `renew` mock or a changed server, and lets
 * time pass with `run`. Then it compares `app.view`, which pairs the scene with the alert or
 * waiting window on top of it, or with '' if there is none. A fault has to be set up before the
 * step that it should hit, so the order of the lines matters.
 */
import { expect, test, vi } from 'vitest'
import { type AppWorld, startApp } from './test-app'

test('whichever message the line breaks at, the player gets to the table', async () => {
  for (let at = 0; ; at += 3) {
    const app = await startApp()
    let passed = 0
    // Counts the messages from 0 and cuts the line at number `at`. With `at` = 3, messages 0 to 2
    // pass and the fourth is cut. The comparison comes before the increment takes effect, and as
    // `passed` goes on rising, only one message per round is cut.
    app.network.decideFate = ({ kind }) => (kind === 'message' && passed++ === at ? 'cut' : undefined)
    await app.toHall()
    await app.run(1000)
    expect([at, ...app.view, app.laterSingletons.plazaCtrl.working]).toEqual([at, 'plaza', '', true])
    await app.enter(31)
    expect([at, ...app.view, app.laterSingletons.roomCtrl.connect]).toEqual([at, 'gaming', '', true])
    // Fewer than `at` messages means that the cut never happened, so the whole way to the table
    // has been covered and the endless loop may stop.
    if (passed < at) break
  }
})

test('the many answers to a login do not wait for a tick each', async () => {
  const app = await startApp()
  app.servers.user(1)
  app.verify(1)
  // The short time is the actual check: if every answer waited for its own tick, the hall wouldn't
  // be reached within these 300 ms.
  await app.run(300)
  expect(app.view[0]).toBe('plaza')
})

test('a refused token is renewed once, however often the lobby refuses', async () => {
  const app = await startApp()
  app.servers.user(1)
  // Makes each renewal store `token` before it reports success, so that whatever `success` sets
  // off already finds the new token.
  const renewsTo = (token: string) =>
    app.renew.mockImplementation(({ success }) => {
      app.setUser(app.tokenFor(1, token))
      success({})
    })
  renewsTo('token1')
  app.verify(1, 'old')
  await app.run(2000)
  expect([app.view, app.renew.mock.calls.length]).toEqual([['plaza', ''], 1])

  // From here on a renewal only yields another token that the lobby refuses. The login above has
  // reset `tokenRenewed`, so one more renewal is allowed, which raises the count from 1 to 2.
  // After that the player is asked instead.
  renewsTo('bad')
  app.setUser(app.tokenFor(1, 'bad'))
  app.network.cut()
  await app.run(10000)
  expect([app.view[1], app.renew.mock.calls.length]).toEqual(['登录已失效，请重新登录', 2])
  await app.run(30000)
  // A good token alone changes nothing while the alert is open. The login goes on when the player
  // answers.
  app.setUser(app.tokenFor(1))
  app.screen.answer(false)
  await app.run()
  expect([app.view, app.laterSingletons.plazaCtrl.working]).toEqual([['plaza', ''], true])
})

test('a token that has run out is renewed before the login; without a new one the way leads to the login page', async () => {
  const app = await startApp()
  app.servers.user(1)
  vi.spyOn(app.servers.accounts, 'check').mockReturnValue(null)
  // The date has passed, so `isTokenExpired` holds and the token is renewed although no server has
  // refused it.
  app.verify(1, 'token1', '2020-01-01 00:00:00')
  await app.run()
  expect([app.renew.mock.calls.length, app.laterSingletons.plazaCtrl.logged]).toEqual([1, false])
  app.renew.mockImplementation(({ fail, refused }) => {
    fail(1, '过期')
    refused?.()
  })
  await app.run(3000)
  expect(app.view[1]).toBe('授权信息错误，请重新启动游戏')
  app.screen.answer(false)
  await app.run()
  expect([app.view, app.scenes]).toEqual([
    ['loading', ''],
    ['loading', 'loading'],
  ])
})

test('while the lobby is gone the player is asked after five attempts, until it is back', async () => {
  const app = await startApp()
  await app.toHall()
  const attempts: number[] = []
  const start = app.clock.now()
  app.network.decideFate = ({ kind }) => {
    if (kind !== 'open') return undefined
    // Notes the time of each attempt in steps of 500 ms since the cut: an attempt after 1500 ms is
    // noted as 3. The expected list 0 to 4 therefore proves both the number of attempts and the
    // half second between them.
    attempts.push(Math.round((app.clock.now() - start) / 500))
    return 'cut'
  }
  app.network.cut()
  await app.run(5000)
  expect([app.view[1], attempts]).toEqual(['网络不稳定，请检查网络后重新连接。', [0, 1, 2, 3, 4]])
  app.screen.answer()
  expect(app.view[1]).toBe('reconnect')
  // The reconnect alert neither covers nor replaces another alert.
  await app.run(1000)
  app.screen.adapter.showAlert('维护公告')
  await app.run(20000)
  expect(app.view[1]).toBe('维护公告')
  app.screen.answer()
  app.network.decideFate = null
  await app.run(3000)
  expect([app.view, app.laterSingletons.plazaCtrl.working]).toEqual([['plaza', ''], true])
})

test('a lobby that takes a login without a word is asked again', async () => {
  const app = await startApp()
  // Throws only once, so the first login gets no answer, and the repeated one is checked as usual.
  vi.spyOn(app.servers.accounts, 'check').mockImplementationOnce(() => {
    throw new Error('silence')
  })
  await app.toHall()
  expect(app.view).toEqual(['loading', 'loading'])
  await app.run(15000)
  expect([app.view, app.laterSingletons.plazaCtrl.working]).toEqual([['plaza', ''], true])
})

// The first server can be recognised only by its silence, the second by the closed connection.
// Both have to lead to the next server in the list.
test.each<[string, (app: AppWorld) => void]>([
  ['answers nothing at all', ({ network }) => network.listen('ws://mute:6004', () => {})],
  ['closes every line', ({ network }) => network.listen('ws://mute:6004', (socket) => socket.close())],
])('a lobby server that %s is passed over for the next one', async (_, open) => {
  const app = await startApp()
  const { server } = await import('../core/define')
  server.connect = [{ host: 'ws://mute', port: 6004 }, ...(server.connect as object[])] as never
  open(app)
  await app.toHall()
  await app.run(8000)
  expect([app.view, app.laterSingletons.plazaCtrl.working]).toEqual([['plaza', ''], true])
})

test('a login that was cancelled stays cancelled, until he tries again with the next server', async () => {
  const app = await startApp()
  const { server } = await import('../core/define')
  server.connect = ['ws://lobby', 'ws://other'].map((host) => ({ host, port: 6004 }))
  const opened: string[] = []
  let slow = true
  app.network.decideFate = ({ kind, url, data }) => {
    if (kind === 'open') opened.push(url)
    // Holds back the longer messages for 9500 ms. Their answers thus arrive after the player has
    // cancelled, during the 20 seconds below, and must not log him in any more.
    return slow && data.length > 40 ? 9500 : undefined
  }
  await app.toHall()
  await app.run(6500)
  app.screen.cancelWaiting()
  await app.run(20000)
  expect(app.view).toEqual(['loading', '连接大厅失败，重试'])
  slow = false
  app.screen.answer()
  await app.run(3000)
  // With two servers in the list, the third connection starts again at the first.
  expect([app.view, opened]).toEqual([
    ['plaza', ''],
    ['ws://lobby:6004/', 'ws://other:6004/', 'ws://lobby:6004/'],
  ])
})

test('a lobby that fails to say whether he sits in a private room lets him into the hall', async () => {
  const app = await startApp()
  const { PlazaSession } = await import('../../net/lobby/plaza-session')
  const { SIG } = await import('../core/define')
  const { doTrigger } = PlazaSession.prototype
  // Has to be a `function`, because `this` must be the session that raises the signal. Only the
  // arguments of `sigUserQueryBox` are replaced.
  PlazaSession.prototype.doTrigger = function (signal, ...args) {
    doTrigger.call(this, signal, ...(signal === SIG.sigUserQueryBox ? [3, 0, 0, 0] : args))
  }
  await app.toHall()
  expect(app.view).toEqual(['plaza', ''])
})

test('the account is logged in elsewhere: nothing reconnects, and the way leads to the login page', async () => {
  const app = await startApp()
  await app.toHall()
  await app.enter(31)
  const { PlazaSession } = await import('../../net/lobby/plaza-session')
  const other = new PlazaSession()
  app.servers.connect(other, 'lobby')
  // The same account logs in through a second session, upon which the lobby sends the first one
  // away. The alert appears even at the table, because `PAwayState` doesn't wait for the end of a
  // hand that another device has taken over.
  other.sendOAuthTokenLogin(1, 'token1')
  await app.run(20000)
  expect([app.view, app.laterSingletons.plazaCtrl.connect]).toEqual([['gaming', '您的账号在其他地方登录'], false])
  app.screen.answer()
  await app.run()
  expect(app.view).toEqual(['loading', ''])
})

test('a countdown that runs out in a replaced hall does not take the account back', async () => {
  const app = await startApp()
  await app.toHall()
  const { PlazaSession } = await import('../../net/lobby/plaza-session')
  const other = new PlazaSession()
  app.servers.connect(other, 'lobby')
  other.sendOAuthTokenLogin(1, 'token1')
  await app.run()
  // Calls `enterRoom` as a window would whose countdown ends. It must return early because of
  // `sentAway`, since a new connection would log the player out on the other device.
  app.laterSingletons.plazaCtrl.enterRoom(31, 218)
  await app.run(5000)
  expect([app.view, app.laterSingletons.plazaCtrl.connect]).toEqual([['plaza', '您的账号在其他地方登录'], false])
})

test('without a server the player is told so', async () => {
  const app = await startApp()
  const { server } = await import('../core/define')
  // Without an address `init` throws. The alert is expected with no `run` in between, so it must
  // be there as soon as `verify` returns.
  server.connect = []
  const reset = vi.fn()
  app.mvc.on(app.EVT.LoginReset, reset)
  app.verify(1)
  expect(app.view).toEqual(['loading', '大厅连接服务器未配置！'])
  app.screen.answer()
  expect(reset).toHaveBeenCalledOnce()
})

// `check` removes `teamId` from the query. In the first case nothing is left, so `LaunchWithQuery`
// isn't sent and `rest` is undefined. In the second case `page` is left and is passed on.
test.each([
  [{ teamId: 'T1' }, undefined],
  [{ teamId: 'T1', page: 'shop' }, { page: 'shop' }],
])('opened with %j, the app joins the team once and passes on the rest', async (query, rest) => {
  const app = await startApp()
  const { host } = await import('../../platform/host/host')
  await app.toHall()
  const [joined, told] = [vi.spyOn(app.laterSingletons.plazaCtrl, 'answerTeamInvite'), vi.fn()]
  app.mvc.on(app.EVT.LaunchWithQuery, told)
  host.facts.launchQuery = query as Record<string, string>
  // The app is shown twice with the same link, but the invitation may be answered only once.
  app.mvc.send(app.bridge.BRIDGE_EVENT_PLATFORM_ON_SHOW)
  app.mvc.send(app.bridge.BRIDGE_EVENT_PLATFORM_ON_SHOW)
  expect(joined).toHaveBeenCalledExactlyOnceWith('T1', true)
  expect(told.mock.calls[0]?.[0]).toEqual(rest)
})
