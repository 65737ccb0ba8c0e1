/*
 * Tests the way from the start of the app to the hall and what may go wrong on it: failed
 * downloads, a forced update, a cancelled login, a change of player and a login elsewhere.
 * `world.login` walks through whatever the app asks and leaves its steps in `player.trail`, so the
 * tests can tell which questions came up. `world.open` starts the app again on the same device,
 * where stored data remains. Slow or broken connections are simulated through `world.trouble`.
 */
import { expect, test } from 'vitest'
import { lmb_opcodes as lmb } from '../src/net/defs/lmb-opcodes'
import { md5Hex } from '../src/platform/io/digest'
import { dateText } from '../src/sdk/http/calendar'
import type { Credentials } from './support/player'
import { ROOM } from './support/seated'
import { tap } from './support/steps'
import { tracesOf } from './support/traces'
import { openWorld } from './support/world'

const PASSWORD = 'correct horse'

/**
 * `steps` are the buttons and fields expected after the agreement has been accepted.
 */
const logins: [name: string, credentials: Credentials, steps: string[]][] = [
  ['phone number and code', { phone: '13800001234' }, ['next_btn', 'code', 'account']],
  ['account and password', { account: 'shanyue', password: PASSWORD }, ['account_login_btn', 'login_btn']],
]

test.each(logins)('to the hall by %s, and from then on without a question', async (_, credentials, steps) => {
  const world = await openWorld()
  const { player, server } = world
  // The back end stores the MD5 of the password, while the player types the plain one.
  server.backend.addRegular('shanyue', md5Hex(PASSWORD))
  // Empties the trail as it reads it, so each check sees only the steps since the last one.
  const stepsTaken = () => player.trail.splice(0)
  await world.login(credentials)
  expect(stepsTaken()).toEqual(['agree_btn', 'btn_login', 'btn_agree', ...steps])
  const { UID } = world.app.mySelf

  await world.open()
  await world.login()
  // After a restart the player gets in without a single step and with the same id.
  expect([stepsTaken(), world.app.mySelf.UID]).toEqual([[], UID])

  await world.logout()
  await world.login()
  // After a logout he has to press again, but the quick login spares him the code or password.
  expect([stepsTaken(), world.app.mySelf.UID]).toEqual([['btn_login', 'btn_agree', 'quick_login_btn'], UID])
  expect([world.errors, server.complaints]).toEqual([[], []])
})

test('all drawings that the hall shows are read while a new player logs in', async () => {
  const world = await openWorld()
  const { keepPicturesOf, usePictureLoader } = await import('../src/platform/engine/pictures')
  const { stage } = await import('../src/platform/engine/stage')
  // Replaces the picture loader by one that loads nothing and notes each source. It is installed
  // twice, with a fresh list each time, to tell the pictures read during the login from those the
  // hall shows.
  const collect = (into: string[]) =>
    usePictureLoader(
      async () => null,
      ({ src }) => into.push(src),
    )
  const read: string[] = []
  collect(read)
  await world.login()
  const shown: string[] = []
  collect(shown)
  keepPicturesOf(stage.root)
  // Checks that `shown` is contained in `read`; the order and further pictures don't matter.
  expect(read).toEqual(expect.arrayContaining(shown))
})

test('a device without content is asked whether to try again; one that has some goes on with it', async () => {
  const world = await openWorld()
  const { screen, clock, player } = world
  const contentDown: typeof world.trouble = ({ url }) => (url.includes('/app-content') ? 'cut' : undefined)
  // The number of mall entries serves as a sign that content has been loaded.
  const shelves = () => world.app.ServiceCenter.instance.getService('AppContentService')!.getMallInstances().length
  world.trouble = contentDown
  await clock.until(() => !!screen.find('agree_btn'))
  await tap(world, 'agree_btn')
  await clock.until(() => /内容下载失败/.test(screen.message))
  // Agreeing means to try again. The server is still down, so the same question must return.
  await tap(world, 'btn_agree')
  expect(screen.message).toMatch('内容下载失败')
  // Refusing lets the player go on without content, hence the 0 below.
  await tap(world, 'btn_refuse')
  await world.login()
  await world.run(500)
  expect([shelves(), screen.toast]).toEqual([0, ''])

  await world.open()
  // Nothing was stored the first time, so a restart has to ask again.
  await clock.until(() => /内容下载失败/.test(world.screen.message))
  world.trouble = null
  await world.login()
  expect(shelves()).toBeGreaterThan(0)

  world.trouble = contentDown
  // Cleared, so that the empty trail below proves that stored content spares the player the
  // question.
  player.trail.length = 0
  await world.open()
  await world.login()
  expect([shelves() > 0, player.trail]).toEqual([true, []])
})

test('after a download has failed at the login, trying again leads into a hall with its activities', async () => {
  const world = await openWorld()
  await world.login()
  await world.open()
  const { registerScript } = await import('../src/platform/engine/assets')
  // Stands in for the activities' script and fails on each attempt until it is registered anew.
  registerScript('activitiesScript', () => Promise.reject(new Error('offline')))
  await world.clock.until(() => /资源加载失败/.test(world.screen.message), 30000)
  // The working script must be back before the login helper answers the question and so starts the
  // next attempt.
  registerScript('activitiesScript', () => import('../src/activities'))
  await world.login()
  await world.run()
  expect(world.screen.find('listview.Setting.btn')).not.toBeNull()
})

