/*
 * Plays whole visits to game rooms through the started app, against servers and a network that
 * each test can disturb. A test reaches the hall through `inHall`, enters a room, lets time pass
 * with `app.run`, and compares what the player sees. `app.view` pairs the scene with the overlay
 * or alert on top, where an empty text means that nothing covers the scene. Most disturbances go
 * through `app.network.decideFate`, which is asked about network events. They are set after the
 * hall is reached, so that they don't hit the first login.
 */
import { expect, test, vi } from 'vitest'
import type { LobbyContent } from '../../../server/lobby/game-tree'
import { type AppWorld, startApp } from './test-app'

const PLAIN = 31
const MATCHING = 32
const PRIVATE = 33

/** Puts the room `MATCHING` into the station of `PLAIN`. The rooms in `dead` get a port at which no server listens. */
const station =
  (...dead: number[]) =>
  ({ nodes, rooms }: LobbyContent) => {
    // Without ids, as in `station()`, each room keeps its port and the station just gains a second
    // room.
    for (const room of rooms) if (dead.includes(room.id)) room.port = 9
    nodes.push({ id: 4, parent: 2, type: 4, name: '匹配场', data: MATCHING, sort: 2, properties: '' })
  }

async function inHall(prepare?: (content: LobbyContent) => void): Promise<AppWorld> {
  const app = await startApp(prepare)
  await app.toHall()
  return app
}

test('a room that cannot be reached is replaced by one like it, under the same overlay', async () => {
  const app = await inHall(station(PLAIN))
  const overlays: string[] = []
  // This hook only watches: `undefined` lets the event proceed. It notes the overlay at each
  // opening, first for the dead room and then for its replacement, which gives two entries.
  app.network.decideFate = ({ kind }) => {
    if (kind === 'open') overlays.push(app.view[1]!)
    return undefined
  }
  await app.enter(PLAIN)
  expect([app.view, app.laterSingletons.roomCtrl.roomId, overlays]).toEqual([
    ['gaming', ''],
    MATCHING,
    ['loading', 'loading'],
  ])
  expect(app.screen.toasts).toEqual(['连接游戏房间失败，正在尝试重连，请稍后...'])
  // The hall counts as 0 sessions in the tests below, so 1 means that the failed attempt has left
  // no session behind.
  expect(app.open.sessions).toBe(1)
})

const FAILED = '房间初始化失败'
/**
 * The number names the stage that failed: 1 if no room answered, 2 if the game itself couldn't be
 * prepared.
 */
const leaving = (step: number) => [`进入房间失败(${step})，即将返回游戏大厅...`, FAILED]

test.each<[string, (app: AppWorld) => void, string[]]>([
  ['no room can be reached', () => {}, ['连接游戏房间失败，正在尝试重连，请稍后...', ...leaving(1)]],
  ['the game does not load', (app) => app.missing.add('game218'), leaving(2)],
  [
    'the game has not registered',
    (app) => {
      app.laterSingletons.roomCtrl.gameId = 0
      // Reading the game throws here instead of giving nothing, so the entry must also turn an
      // exception into the ordinary way back.
      vi.spyOn(app.laterSingletons.roomCtrl, 'game', 'get').mockImplementation(() => {
        throw new Error('none')
      })
    },
    leaving(2),
  ],
])('back to the hall when %s', async (_why, spoil, toasts) => {
  // Both rooms are dead in all three cases. The last two still expect no toast about the
  // connection, so the failure of the game has to end the entry first.
  const app = await inHall(station(PLAIN, MATCHING))
  spoil(app)
  await app.enter(PLAIN)
  await app.run(3000)
  expect([app.view, app.screen.toasts]).toEqual([['plaza', ''], toasts])
  expect([app.laterSingletons.roomCtrl.roomId, app.laterSingletons.logic.holdsRoom, app.open.sessions]).toEqual([
    0,
    false,
    0,
  ])
})

