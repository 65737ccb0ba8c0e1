/** Runs the back end on this machine, for developing and trying out. It listens on the loopback address only. */
import { randomBytes, type ScryptOptions, scrypt } from 'node:crypto'
import { once } from 'node:events'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import { type WebSocket, WebSocketServer } from 'ws'
import { machineClock } from '../src/platform/base/clock'
import { md5Hex } from '../src/platform/io/digest'
import type { Socket } from '../src/platform/io/socket'
import { Backend } from './backend'
import { Database } from './database'
import { secretText } from './http/passes'
import { defaultPace } from './room/world'
import type { Shelves } from './shelves'
import { defaultTablePace } from './table/card-table'

const HOST = '127.0.0.1'
/** Replies with more bytes than this are compressed. Shorter replies fit into one network packet anyway. */
const WORTH_PACKING = 1000
/** Bytes of the longest request body or message; longer ones are refused. The app's longest packet fits. */
const LONGEST_BODY = 64 * 1024
/** How many bytes may wait on a connection until the client reads them. A connection with more is closed. */
const MOST_UNREAD = 1024 * 1024
const MOST_CONNECTIONS = 500

const setting = (name: string, usual: number) => Number(process.env[name] ?? usual)
const ports = {
  http: setting('HTTP_PORT', 8080),
  lobby: setting('LOBBY_PORT', 6004),
  room: setting('ROOM_PORT', 7001),
}
/** Origins of the pages that may call the web side. */
const pages = [HOST, 'localhost'].map((host) => `http://${host}:${setting('PAGE_PORT', 5173)}`)

/** The factor by which robots and tables act faster than usual. */
const haste = setting('HASTE', 1)
const hastened = (pace: Record<string, number>) =>
  Object.fromEntries(Object.entries(pace).map(([name, ms]) => [name, ms / haste]))

const folder = process.env.DATA_DIR ?? join(import.meta.dirname, '..', '.local')

/** A source of random numbers that nobody can predict, because tokens and passwords are made from it. */
const random = () => randomBytes(6).readUIntBE(0, 6) / 2 ** 48

/** Does work that needs the data folder. If the folder can't be used, the process ends with a message that says so. */
function inFolder<T>(work: () => T): T {
  try {
    return work()
  } catch (error) {
    return quit(`${folder} 无法使用（${(error as Error).message}）。请检查它，或用 DATA_DIR 另选一个目录。`)
  }
}

function readSecret(): string {
  const file = join(folder, 'secret')
  try {
    writeFileSync(file, randomBytes(16).toString('hex'), { flag: 'wx', mode: 0o600 })
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
  }
  return readFileSync(file, 'utf8').trim()
}

const database = inFolder(() => {
  mkdirSync(folder, { recursive: true, mode: 0o700 })
  return new Database(join(folder, 'data.mdb'))
})
if (database.hasOtherUser) quit(`另一个后端正在使用 ${folder}。请先结束它，或用 DATA_DIR 另选一个目录。`)
const shelves: Shelves = (name) => inFolder(() => database.shelves(name))

const outbox: (() => void)[] = []

/**
 * Saves all changes once the running code is done, and only then calls `say`, which sends an answer. So a crash never
 * leaves half of a purchase in the database, and never loses a purchase that the player has been told of.
 */
function afterSaving(say = () => {}): void {
  if (outbox.push(say) > 1) return
  queueMicrotask(() => {
    database.save()
    for (const each of outbox.splice(0)) each()
  })
}

/**
 * Runs `work` and saves the changes that `work` makes. `afterSaving` can be called first, because it saves only when
 * the running code is done.
 */
function saved(work: () => void): void {
  afterSaving()
  work()
}

const derived = promisify<string, string, number, ScryptOptions, Buffer>(scrypt)

const machine = machineClock()
const backend = new Backend({
  clock: {
    now: () => machine.now(),
    setTimeout: (run, ms) => machine.setTimeout(() => saved(run), ms),
    clearTimeout: (id) => machine.clearTimeout(id),
  },
  random,
  log: console.error,
  secret: inFolder(readSecret),
  host: HOST,
  ports,
  shelves,
  pace: hastened(defaultPace),
  tablePace: hastened(defaultTablePace),
  asksRealName: process.env.REAL_NAME === '1',
  derive: (text, salt, cost) => derived(text, salt, cost.dkLen, cost),
  deliver: (phone, code) => console.log(`验证码 ${code}（手机 ${phone}）`),
})

