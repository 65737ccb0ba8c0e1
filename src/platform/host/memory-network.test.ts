/*
 * Tests the in-memory network on a `HandClock` that the tests advance themselves, so delays, cuts
 * and timeouts come at exact times. `setUp` gives each test a fresh clock and network, and an echo
 * server whose closings land in the same `heard` list as the client's events, which makes their
 * order testable. Web calls collect their outcomes in a list of their own.
 */
import { expect, test } from 'vitest'
import { useClock } from '../base/clock'
import { HandClock } from '../base/hand-clock'
import type { Socket } from '../io/socket'
import { MemoryNetwork } from './memory-network'

const setUp = () => {
  const clock = new HandClock()
  useClock(clock)
  const network = new MemoryNetwork()
  const heard: string[] = []
  const servers: Socket[] = []
  const stop = network.listen('ws://lobby:1', (socket) => {
    servers.push(socket)
    socket.send(Uint8Array.of(0))
    socket.onmessage = (data) => socket.send(data)
    socket.onclose = (code) => heard.push(`server closed ${code}`)
  })
  const connect = () => {
    const socket = network.open('ws://lobby:1/')
    // Handlers can be set after `open`, because nothing arrives until the clock advances.
    socket.onopen = () => heard.push('open')
    socket.onmessage = (data) => heard.push(`message ${data.join(' ')}`)
    socket.onclose = (code) => heard.push(`closed ${code}`)
    socket.onerror = () => heard.push('error')
    clock.advance(10)
    return socket
  }
  // Empties the list, so each check sees only what came since the last one.
  const take = () => heard.splice(0)
  return { clock, network, servers, stop, connect, take }
}

test('messages come in order, whatever happens to them', () => {
  const { clock, network, connect, take } = setUp()
  const socket = connect()
  expect(take()).toEqual(['open', 'message 0'])
  network.decideFate = ({ toServer, data }) => {
    // Echoes start with the same byte, so without this line message 1 would be delayed again on
    // its way back.
    if (!toServer) return undefined
    return ({ 1: 500, 2: 'drop', 3: Uint8Array.of(9) } as const)[data[0] as 1 | 2 | 3]
  }
  for (const id of [1, 2, 3, 4]) socket.send(Uint8Array.of(id))
  clock.advance(400)
  expect(take()).toEqual([])
  // Message 1 arrives 1 + 500 = 501 ms after sending. 9 and 4 queue behind it, and the echoes need
  // 1 ms more.
  clock.advance(400)
  expect(take()).toEqual(['message 1', 'message 9', 'message 4'])
  socket.close()
  clock.advance(10)
  expect(take()).toEqual(['server closed 1000', 'closed 1000'])
})

test('both ends hear of a cut; a server that has gone refuses', () => {
  const { clock, network, connect, take, stop } = setUp()
  const socket = connect()
  take()
  network.decideFate = () => 'cut'
  socket.send(Uint8Array.of(1))
  clock.advance(10)
  expect(take()).toEqual(['closed 1006', 'server closed 1006'])
  // Opening consults `decideFate` too, so 'cut' would refuse the next connection.
  network.decideFate = null
  connect()
  stop()
  clock.advance(10)
  expect(take()).toEqual(['open', 'message 0', 'closed 1006', 'server closed 1006'])
  connect()
  expect(take()).toEqual(['error', 'closed 1006'])
  expect(network.openLines).toBe(0)
  expect(() => network.open('nowhere')).toThrow()
})

test('a request has exactly one outcome', async () => {
  const { clock, network } = setUp()
  network.serve('http://api/', async ({ url, body }) => ({ body: { url, body } }))
  network.serve('http://api/late', () => new Promise(() => {}))
  const outcomes: string[] = []
  const ask = async (url: string) => {
    network.http({ method: 'POST', url, body: 'b', timeout: 6000 }, (outcome) =>
      outcomes.push(outcome.kind === 'reply' ? new TextDecoder().decode(outcome.body) : outcome.kind),
    )
    // Runs past the 6000 ms timeout, so a second outcome would show up here.
    await clock.run(10000)
    return outcomes.splice(0)
  }
  expect(await ask('http://api/a')).toEqual(['{"url":"http://api/a","body":"b"}'])
  expect(await ask('http://api/late')).toEqual(['timeout'])
  expect(await ask('http://elsewhere/')).toEqual(['error'])
})
