/*
 * Takes one player through a whole session in a single app: login, hall, table, a cut connection,
 * leaving, logout and the login of a second player. Since the steps share the app, whatever one
 * step fails to tidy up spoils the checks of a later one.
 */
import { expect, test } from 'vitest'
import { startApp } from './test-app'

const PLAIN = 31

test('a player goes to the hall, to a table, back after a lost line, and makes way for another', async () => {
  const app = await startApp()
  const { laterSingletons, servers, network, run } = app
  const { mySelf } = await import('../managers/my-self')
  expect(app.view).toEqual(['loading', ''])
  await app.toHall()
  expect(app.view).toEqual(['plaza', ''])
  expect([mySelf.UID, laterSingletons.plazaCtrl.working]).toEqual([1, true])

  await app.enter(PLAIN)
  expect(app.view).toEqual(['gaming', ''])
  expect(laterSingletons.roomCtrl.client?.getMyself()?.inSit()).toBe(true)

  // The player must stay at the table, with no alert, while the connections to the lobby and the
  // room both come back.
  network.cut()
  await run(5000)
  expect(app.view).toEqual(['gaming', ''])
  expect([
    laterSingletons.plazaCtrl.working,
    laterSingletons.roomCtrl.connect,
    laterSingletons.roomCtrl.reconnectEntry,
  ]).toEqual([true, true, true])

  laterSingletons.roomCtrl.exitWith({ from: 'game' })
  await run()
  expect([app.view, laterSingletons.roomCtrl.roomId, app.open.sessions]).toEqual([['plaza', ''], 0, 0])

  laterSingletons.logic.logout()
  await run()
  expect([app.view, network.openLines, mySelf.UID]).toEqual([['loading', ''], 0, 1])
  await app.toHall(2)
  expect([app.view, mySelf.UID, mySelf.name]).toEqual([['plaza', ''], 2, '玩家2'])
  expect(servers.log).toEqual([])
})
