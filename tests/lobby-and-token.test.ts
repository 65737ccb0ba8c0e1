/*
 * Runs the app against a simulated server and checks what a player sees when lines break, tokens
 * end or servers move. A test brings him to the hall or the login page, disturbs the world, lets
 * simulated time pass and compares the message, the place and the state of the lobby.
 * `network.cut` ends lines that are open, while `world.trouble` decides the fate of later traffic
 * until it is replaced or null. A cut alone is thus a short break, and an outage needs both. An
 * empty message is a result, too: the player was left in peace.
 */
import { expect, test } from 'vitest'
import type { Fate, Passage } from '../src/platform/host/memory-network'
import { md5Hex } from '../src/platform/io/digest'
import type { Credentials } from './support/player'
import { playUntil, ROOM, sitDown } from './support/seated'
import { inHall, tap, troubleOnce } from './support/steps'
import { openWorld, type World } from './support/world'

const [LOBBY, ROOMS] = ['ws://127.0.0.1:6004', 'ws://127.0.0.1:7001']
const REFUSED = /^登录已失效，请重新登录 ID: \d+$/
const UNSTABLE = /^网络不稳定/
const MOVED = '服务器已更换，请重新进入游戏'
const OTHER = { phone: '13800000002' }
const WEEK = 7 * 86_400_000

/**
 * Refuses one player only; other ids still go to the real check. The new check stays on the server
 * when the app is opened again. It is set before the cut, so the reconnecting app already meets
 * it.
 */
function ban({ server, network }: World, userId: number): void {
  const { lobby, accounts } = server.backend
  lobby.check = (id, token) => (id === userId ? null : accounts.check(id, token))
  network.cut(LOBBY)
}

function takeDown(world: World, ...lines: string[]): void {
  // Replaces any earlier trouble, so two calls don't add up: after LOBBY and ROOMS, a call with
  // LOBBY alone lets the rooms through again. It comes before the cuts, or an app that reconnects
  // at once would get through.
  world.trouble = ({ url }) => (lines.some((line) => url.startsWith(line)) ? 'cut' : undefined)
  for (const line of lines) world.network.cut(line)
}

function loseWebSide(world: World): void {
  world.trouble = ({ kind }) => (kind === 'request' ? 'cut' : undefined)
}

/** Makes the server refuse the player's token and his refresh token. */
function endLogin({ server, user }: World): void {
  server.expireTokens(user.id)
  // An expired token alone would just be renewed. This closes that way, too, and for every player
  // of this world, not only for him.
  server.backend.accounts.byRefreshToken = () => undefined
}

/**
 * Makes the app find that the servers have moved, or haven't, until it is opened again. The returned function tells how
 * often the app has looked.
 */
async function moveServers(haveMoved = true): Promise<() => number> {
  const { host } = await import('../src/platform/host/host')
  let searches = 0
  host.actions.haveServersMoved = async () => {
    searches++
    return haveMoved
  }
  return () => searches
}

const refusal = (code: number, msg: string) => new TextEncoder().encode(JSON.stringify({ code, msg }))

/**
 * Resolves with the code of the answer, 200 if all went well. Several tests ignore the promise,
 * because they need only a request that makes the app notice the trouble.
 */
async function mailCode(): Promise<number> {
  const { mailList } = await import('../src/sdk/http')
  return new Promise((hear) => mailList({}, ({ code }) => hear(code)))
}

test.each<[string, (world: World) => unknown, RegExp]>([
  ['the lobby refuses him', (world) => ban(world, world.user.id), REFUSED],
  ['the lobby cannot be reached', (world) => takeDown(world, LOBBY), UNSTABLE],
  ['his login is over', (world) => [endLogin(world), mailCode()], /^登录已过期/],
])('the player finishes his hand, and is told afterwards that %s', async (_, happen, message) => {
  const world = await inHall()
  const { screen, table, app } = world
  await sitDown(world)
  await playUntil(world, () => table.isMyTurn)
  happen(world)
  // Stops at the end of the hand or at the first cover over the screen. A message in the middle of
  // the hand would end the loop while inPlay() is still true, and the next line would fail.
  await playUntil(world, () => screen.isCovered || !app.roomCtrl.self?.inPlay())
  expect(app.roomCtrl.self?.inPlay()).toBe(false)
  await world.run(6000)
  expect([table.ends.length, screen.message]).toEqual([1, expect.stringMatching(message)])
})

