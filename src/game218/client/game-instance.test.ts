/*
 * Plays whole visits to the game: entering a table, leaving it, being put out of it, dissolving a
 * private room, and failing to open a recording. Each test begins with `startGame`, which starts
 * the app, puts a stub in place of the table's screen and ties the game's prefab to the app's
 * state changes. The tests then act through `GameInstance`, `logic` or the event bus, let time
 * pass with `run`, and compare the view, the toasts and the events heard. Their steps build on
 * each other, so the order within a test matters.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { PLAIN } from '../../../server/room/test-servers'
import { startApp } from '../../framework/session/test-app'
import type { BusEvent } from '../../net/core/mvc'
import { gs_opcodes } from '../../net/defs/gs-opcodes'
import type { GameClient } from './game-client'

// Loading so many modules for the first time takes long, and shouldn't count as the time of the first test.
beforeAll(() => import('./register'), 60000)

/** The app with the game's script loaded; like the shell, it opens the game's prefab with the game. */
async function startGame() {
  const app = await startApp()
  await import('./register')
  const { GameInstance } = await import('./game-instance')
  const { GameEntryComponent } = await import('./game-entry-component')
  const { GameDataManager } = await import('./game-data-manager')
  const { CardViewManager } = await import('./card-view-manager')
  const { gameScreens } = await import('./screens')
  const { ServiceCenter } = await import('../../framework/core/service-center')
  const { Node } = await import('../../platform/engine/node')
  const { stage } = await import('../../platform/engine/stage')
  Object.assign(ServiceCenter.instance.getService('ResService')!, { clearRes: vi.fn() })
  // `GameEntryComponent` needs no more of a screen than `dispose`. The stub must be in
  // `gameScreens` before a table is entered, because `openTable` looks it up when the prefab
  // starts.
  const table = { mountToRoot: vi.fn(async () => ({ dispose: vi.fn() })) }
  Object.assign(gameScreens, { GameRootComp: table })
  stage.start()
  const game = new Node()
  app.mvc.on(app.EVT.GameStateChange, ({ code, replayCtx }) => {
    // The old prefab goes first on any state change. Code 2 then builds a table and code 4 a
    // recording, while other codes leave the node empty.
    game.removeChildren(true)
    if (code !== 2 && code !== 4) return
    const prefab = new Node()
    // The mode is set before the prefab joins the tree, since `start` chooses between table and
    // recording by the stored context.
    prefab.addComponent(GameEntryComponent).setEntryMode(code === 2 ? 'game' : 'replay', replayCtx)
    game.addChild(prefab)
  })
  stage.root.addChild(game)
  await app.toHall()
  /** Collects the payloads of an event from now on. */
  const hear = (name: BusEvent) => {
    const heard: unknown[] = []
    app.mvc.on(name, (payload: unknown) => heard.push(payload))
    return heard
  }
  return { ...app, app, GameInstance, GameDataManager, CardViewManager, gameScreens, table, hear }
}

test('a player leaves the table between two hands, and nothing of the game stays', async () => {
  const { app, laterSingletons, run, screen, servers, table, ...game } = await startGame()
  await app.enter(PLAIN)
  expect(table.mountToRoot).toHaveBeenCalledTimes(1)
  const before = [game.GameInstance.instance, game.GameDataManager.instance, game.CardViewManager.inst]
  // Leaves a card behind on purpose, so that the empty hand at the end of the test shows that it
  // was cleared.
  game.CardViewManager.inst.setCards([0x11])

  // The room deals the hand before it hears that he wants to leave. Another operator's room says that it refuses.
  game.GameInstance.instance.ready()
  game.GameInstance.instance.exit()
  await run(2000)
  servers.tables[0]!.host.sendFrame(0, gs_opcodes.GR_SUB_R_FRAME_SAFE_STANDUP, false)
  await run(500)
  const client = laterSingletons.roomCtrl.client as GameClient
  expect([client.inPlay(), client.isInitComplete]).toEqual([true, true])
  game.GameInstance.instance.exit()
  await run(500)
  expect([app.view, screen.toasts]).toEqual([
    ['gaming', ''],
    ['您正在游戏中', '您正在游戏中'],
  ])

  servers.tables[0]!.end(100)
  await run(500)
  // Drops what the app sends to the room, so the request to leave stays unanswered. The player is
  // still at the table after 2500 and in the hall by 3500, so leaving doesn't depend on the
  // answer.
  app.network.decideFate = ({ toServer, url }) => (toServer && url.includes('room') ? 'drop' : undefined)
  game.GameInstance.instance.exit()
  await run(2500)
  expect(app.view[0], 'the room does not answer').toBe('gaming')
  await run(1000)
  app.network.decideFate = null
  expect(app.view).toEqual(['plaza', ''])
  const after = [game.GameInstance.instance, game.GameDataManager.instance, game.CardViewManager.inst]
  // Compares identities: after leaving, each `instance` must be a new object, not the old one
  // emptied.
  expect(after.map((each, index) => each === before[index])).toEqual([false, false, false])
  expect(game.CardViewManager.inst.getCurrentHandIds()).toEqual([])

  // He leaves again before the table has loaded.
  let load = () => {}
  // The table's promise stays pending until `load` is called. By then the prefab is gone, so
  // `show` must dispose the late screen exactly once.
  const dispose = vi.fn()
  table.mountToRoot.mockReturnValue(
    new Promise((done) => {
      load = () => done({ dispose })
    }),
  )
  await app.enter(PLAIN)
  game.GameInstance.instance.exit()
  await run(500)
  load()
  await run()
  expect([app.view, dispose.mock.calls.length]).toEqual([['plaza', ''], 1])
  expect(servers.log).toEqual([])
})