test('a refusal is told, then the hall is back', async () => {
  const app = await inHall()
  // Renewal succeeds, so the first refusal leads to a second login with the new token. The second
  // refusal finds `tokenRenewed` set and raises the alert.
  app.renew.mockImplementation(({ success }) => success({}))
  const refused = vi.spyOn(app.servers.accounts, 'check').mockReturnValue(null)
  await app.enter(PLAIN)
  expect(app.view).toEqual(['wait', '登录已失效，请重新登录'])
  // The long wait shows that no further login follows while the alert is open.
  await app.run(20000)
  expect(refused, 'and once more with a new token').toHaveBeenCalledTimes(2)
  app.screen.answer()
  await app.run()
  expect([app.view, app.open.sessions]).toEqual([['plaza', ''], 0])
})

test('a refusal at the table stays to be read when the lobby is back after it', async () => {
  const app = await inHall()
  await app.enter(PLAIN)
  app.renew.mockImplementation(({ success }) => success({}))
  const login = vi.spyOn(app.servers.accounts, 'check').mockReturnValue(null)
  // Keeps the lobby away while the room refuses the player, so that the lobby returns only after
  // the alert is up.
  app.network.decideFate = ({ url }) => (url.includes('lobby') ? 'cut' : undefined)
  app.network.cut()
  await app.run(5000)
  login.mockRestore()
  app.network.decideFate = null
  await app.run(10_000)
  expect([app.laterSingletons.plazaCtrl.working, app.view]).toEqual([true, ['gaming', '登录已失效，请重新登录']])
  app.screen.answer()
  await app.run()
  expect([app.view, app.open.sessions]).toEqual([['plaza', ''], 0])
})

test('a host that answers no login is passed over, in this entry and the next', async () => {
  const app = await inHall()
  const { server } = await import('../core/define')
  const { ClientLine } = await import('../../../server/line')
  // The first host accepts the connection but leaves the login unanswered. When the patience runs
  // out, `silentHosts` becomes 1, which is below the 2 configured hosts, so the session connects
  // again.
  server.gaming = [{ host: 'ws://mute' }, { host: 'ws://room' }]
  const around = { clock: app.clock, random: () => 0, log: () => {} }
  app.network.listen('ws://mute:7001', (socket) => void new ClientLine(socket, around, 'mute'))
  // The second entry gets no waiting time, so it succeeds only if it starts with the host that
  // worked before.
  for (const patience of [16_000, 0]) {
    await app.enter(PLAIN)
    await app.run(patience)
    expect([patience, app.view, app.laterSingletons.roomCtrl.roomId]).toEqual([patience, ['gaming', ''], PLAIN])
    app.laterSingletons.roomCtrl.exit()
    await app.run()
  }
})

test('who waits too long can leave or try again, and is asked in the end', async () => {
  const app = await inHall()
  app.stuck.add('game218')
  await app.enter(PLAIN)
  // Choosing another room doesn't change this entry.
  app.laterSingletons.plazaCtrl.enterRoom(MATCHING)
  expect(app.laterSingletons.roomCtrl.roomId).toBe(PLAIN)
  await app.run(7500)
  app.screen.cancelWaiting()
  expect(app.view).toEqual(['wait', '进入游戏失败，重试'])
  app.screen.answer()
  // This time the player doesn't cancel, and the same question has to appear by itself.
  await app.run(35000)
  expect(app.view).toEqual(['wait', '进入游戏失败，重试'])
  // The game must be loadable before the answer, because the answer starts the next try.
  app.stuck.clear()
  app.screen.answer()
  await app.run(3000)
  expect([app.view, app.open.sessions]).toEqual([['gaming', ''], 1])
})

test('who asks for another table just as his hand is dealt plays the hand', async () => {
  const app = await inHall()
  await app.enter(PLAIN)
  const { roomCtrl } = app.laterSingletons
  roomCtrl.ready()
  // The request for another table meets the deal. If the seat is refused while the player is in
  // play, `seatFailed` returns early, without an alert or an exit.
  roomCtrl.changeTable()
  await app.run(3000)
  expect([app.view, roomCtrl.self?.inPlay()]).toEqual([['gaming', ''], true])
})

