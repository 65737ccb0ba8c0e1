/*
 * Runs a real client session against the back end in memory, with one hand-moved clock and one
 * network for both. A purchase made on the server must show up in `theMyself`, which the session
 * fills. The second round uses the same account and token after a restart, so both must outlive
 * it.
 */
import { expect, test } from 'vitest'
import { type ClientSession, ServerConfig } from '../src/net/core/client-session'
import { theMyself } from '../src/net/lobby/model/plaza-user'
import { PlazaSession } from '../src/net/lobby/plaza-session'
import { useClock } from '../src/platform/base/clock'
import { HandClock } from '../src/platform/base/hand-clock'
import { MemoryNetwork } from '../src/platform/host/memory-network'
import { useSockets } from '../src/platform/io/socket'
import { purchase } from './http/mall'
import { MemoryBackend } from './memory'

test('a login of the web side opens the lobby, which tells of purchases, also after a restart', () => {
  const clock = new HandClock()
  const network = new MemoryNetwork()
  useClock(clock)
  useSockets(network.open)
  const server = new MemoryBackend({ clock, network })
  const { accounts, world } = server.backend
  const account = accounts.create()
  const { id } = account.user
  const { oauth_token } = accounts.login(account)

  const run = (session: ClientSession) => {
    // Moves the clock by 600 ms in steps of 10, since nothing else here advances it.
    for (let i = 0; i < 60; i++) {
      clock.advance(10)
      session.update(0)
    }
  }
  const enter = () => {
    const session = new PlazaSession()
    session.addServerConfig(new ServerConfig('lobby', 'ws://127.0.0.1', 6004))
    session.connect(0)
    run(session)
    session.sendOAuthTokenLogin(id, oauth_token)
    run(session)
    return session
  }
  const buyWildCard = (session: ClientSession) => {
    purchase(world, account, { id: 185531, count: 1 })
    run(session)
  }

  buyWildCard(enter())
  expect(theMyself).toMatchObject({ Id: id, happyBean: 40000 })
  server.restart()
  expect(network.openLines).toBe(0)
  buyWildCard(enter())
  // One more purchase takes 20000 from the 40000 left before the restart, so the balance was kept.
  expect(theMyself.happyBean).toBe(20000)
  expect(server.complaints).toEqual([])
  server.close()
})