test('the alert about a lost line goes when the line is soon back', async () => {
  const world = await inHall()
  const { screen, app } = world
  // After 3.5 seconds the alert must be there; within 4 more it must go without a tap. The first
  // check is needed because an alert that never came would leave the same final state.
  const outage = async (...lines: string[]) => {
    takeDown(world, ...lines)
    await world.run(3500)
    expect(screen.message).toMatch(UNSTABLE)
    world.trouble = null
    await world.run(4000)
    expect([screen.isCovered, app.plazaCtrl.working]).toEqual([false, true])
  }
  await outage(LOBBY)

  // After a long outage the app doesn't log in by itself. The player may be on another device by then, and would be
  // thrown out there.
  takeDown(world, LOBBY)
  await world.run(70_000)
  world.trouble = null
  await world.run(7000)
  expect([screen.message, app.plazaCtrl.working]).toEqual([expect.stringMatching(UNSTABLE), false])
  await tap(world, 'btn_agree')

  await sitDown(world)
  // First both lines fail, then the room's alone. Each round begins at the player's turn and takes
  // 7.5 seconds, and the turn must still be his afterwards.
  for (const lines of [[LOBBY, ROOMS], [ROOMS]]) {
    await playUntil(world, () => world.table.isMyTurn)
    await outage(...lines)
    expect(world.table.isMyTurn).toBe(true)
  }
})

// The columns are the sleep in ms, the error of the device's clock and whether the lobby works
// again without a touch. After 300000, five minutes, the player stays disconnected without a
// message until he presses a game; after 20 seconds the app reconnects by itself.
test.each([
  ['longer than a minute takes the account back when he touches it', 300_000, 0, false],
  ['longer than a minute takes it back though its clock is set ahead', 300_000, WEEK, false],
  ['shortly goes on by itself', 20_000, 0, true],
])('a device in the hall that has slept %s', async (_, sleep, ahead, isBack) => {
  const world = await inHall(3000)
  const { clock, screen, app, run } = world
  world.setDate(ahead)
  await run(3000)
  clock.skip(sleep)
  await run(20_000)
  expect([app.plazaCtrl.working, screen.message, screen.isCovered]).toEqual([isBack, '', false])
  await screen.press('btn_game_1')
  await run(6000)
  expect([app.plazaCtrl.working, screen.message, screen.isCovered]).toEqual([true, '', false])
})

test('when the servers have moved, who has lost them is offered a new start, but not in the middle of a hand', async () => {
  const world = await inHall()
  const { screen, table, run } = world
  await moveServers()
  const outage = async () => {
    takeDown(world, LOBBY)
    await run(8000)
  }
  await outage()
  expect(screen.message).toBe(MOVED)
  world.trouble = null
  await run(8000)
  expect([screen.message, screen.isCovered]).toEqual(['', false])

  await sitDown(world)
  await playUntil(world, () => table.isMyTurn)
  // The lobby refuses the token, and the request for a new one fails.
  world.server.expireTokens(world.user.id)
  world.trouble = ({ url }) => (url.includes('refresh_token') ? 'cut' : undefined)
  world.network.cut(LOBBY)
  await run(8000)
  expect(screen.message).toBe('')
  world.app.roomCtrl.exit()
  await run(20_000)
  expect(screen.message).toBe(MOVED)

  takeDown(world, LOBBY)
  // The trouble outlasts open(), so the new app can't reach the lobby either. The host's answer
  // doesn't, hence the second moveServers(). The result is read from world.screen, since `screen`
  // was taken before.
  await world.open()
  await moveServers()
  await run(20_000)
  expect([world.place, world.screen.message]).toEqual(['login', MOVED])
  await tap(world, 'btn_agree')
  expect(world.isClosed).toBe(true)
})

