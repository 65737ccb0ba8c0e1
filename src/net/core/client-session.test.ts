/*
 * Runs a `ClientSession` and its real `ClientSocket` against a server played by the test, without
 * a network or real time. Before each test, the clock is replaced by one that moves on
 * `time.advance`, and the socket factory by one that stores each new `Line` in `lines`. A test
 * acts on the newest line, which calls the handlers of `ClientSocket`. These only queue events and
 * packets, so a signal shows up after `update`, which is why most checks go through `heard`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useClock } from '../../platform/base/clock'
import { HandClock } from '../../platform/base/hand-clock'
import { type Socket, useSockets } from '../../platform/io/socket'
import { SIG_NAME } from '../defs/sig-tag'
import { ClientPacket } from './client-packet'
import { ClientSession, ServerConfig } from './client-session'
import { composeMessage, readMessage } from './packet'
import { SocketDataCrypt } from './socket-data-crypt'

/** A connection in memory. Tests call its methods to act as the server. */
class Line implements Socket {
  readyState = 0
  onopen: Socket['onopen'] = null
  onmessage: Socket['onmessage'] = null
  onclose: Socket['onclose'] = null
  onerror: Socket['onerror'] = null
  readonly got: ClientPacket[] = []
  /**
   * The server's end of the scrambling. Its keys change with each packet, so it must process the
   * same messages in the same order as the client, and each line needs its own.
   */
  private readonly crypt = new SocketDataCrypt()

  constructor(readonly url: string) {}

  send(data: Uint8Array) {
    this.got.push(readMessage(data, this.crypt) as ClientPacket)
  }

  close() {
    // Stops at closing and doesn't call `onclose`, so a signal about the end must come from the
    // client's own reports.
    this.readyState = 2
  }

  open() {
    this.readyState = 1
    this.onopen?.()
  }

  /**
   * Refuses the connection with the same steps as a browser: `readyState` changes, `onerror` is called, `onclose` is
   * called.
   */
  refuse() {
    this.readyState = 3
    this.onerror?.()
    // `ClientSocket` has already removed this handler while handling `onerror`, so a refusal
    // queues one event, not two.
    this.onclose?.(1006, '')
  }

  say(main: number, sub: number, requestId = 0, payload?: string, change?: (message: Uint8Array) => Uint8Array) {
    const packet = new ClientPacket(requestId, main, sub)
    packet.str(payload)
    const message = composeMessage(packet, this.crypt) as Uint8Array
    this.onmessage?.(change ? change(message) : message)
  }
}

class Session extends ClientSession {
  signals: unknown[][] = []
  /**
   * The same queue object as the protected `recvQueue`, so tests see packets as they arrive.
   */
  packets = this.recvQueue

  constructor(...hosts: string[]) {
    super()
    for (const host of hosts) this.addServerConfig(new ServerConfig('room', host, 80))
    this.on('all', (id: string, args: unknown[]) => this.signals.push([Number(id), ...args]))
  }

  /** Updates the session ten times, and returns the signals that the session has fired meanwhile. */
  heard() {
    this.signals = []
    // One `update` handles at most one event, and an event may start the next attempt. An event
    // that ends the connection stays queued while packets wait.
    for (let i = 0; i < 10; i++) this.update()
    return this.signals
  }
}

const { sigConnectError, sigConnectSuccess, sigConnectClosed } = SIG_NAME
let time: HandClock
let lines: Line[]
const line = () => lines.at(-1) as Line