test.each([
  ['on his way in', 5000],
  ['in the hall', 0],
])('a forced update that is answered when the player is %s cannot be passed', async (_, loginDelay) => {
  const world = await openWorld()
  await world.login()
  const { backend } = world.server
  const { id } = world.user
  backend.world.newerApp = { install_method: 1, path: 'http://127.0.0.1/newer', detail: '' }
  // The update answer takes 5.5 seconds. With a login delay of 5 seconds it falls into the login;
  // with 0 the player has long been in the hall.
  const delayOf = (url: string) => (url.includes('autoupdate') ? 5500 : url.includes('refresh_token') ? loginDelay : 0)
  world.trouble = ({ kind, url }) => (kind === 'reply' ? delayOf(url) : undefined)
  await world.open()
  await world.run(12000)
  await tap(world, 'update_btn', 'btn_login')
  expect([world.place, world.screen.toast]).toEqual(['login', '应用版本过低，请先更新后再登录'])
  // The server must not have him in the lobby any longer either, even if he had already got in.
  expect(backend.lobby.visitor(id)).toBeUndefined()
  await world.run(6000)
  // The update window must still be there after the refused login and some waiting.
  await tap(world, 'update_btn')
})

test.each([
  ['the account service is slow', 'btnCancel'],
  ['the check of his name is slow', 'btn_cancle'],
])('a login that he cancels stays cancelled: %s', async (_, cancel) => {
  const world = await openWorld()
  await world.login()
  // Both services answer late in both cases; the cases differ in which cancel button the player
  // waits for.
  world.trouble = ({ kind, url }) => (kind === 'reply' && /refresh_token|antiaddiction/.test(url) ? 5500 : undefined)
  await world.open()
  await world.clock.until(() => !!world.screen.find(cancel), 20_000)
  await tap(world, cancel)
  // Longer than the delay of 5.5 seconds, so the late answer does arrive and must not carry him
  // into the hall.
  await world.run(10_000)
  expect([world.place, world.screen.isCovered]).toEqual(['login', false])
  world.trouble = null
  await world.login()
})

test('who logs in after another finds nothing of him', async () => {
  const world = await openWorld()
  // Unusual values, so that a match in the search can hardly be a coincidence.
  const marks = { account: 'first', nickname: '第一位', wealth: 1234567, gold: 2345678, tickets: 3456789, charm: 45678 }
  const { user, goods } = world.server.backend.accounts.create({ ...marks }, '13800000001')
  user.profile.beans = 15001
  // Months count from 0, so this is 3 April 2033.
  const cardEnds = Date.UTC(2033, 3, 3)
  goods.cards.set(154026, { until: cardEnds, lastReturn: 0, returns: 0 })
  await world.login()
  await world.run(3000)
  const sought = [user.id, String(user.id), dateText(cardEnds), ...Object.values(marks)]
  // Proves that the search works: while the first player is logged in, it finds more traces than
  // there are values. Without this, the empty result at the end would mean little.
  expect((await tracesOf(sought, world)).length).toBeGreaterThan(sought.length)
  // A visit to a table, so that what the room keeps about him is covered too.
  await world.enterRoom(ROOM.plain)
  world.app.roomCtrl.exit()
  await world.player.reach('hall')

  // The mall's answers for the first player arrive only when the second one is logged in.
  world.trouble = ({ url, kind }) => (kind === 'reply' && url.includes('/mall/') ? 4000 : undefined)
  await world.open()
  await world.login()
  await world.logout()
  world.trouble = null
  await world.login({ phone: '13800000002' })
  // Longer than the delay of 4 seconds, so the late answers have arrived before the search.
  await world.run(5000)
  expect(await tracesOf(sought, world)).toEqual([])
})

test('who is logged in elsewhere is told so behind all that waited, and stays away', async () => {
  const world = await openWorld()
  await world.login()
  const { user } = world
  const { lobby } = world.server.backend
  // A hundred single changes make a long row of messages that wait to be handled before the notice
  // of the other login.
  for (let i = 0; i < 100; i++) user.add('beans', 1)
  const { TOVI } = await import('../src/sdk/core/service')
  // Opens the payment window, which the notice has to cover.
  TOVI.Service.instance().pay({ amount: 6, item_name: '60Z币' }, {})
  await world.run(500)
  expect(world.screen.shown.at(-1)).toBe('ToviPayComp')
  lobby.visitor(user.id)!.line.retire(lmb.LMB_MDM_USER, lmb.LMB_SUB_R_USER_LOGINOTHERWHERE)
  // Long enough for an automatic reconnection, which must not happen: it would throw out the other
  // device in turn.
  await world.run(20000)
  expect([world.screen.message, lobby.visitor(user.id)]).toEqual(['您的账号在其他地方登录', undefined])
  expect(world.screen.shown.at(-1)).toBe('AlertComp')
})