test.each<[string, (world: World) => unknown, number]>([
  ['who waits', () => {}, 16_000],
  ['who tries again', (world) => world.screen.press('btn_agree'), 100],
])('servers that the settings name only later are found by a player %s', async (_, act, ms) => {
  const world = await inHall(3000)
  // The first search finds nothing, so the player gets the common alert. After the change the app
  // has to search again: within 16 seconds by itself, but within 100 ms when he presses btn_agree.
  await moveServers(false)
  takeDown(world, LOBBY)
  await world.run(9000)
  expect(world.screen.message).toMatch(UNSTABLE)
  await moveServers()
  await act(world)
  await world.run(ms)
  expect(world.screen.message).toBe(MOVED)
})

test('who is back in the lobby before the settings come stays there', async () => {
  const world = await inHall(3000)
  const { host } = await import('../src/platform/host/host')
  // The answer comes 5 seconds after the question. The player reconnects after about 3, so the
  // late `true` must not bring the offer any more.
  host.actions.haveServersMoved = () => new Promise((found) => world.clock.setTimeout(() => found(true), 5000))
  takeDown(world, LOBBY)
  await world.run(3000)
  world.trouble = null
  await tap(world, 'btn_agree')
  await world.run(10_000)
  expect([world.app.plazaCtrl.working, world.screen.message]).toEqual([true, ''])
})

const changeSecret = async () => (await import('../src/sdk/http')).setAppSecret('that of yesterday')

test.each<[string, (world: World) => unknown]>([
  ['cannot be reached', loseWebSide],
  ['wants another secret', changeSecret],
])('a web side alone that %s is looked for, and the player is told after his hand', async (_, happen) => {
  const world = await inHall(3000)
  const { screen, table, app } = world
  await sitDown(world)
  await playUntil(world, () => table.isMyTurn)
  await moveServers()
  await happen(world)
  mailCode()
  const shown = new Set<string>()
  // 80 steps of 100 ms, with cuts at 0, 1900, 3800, 5700 and 7600 ms. The message is noted after
  // each step, so an alert that shows only while the room reconnects is found, too.
  for (let ms = 0; ms < 8000; ms += 100) {
    // The room's line is soon back.
    if (ms % 1900 === 0) world.network.cut(ROOMS)
    await world.run(100)
    shown.add(screen.message)
  }
  expect([...shown]).toEqual([''])
  app.roomCtrl.exit()
  await world.run(3000)
  expect([world.place, screen.message]).toEqual(['hall', MOVED])
})

test('a web side that moves while the lobby starts anew is found', async () => {
  const world = await inHall(3000)
  await moveServers()
  loseWebSide(world)
  world.network.cut(LOBBY)
  mailCode()
  await world.run(20_000)
  expect([world.app.plazaCtrl.working, world.screen.message]).toEqual([true, MOVED])
})

test.each<[string, (world: World) => unknown, number]>([
  ['answers nobody', loseWebSide, 5],
  ['refuses every signature', changeSecret, 30],
])('a web side that %s for five minutes is looked for now and then', async (_, happen, times) => {
  const world = await inHall(3000)
  const searches = await moveServers(false)
  await happen(world)
  // 60 rounds with two requests each make 120 failures in 300 seconds. The searches must not keep
  // pace: 5 are one a minute, 30 are one in ten seconds.
  for (let second = 0; second < 300; second += 5) {
    mailCode()
    mailCode()
    await world.run(5000)
  }
  expect([searches(), world.screen.message]).toEqual([times, ''])
})

test.each<[Credentials, string, Fate]>([
  [{ phone: '13800000001' }, 'no answer', 'cut'],
  [{ account: 'player', password: 'secret' }, 'no answer', 'cut'],
  [{ phone: '13800000001' }, 'a wrong signature', refusal(403, '签名错误')],
])('the login page finds servers that have moved: %o meets %s', async (credentials, _, fate) => {
  const world = await openWorld()
  const { trail } = world.player
  world.server.backend.addRegular('player', md5Hex('secret'))
  // Logins fail only until the trail has an `open`, so the login after the new start can succeed.
  // Without that condition the app would meet the same failure again and login() couldn't get
  // through.
  world.trouble = ({ kind, url }) =>
    kind === 'reply' && url.includes('/login/') && !trail.includes('open') ? fate : undefined
  await moveServers()
  await world.login(credentials)
  expect(trail.filter((step) => step === 'open')).toHaveLength(1)
})