test('a private room is created, entered and left', async () => {
  const app = await inHall()
  app.laterSingletons.plazaCtrl.createBox(218, 8, '')
  await app.run(3000)
  const { roomCtrl } = app.laterSingletons
  expect([app.view, roomCtrl.roomId, roomCtrl.type]).toEqual([['gaming', ''], PRIVATE, '包厢'])
  expect(roomCtrl.client?.getMyself()?.inSit()).toBe(true)
})

test('a wrong number that is answered late takes nothing from the room that he creates instead', async () => {
  const app = await inHall()
  // Holds back just the first answer from a server by 8500 ms, then removes itself. The new room
  // is requested after 8200 ms, so the old answer arrives about 300 ms into that entry.
  app.network.decideFate = ({ toServer }) => {
    if (toServer) return undefined
    app.network.decideFate = null
    return 8500
  }
  app.laterSingletons.plazaCtrl.joinBox(1)
  await app.run(8200)
  app.laterSingletons.plazaCtrl.createBox(218, 8, '')
  await app.run(3000)
  expect([app.view, app.laterSingletons.roomCtrl.client?.getMyself()?.inSit()]).toEqual([['gaming', ''], true])
})

test('an app that starts again leads back into the running game, though the room is not there at once', async () => {
  const app = await inHall()
  await app.enter(PLAIN)
  app.laterSingletons.roomCtrl.ready()
  await app.run(3000)
  expect(app.laterSingletons.roomCtrl.self?.inPlay()).toBe(true)
  app.network.cut()
  app.laterSingletons.logic.logout()
  await app.run()
  // Cuts the first event on the way to the room and then removes itself, so the next attempt gets
  // through.
  app.network.decideFate = ({ url }) => {
    if (!url.includes('room')) return undefined
    app.network.decideFate = null
    return 'cut'
  }
  await app.toHall()
  await app.run(3000)
  expect(app.scenes.slice(-3)).toEqual(['loading', 'wait', 'gaming'])
  expect([app.view[1], app.laterSingletons.roomCtrl.client?.getMyself()?.inPlay()]).toEqual(['', true])
})

test('one overlay stands until both the lobby and the room are back', async () => {
  const app = await inHall()
  await app.enter(PLAIN)
  let down = true
  // `down` is read at each event, so clearing it later brings the room back without a new hook.
  // The lobby isn't affected and returns first.
  app.network.decideFate = ({ kind, url }) => (down && kind === 'open' && url.includes('room') ? 'cut' : undefined)
  app.network.cut()
  await app.run(1500)
  expect([app.view[1], app.laterSingletons.plazaCtrl.working, app.laterSingletons.roomCtrl.connect]).toEqual([
    'reconnect',
    true,
    false,
  ])
  down = false
  await app.run(1500)
  expect([app.view[1], app.laterSingletons.roomCtrl.connect]).toEqual(['', true])
})

test('a table is found again at the port that the lobby names now', async () => {
  // Keeps a reference to the lobby's own list, so that the ports can be changed while the app is
  // running.
  let rooms: LobbyContent['rooms'] = []
  const app = await inHall((content) => {
    rooms = content.rooms
  })
  await app.enter(PLAIN)
  for (const room of rooms) room.port = 7002
  app.network.listen('ws://room:7002', (socket) => app.servers.rooms.accept(socket))
  // The old port stays closed, so the table can be reached only through 7002.
  app.network.decideFate = ({ url }) => (url.includes(':7001') ? 'cut' : undefined)
  app.network.cut()
  await app.run(5000)
  expect([app.view, app.laterSingletons.roomCtrl.connect]).toEqual([['gaming', ''], true])
})

test('a change of room keeps the table on screen', async () => {
  const app = await inHall(station())
  await app.enter(PLAIN)
  app.laterSingletons.roomCtrl.changeRoom(MATCHING)
  await app.run(3000)
  expect([app.view, app.laterSingletons.roomCtrl.info?.getId()]).toEqual([['gaming', ''], MATCHING])
  expect(app.laterSingletons.roomCtrl.self?.inSit()).toBe(true)
  // A single entry proves that the table scene wasn't left and opened again during the change.
  expect(app.scenes.filter((scene) => scene === 'gaming')).toHaveLength(1)
})