test('who is put out of the room keeps the table and opens the room again from there', async () => {
  const { app, laterSingletons, run, mvc, EVT, GameInstance, hear } = await startGame()
  await app.enter(PLAIN)
  const gone = hear('RoomGoneStayStart')
  const opened = hear(EVT.RoomInited)
  mvc.send(EVT.BeKickedoutOfRoom, 1)
  expect([app.view, gone.length, laterSingletons.roomCtrl.client]).toEqual([['gaming', ''], 1, null])
  const game = GameInstance.instance
  game.start()
  // The second call comes while the first is still opening the room, and must not open another:
  // `RoomInited` is heard once.
  game.start()
  await run(2000)
  expect(opened).toEqual([true])

  // With this mark, the same event no longer keeps the table. The player gets an alert and ends in
  // the hall, even though the answer is `false`.
  laterSingletons.roomCtrl.markReconnectEntry()
  mvc.send(EVT.BeKickedoutOfRoom, 1)
  expect(app.screen.alert?.message).toBe('游戏已结束，即将返回大厅')
  app.screen.answer(false)
  await run()
  expect(app.view).toEqual(['plaza', ''])
})

test('a private room is left when the others agree or before it begins, and shows its last hand', async () => {
  const { app, laterSingletons, run, mvc, EVT, GameInstance, gameScreens, hear } = await startGame()
  const dissolving = { isShowing: false, mountOrTell: vi.fn(async () => {}) }
  gameScreens.BoxDissolveComp = dissolving
  laterSingletons.plazaCtrl.createBox(218, 8, '')
  await run(3000)
  expect(laterSingletons.roomCtrl.box).toBe(true)
  const game = GameInstance.instance
  game.exit()
  expect(app.screen.alert?.message).toBe('确定解散牌桌吗？')
  app.screen.answer(false)

  // From round 1 on, the room counts as begun, so `exit` offers to ask the others instead of
  // dissolving the room at once.
  vi.spyOn(laterSingletons.roomCtrl.client!, 'getCurrentRound').mockReturnValue(1)
  game.exit()
  expect(app.screen.alert?.message).toBe('是否需要申请解散？')
  app.screen.answer()
  expect(dissolving.mountOrTell).toHaveBeenCalledWith(false, { mode: 'initiator', isModal: true, onlyOne: true })

  const ends = hear('GameEnd')
  // With end data stored, the first dismissal sends `GameEnd` with `boxDismiss` added and stays at
  // the table. The second one leads to the hall.
  game.boxDismissEndData = { reason: 1 } as never
  mvc.send(EVT.BoxRoomDismissed)
  expect([ends, app.view]).toEqual([[{ reason: 1, boxDismiss: true }], ['gaming', '']])
  mvc.send(EVT.BoxRoomDismissed)
  await run()
  expect(app.view).toEqual(['plaza', ''])
})

test('a recording that cannot be shown leads back to the hall', async () => {
  const { app, laterSingletons, run, gameScreens, EVT, hear } = await startGame()
  const openReplay = vi.fn(async () => Promise.reject(new Error('文件损坏')))
  // Because a provider is already set, `openReplay` skips loading the bundle and fails only at the
  // rejected promise. Its message becomes the `reason` in both the event and the toast.
  gameScreens.ReplayProvider218 = { instance: { openReplay } }
  const failed = hear(EVT.ReplayEnterFailed)
  const replayCtx = { uuid: 'r1', mainUid: 1 }
  const { CMD } = await import('../../framework/core/cmd')
  laterSingletons.logic.handle(CMD.EnterReplay, { gameId: 218, replayCtx })
  await run()
  expect(openReplay).toHaveBeenCalledWith(replayCtx)
  expect(failed).toEqual([{ gameId: 218, replayId: 'r1', reason: '文件损坏' }])
  expect([app.view, app.screen.toasts]).toEqual([['plaza', ''], ['进入回放失败：文件损坏']])
})