test('a new start for moved servers comes neither while he writes his code nor after a login that got through', async () => {
  const world = await openWorld()
  const { screen, player, server, run } = world
  while (!screen.find('n15')) {
    await player.act()
    await run(100)
  }
  await moveServers()
  await run(90_000)
  const code = server.lastCode('13800000001')
  const isRequest = ({ kind }: Passage) => kind === 'request'
  // The code was read before this request, which is cut and doesn't reach the server. So no newer
  // code replaces it, and it still holds below.
  troubleOnce(world, isRequest, 'cut')
  await screen.press('reGet')
  await screen.type('n15', code.slice(0, 3))
  await run(5000)
  expect(world.isClosed).toBe(false)

  troubleOnce(world, isRequest, 'cut')
  // Typed twice because the first login request is cut. That failure is a reason to look for moved
  // servers, but the second login gets through, and then the player must not be torn from the
  // hall.
  for (const text of [code, code]) await screen.type('n15', text)
  await screen.pick('account_list')
  await run(5000)
  expect([world.isClosed, world.place]).toEqual([false, 'hall'])
})

test('while no server answers there are few attempts, and from the second alert on a way back', async () => {
  const world = await inHall()
  const leaveAtSecondAlert = async () => {
    for (const answer of ['btn_agree', 'btn_refuse']) {
      await world.clock.until(() => UNSTABLE.test(world.screen.message), 60_000)
      await world.run()
      await tap(world, answer)
    }
  }
  let attempts = 0
  await sitDown(world)
  takeDown(world, LOBBY, ROOMS)
  // Taken out before a counter is put around it: calling world.trouble inside the counter would
  // call itself without end. Lobby and rooms share the count, so the limit of 35 in 60 seconds is
  // for both together.
  const { trouble } = world
  world.trouble = (passage) => {
    if (passage.kind === 'open') attempts++
    return trouble!(passage)
  }
  await world.run(60_000)
  expect(attempts).toBeLessThan(35)
  await leaveAtSecondAlert()
  expect(world.place).toBe('hall')

  await world.open()
  await leaveAtSecondAlert()
  await tap(world, 'btn_refuse')
  expect([world.place, world.screen.isCovered]).toEqual(['login', false])
})

test('whom the lobby turns away can try again, ask customer service and change accounts', async () => {
  const world = await inHall()
  const { id } = world.user
  const askService = async () => {
    const { screen } = world
    await world.clock.until(() => REFUSED.test(screen.message), 20000)
    await world.run()
    await tap(world, 'btn_refuse')
    expect(screen.message).toMatch(REFUSED)
    await tap(world, 'btn_agree')
    screen.page!.close()
    await world.run(10000)
    expect([world.place, screen.isCovered]).toEqual(['login', false])
  }
  ban(world, id)
  await askService()
  // The ban still holds, so the saved login of the same player ends in the same refusal. The login
  // as OTHER passes because his id differs.
  await tap(world, 'btn_login', 'quick_login_btn')
  await askService()
  await world.login(OTHER)
  expect(world.user.id).not.toBe(id)
})

test('in the mini-game, which has no login page, he is offered the other ways to log in', async () => {
  const world = await openWorld()
  await world.useMiniBuild()
  await world.login()
  ban(world, world.user.id)
  await world.open()
  await world.clock.until(() => REFUSED.test(world.screen.message), 20000)
  await world.run()
  await tap(world, 'btn_agree')
  await world.run(3000)
  expect([world.screen.message, world.screen.shown.at(-1)]).toEqual(['', 'ToviLoginComp'])
})

