/*
 * Tests what the player sees when the lobby or a room sends him away, and that the app doesn't log
 * in again until he has answered the alert. The table test brings him to one of `places`, applies
 * one of `ways`, and lets a minute pass before it looks. The two tests after it change the
 * server's answer to a login instead, so that the dismissal arrives where an acceptance was
 * expected.
 */
import { expect, test, vi } from 'vitest'
import { gs_opcodes as gs } from '../../net/defs/gs-opcodes'
import { lmb_opcodes as lmb } from '../../net/defs/lmb-opcodes'
import { type AppWorld, startApp } from './test-app'

const ELSEWHERE = '您的账号在其他地方登录'
const FOR_REPAIRS = '服务器维护'

const places = {
  'in the hall': async () => {},
  // Stops at the first 16 ms step in which the room counts a player, so that the dismissal arrives
  // while the app is still entering.
  async 'on his way into a room'({ laterSingletons, servers, run }: AppWorld) {
    laterSingletons.plazaCtrl.enterRoom(31, 218)
    while (servers.rooms.playersIn(31) === 0) await run(16)
  },
  'at a table': (app: AppWorld) => app.enter(31),
  async 'at a table, without the lobby'({ enter, network, run }: AppWorld) {
    await enter(31)
    // Set before the cut, so that the first attempt to reconnect already fails. The table test
    // lifts it after the dismissal.
    network.decideFate = ({ url }) => (url.includes('lobby') ? 'cut' : undefined)
    network.cut('ws://lobby:6004')
    await run(1000)
  },
  async 'in a private room'({ laterSingletons, run }: AppWorld) {
    laterSingletons.plazaCtrl.createBox(218, 8, '')
    await run(3000)
  },
}

/**
 * A message body as a list. `byLobby` and `byRoom` gather their remaining arguments into such a
 * list, so it is spread for them, but passed whole to `send`.
 */
const reason = (text: string) => [Uint8Array.of(255), text]
/**
 * The first call fixes the message, and the second sends it in the app of the running test.
 */
const byLobby =
  (sub: number, ...body: unknown[]) =>
  ({ servers }: AppWorld) =>
    servers.lobby.visitor(1)!.line.send(lmb.LMB_MDM_USER, sub, body)
const byRoom =
  (main: number, sub: number, ...body: unknown[]) =>
  ({ servers }: AppWorld) => {
    const rooms = servers.rooms as unknown as {
      guestOf(id: number): { line: { send: (...message: unknown[]) => void } }
    }
    rooms.guestOf(1).line.send(main, sub, body)
  }

const ways = {
  'the lobby knows him elsewhere': byLobby(lmb.LMB_SUB_R_USER_LOGINOTHERWHERE),
  'the lobby sends him away': byLobby(lmb.LMB_SUB_R_USER_KICKED_OUT, ...reason(FOR_REPAIRS)),
  'the room knows him elsewhere': byRoom(gs.GR_MDM_USER, gs.GR_SUB_R_USER_LOGINOTHERWHERE),
  'the room sends him away': byRoom(gs.GR_MDM_USER, gs.GR_SUB_R_USER_KICKEDOUTROOM, ...reason('长时间未准备')),
  'the audition has ended': byRoom(gs.GR_MDM_INFO, gs.GR_SUB_R_INFO_AUDITION_ENDED),
}

// `place` and `alert` are what he sees before he answers, and `afterwards` is where his answer
// leads. Without an alert there is nothing to answer, so `afterwards` stays unused.
test.each<[keyof typeof ways, keyof typeof places, place: string, alert: string, toasts: string[], afterwards: string]>(
  [
    ['the lobby knows him elsewhere', 'on his way into a room', 'plaza', ELSEWHERE, [], 'loading'],
    ['the lobby knows him elsewhere', 'at a table', 'gaming', ELSEWHERE, [], 'loading'],
    ['the lobby sends him away', 'in the hall', 'plaza', FOR_REPAIRS, [], 'loading'],
    ['the lobby sends him away', 'on his way into a room', 'plaza', FOR_REPAIRS, [], 'loading'],
    ['the room knows him elsewhere', 'at a table, without the lobby', 'gaming', ELSEWHERE, [], 'gaming'],
    ['the room sends him away', 'in a private room', 'plaza', '', ['长时间未准备'], ''],
    ['the audition has ended', 'at a table', 'plaza', '', ['海选已结束'], ''],
  ],
)('when %s %s, he reads why and comes back only by his own press', async (way, at, place, alert, toasts, later) => {
  const app = await startApp()
  await app.toHall()
  await places[at](app)
  // Spied on only after he has logged in, so that the expected count is 0.
  const login = vi.spyOn(app.servers.accounts, 'check')
  ways[way](app)
  await app.run(100)
  // From here a reconnect could succeed, so an app that didn't wait for his answer would show up
  // in the count.
  app.network.decideFate = null
  await app.run(60_000)
  expect([app.view, app.screen.toasts, login.mock.calls.length]).toEqual([[place, alert], toasts, 0])
  if (!alert) return
  app.screen.answer()
  await app.run(5000)
  expect([app.view, app.laterSingletons.roomCtrl.connect]).toEqual([[later, ''], later === 'gaming'])
})

test('a lobby that sends him away in place of a login is not asked again', async () => {
  const app = await startApp()
  const login = vi.spyOn(app.servers.accounts, 'check').mockReturnValue(null)
  // `startApp` resets the modules, so this import must follow it to get the same class that the
  // servers use.
  const { ClientLine } = await import('../../../server/line')
  // Keeps the real method before the spy replaces it; calling `this.send` inside the spy would
  // never end.
  const { send } = ClientLine.prototype
  vi.spyOn(ClientLine.prototype, 'send').mockImplementation(function (
    this: InstanceType<typeof ClientLine>,
    main,
    sub,
    ...more
  ) {
    if (sub === lmb.LMB_SUB_R_USER_LOGIN) send.call(this, main, lmb.LMB_SUB_R_USER_KICKED_OUT, reason(FOR_REPAIRS))
    else send.call(this, main, sub, ...more)
  })
  await app.toHall()
  await app.run(60_000)
  // The one check is his own login.
  expect([app.view, login.mock.calls.length]).toEqual([['loading', FOR_REPAIRS], 1])
})

test('a room that knows him elsewhere when he comes back to his table is not asked again before he is', async () => {
  const app = await startApp()
  await app.toHall()
  await app.enter(31)
  const { ClientLine } = await import('../../../server/line')
  const { send } = ClientLine.prototype
  const answer = vi.spyOn(ClientLine.prototype, 'send').mockImplementation(function (this: never, main, sub, ...more) {
    // Compares both numbers, so that the room's other messages pass unchanged.
    const isLogin = main === gs.GR_MDM_USER && sub === gs.GR_SUB_R_USER_LOGIN
    send.call(this, main, isLogin ? gs.GR_SUB_R_USER_LOGINOTHERWHERE : sub, ...more)
  })
  const login = vi.spyOn(app.servers.accounts, 'check')
  app.network.cut('ws://room:7001')
  await app.run(60_000)
  expect([app.view, login.mock.calls.length]).toEqual([['gaming', ELSEWHERE], 1])
  // Without this, the login that follows his answer would be turned into a dismissal too.
  answer.mockRestore()
  app.screen.answer()
  await app.run(5000)
  expect([app.view, app.laterSingletons.roomCtrl.connect]).toEqual([['gaming', ''], true])
})