beforeEach(() => {
  time = new HandClock()
  useClock(time)
  lines = []
  useSockets((url) => {
    if (url.startsWith('bad')) throw new SyntaxError(url)
    lines.push(new Line(url))
    return line()
  })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

function connected(): Session {
  const session = new Session('ws://a')
  session.connect(0)
  line().open()
  session.heard()
  return session
}

test('every server is tried once, whatever is wrong with it', () => {
  const session = new Session('ws://a', 'bad', 'ws://c')
  expect(session.connect(3)).toBe(false)
  // 'bad' throws at once and counts as the first try. The update moves on to index 2, and the
  // refusal there to (2 + 1) % 3 = 0, the third and last try.
  session.connect(1)
  session.update()
  expect(line().url).toBe('ws://c:80/')
  expect(session.connect(0)).toBe(false)
  line().refuse()
  expect(session.heard()).toEqual([])
  expect(line().url).toBe('ws://a:80/')
  const last = line()
  time.advance(3000)
  expect(session.heard()).toEqual([[sigConnectError, -4, '连接超时']])
  expect(last.readyState).toBe(2)

  session.connect(2)
  line().open()
  expect(session.heard()).toEqual([[sigConnectSuccess]])
  expect(session.getLastOkIndex()).toBe(2)
})

test('one event of the socket an update, in their order', () => {
  const session = new Session('ws://a')
  for (const socketEvent of [1, 2, 3]) session.queueSocketEvent({ socketEvent, errorCode: -socketEvent, errorMsg: 'x' })
  // The failure gives no signal: no server has been tried yet, so the session makes an attempt
  // instead.
  session.update()
  expect(session.signals).toEqual([])
  session.update()
  expect(session.signals).toEqual([[sigConnectSuccess]])
  session.update()
  expect(session.signals.at(-1)).toEqual([sigConnectClosed, -3, 'x'])
})

test('probes are answered and measured, and never reach the session', () => {
  const session = connected()
  const [probe] = line().got
  expect([probe?.getMainOpcode(), probe?.getSubOpcode()]).toEqual([0, 1])
  expect(probe?.getRequestId()).toBe(Number(String(time.now()).slice(5)))

  time.advance(81)
  for (const sub of [5, 2, 3, 4, 200]) line().say(0, sub)
  // The answer (5) came 81 ms after the probe, and half of that, rounded down, is 40.
  expect(session.getNetworkLag()).toBe(40)
  line().say(0, 1, 77, 'PP')
  const answer = line().got.at(-1)
  expect([answer?.getSubOpcode(), answer?.getRequestId(), answer?.str().length]).toEqual([5, 77, 2])
  expect(session.packets.empty()).toBe(true)

  line().say(3, 4, 5, 'body')
  expect(session.packets.try_pop().result?.getMainOpcode()).toBe(3)
  expect(session.packets.try_pop()).toEqual({ bl: false, result: null })
})

test('a line that stays silent after a probe is given up', () => {
  const session = connected()
  time.advance(5000)
  line().say(1, 1)
  // A packet left waiting would hold back the close signal expected below.
  session.packets.clean()
  time.advance(6000)
  // The message at 5000 restarts the timer, so the second probe goes out at 11000 and the
  // connection ends at 17000.
  expect(line().got).toHaveLength(2)
  time.advance(5999)
  expect(session.heard()).toEqual([])
  time.advance(1)
  expect(session.heard()).toEqual([[sigConnectClosed, -3, '心跳超时']])
  time.advance(60000)
  expect(session.heard()).toEqual([])
})

const patched = (at: number, value: number) => (message: Uint8Array) => {
  // Changes the message in place. A byte wraps from 255 to 0, so adding 1 gives a different value
  // in any case.
  message[at] = value
  return message
}

test.each<[string, (message: Uint8Array) => Uint8Array, boolean]>([
  ['a short head', patched(0, 15), true],
  ['another version', patched(4, 0), true],
  ['a wrong check code', (m) => patched(36, (m[36] as number) + 1)(m), true],
  ['ten bytes', (m) => m.slice(0, 10), false],
])('bad data ends the connection, cut data is dropped: %s', (_, change, ends) => {
  const session = connected()
  line().say(1, 1, 0, '', change)
  expect(session.heard()).toEqual(ends ? [[sigConnectClosed, -1, '数据错误']] : [])
  expect(session.isClosed()).toBe(ends)
  expect(session.packets.empty()).toBe(true)
  time.advance(60000)
  // Cut data doesn't restart the timers, so the first probe still times out and gives one signal.
  // After bad data, no timer is left.
  expect(session.heard()).toHaveLength(ends ? 0 : 1)
})

test('a session that nobody updates closes instead of filling up', () => {
  const session = connected()
  for (let i = 0; i < 1000; i++) line().say(1, 1)
  expect(session.packets.size()).toBe(1000)
  line().say(1, 1)
  // The session closes the line itself, which queues no event, so `heard` is empty.
  expect([session.packets.size(), session.isClosed(), session.heard()]).toEqual([0, true, []])
})

test('after many failures a connection that the browser holds back gets its time', () => {
  const session = new Session('ws://a')
  for (let i = 0; i < 12; i++) {
    session.connect(0)
    line().refuse()
    session.heard()
  }
  session.connect(0)
  // Lies between the usual limit of 3000 ms and the longer one of 8000 ms. Under the usual limit
  // the line would already be given up, and `open` would reach no handler.
  time.advance(5000)
  line().open()
  expect(session.heard()).toEqual([[sigConnectSuccess]])
})