test.each<[string, (world: World) => unknown, string]>([
  ['lobby', ({ network }) => network.cut(LOBBY), 'hall'],
  ['room', ({ app }) => app.plazaCtrl.enterRoom(ROOM.plain, 218), 'table'],
])('a %s that no longer takes the token is asked again when the web side is back', async (_, happen, place) => {
  const world = await inHall(3000)
  const { server, screen, user, app } = world
  user.change({ beans: 15000 })
  await world.run()
  // A renewal would need the web side, which is lost in the next line. The app must wait in
  // silence: no message after 8 seconds, and 6 seconds after the web side is back the player is
  // where he wanted to be.
  server.expireTokens(user.id)
  loseWebSide(world)
  happen(world)
  await world.run(8000)
  expect(screen.message).toBe('')
  world.trouble = null
  await world.run(6000)
  expect([world.place, screen.message, screen.isCovered, app.plazaCtrl.working]).toEqual([place, '', false, true])
})

const answerRenewal = (code: number, msg: string) => (world: World) => {
  world.trouble = ({ kind, url }) =>
    kind === 'reply' && url.includes('refresh_token') ? refusal(code, msg) : undefined
}

// None of these failures says that the refresh token itself is bad, so none may cost the player
// his login.
test.each<[string, (world: World) => void]>([
  ['his clock is set a week ahead', (world) => world.setDate(WEEK)],
  ['his clock is set a week back', (world) => world.setDate(-WEEK)],
  ['the server fails over a renewal', answerRenewal(500, '系统错误')],
  ['the server has no time for a renewal', answerRenewal(429, '系统繁忙')],
  ['a renewal was signed at a wrong time', answerRenewal(403, '请求已过期，请检查设备时间')],
  ['a renewal was signed with the secret of yesterday', answerRenewal(403, '签名错误')],
])('a login lasts, though %s', async (_, happen) => {
  const world = await inHall(3000)
  const { server, screen, user } = world
  server.expireTokens(user.id)
  happen(world)
  mailCode()
  await world.run(3000)
  // This ends the false answers but not the wrong clocks: in the first two cases the renewal has
  // to work with a date a week off.
  world.trouble = null
  const code = mailCode()
  await world.run(3000)
  expect([await code, screen.message]).toEqual([200, ''])

  await world.logout()
  await world.login()
  expect(world.player.trail.at(-1)).toBe('quick_login_btn')
})

test('a token that the server ends early is renewed, once for all who meet its end', async () => {
  const world = await inHall(3000)
  const { server, screen, user } = world
  const asked: string[] = []
  let replyDelay = 0
  world.trouble = ({ kind, url }) => {
    if (kind === 'request') asked.push(/refresh_token|mail/.exec(url)?.[0] ?? '')
    // A number as fate holds the reply back for so many ms. Replies to other requests pass at
    // once.
    return kind === 'reply' && url.includes('mail') ? replyDelay : undefined
  }
  const requests = () => asked.splice(0).filter(Boolean).join(' ')
  const answered = async (...codes: Promise<number>[]) => {
    await world.run(6000)
    return Promise.all(codes)
  }

  server.expireTokens(user.id)
  expect(await answered(mailCode(), mailCode())).toEqual([200, 200])
  // Both mails are refused, one renewal serves them both, and both are sent again.
  expect(requests()).toBe('mail mail refresh_token mail mail')

  server.expireTokens(user.id)
  user.change({ beans: 15000 })
  world.app.plazaCtrl.enterRoom(ROOM.plain, 218)
  await world.run(3000)
  expect([world.place, screen.message, requests()]).toEqual(['table', '', 'refresh_token'])

  // When the refusal arrives, another player is logged in, so the request isn't repeated.
  server.expireTokens(user.id)
  replyDelay = 5500
  const late = mailCode()
  // These 100 ms let the mail's reply pick up its delay of 5500 ms. Later replies come without
  // one, so the other player can log in before the refusal arrives.
  await world.run(100)
  replyDelay = 0
  await world.logout()
  await world.login(OTHER)
  expect(await answered(late)).toEqual([80510])

  endLogin(world)
  expect([await answered(mailCode()), screen.message]).toEqual([[80510], '登录已过期，请重新登录'])
  await tap(world, 'btn_agree')
  expect(world.place).toBe('login')
})