const allowed = {
  'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, DELETE',
  'Access-Control-Allow-Headers': [
    ...['content-type', 'action', 'version', 'range'],
    ...['appid', 'business-appid', 'business-headers', 'deviceid', 'nonce', 'sign', 'stage'].map(
      (name) => `x-qz-${name}`,
    ),
    ...['third-ad-id', 'third-ad-platform', 'timestamp', 'token', 'userid', 'version'].map((name) => `x-qz-${name}`),
  ].join(', '),
  'Access-Control-Max-Age': '600',
}

const packed = promisify<string | Uint8Array, Buffer>(gzip)

async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const { method = 'GET', url = '/', headers, rawHeaders } = request
  const { origin } = headers
  if (origin && pages.includes(origin)) response.setHeader('Access-Control-Allow-Origin', origin)
  response.setHeader('Vary', 'Origin, Accept-Encoding')
  if (method === 'OPTIONS') {
    response.writeHead(204, allowed).end()
    return
  }
  const pieces: Buffer[] = []
  let size = 0
  for await (const piece of request) {
    size += piece.length
    if (size > LONGEST_BODY) {
      response.writeHead(413, { Connection: 'close' }).end()
      return
    }
    pieces.push(piece)
  }
  const reply = await backend.request({
    method,
    url: `http://${headers.host}${url}`,
    body: Buffer.concat(pieces).toString(),
    headers: Array.from({ length: rawHeaders.length / 2 }, (_, i) => [rawHeaders[i * 2]!, rawHeaders[i * 2 + 1]!]),
  })
  await new Promise<void>(afterSaving)
  const isPacked = reply.body.length > WORTH_PACKING && /\bgzip\b/.test(String(headers['accept-encoding']))
  if (isPacked) response.setHeader('Content-Encoding', 'gzip')
  response.writeHead(reply.status, { 'Content-Type': reply.type, 'Cache-Control': 'no-store' })
  response.end(isPacked ? await packed(reply.body) : reply.body)
}

function lineServer(accept: (socket: Socket) => void): Server {
  const server = createServer((_request, response) => response.writeHead(426).end())
  // Switches off the automatic answers to pings. Browsers never send pings, but an attacker could send a flood of them.
  // The answers could then fill the memory, because `MOST_UNREAD` doesn't limit them.
  const lines = new WebSocketServer({ noServer: true, maxPayload: LONGEST_BODY, autoPong: false })
  return server.on('upgrade', (request, stream, head) =>
    lines.handleUpgrade(request, stream, head, (line) => accept(socketOf(line))),
  )
}

function socketOf(line: WebSocket): Socket {
  const socket: Socket = {
    get readyState() {
      return line.readyState
    },
    onopen: null,
    onmessage: null,
    onclose: null,
    onerror: null,
    send: (data) => afterSaving(() => (line.bufferedAmount > MOST_UNREAD ? line.terminate() : line.send(data))),
    close: () => afterSaving(() => line.close()),
  }
  line.on('message', (data: Buffer) => saved(() => socket.onmessage?.(new Uint8Array(data))))
  line.on('close', (code) => saved(() => socket.onclose?.(code, '')))
  line.on('error', () => saved(() => socket.onerror?.()))
  return socket
}

async function listen(server: Server, port: number, variable: string): Promise<void> {
  server.maxConnections = MOST_CONNECTIONS
  try {
    await once(server.listen(port, HOST), 'listening')
  } catch (error) {
    quit(`${(error as Error).message}。请用 ${variable} 另选一个端口。`)
  }
}

function quit(reason: string): never {
  console.error(`后端无法启动：${reason}`)
  process.exit(1)
}

const web = createServer((request, response) => {
  // `answer` fails only when the connection breaks off.
  answer(request, response).catch(() => response.destroy())
})
const lobby = lineServer((socket) => backend.lobby.accept(socket))
const rooms = lineServer((socket) => backend.rooms.accept(socket))
await listen(web, ports.http, 'HTTP_PORT')
await listen(lobby, ports.lobby, 'LOBBY_PORT')
await listen(rooms, ports.room, 'ROOM_PORT')

const [name, password] = ['player', secretText(random, 10)]
backend.addRegular(name, md5Hex(password))
afterSaving(() => {
  console.log(`后端已启动：http://${HOST}:${ports.http}，大厅 ${ports.lobby}，房间 ${ports.room}，数据 ${folder}`)
  console.log('登录：任意手机号，验证码显示在这里')
  console.log(`或账号 ${name}，密码 ${password}`)
  console.log(`礼品卡 ${[...backend.world.giftCards].join(' ')}`)
})
