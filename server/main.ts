/** Runs the back end on this machine, for developing and trying out. It listens on the loopback address only. */
import { randomBytes } from 'node:crypto'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { join } from 'node:path'
import { WebSocketServer } from 'ws'
import { machineClock } from '../src/platform/base/clock'
import { md5Hex } from '../src/platform/io/digest'
import type { Socket } from '../src/platform/io/socket'
import { Backend } from './backend'
import { secretText } from './http/passes'

const HOST = '127.0.0.1'
const LONGEST_BODY = 1024 * 1024

const setting = (name: string, usual: number) => Number(process.env[name] ?? usual)
const ports = {
  http: setting('HTTP_PORT', 8080),
  lobby: setting('LOBBY_PORT', 6004),
  room: setting('ROOM_PORT', 7001),
}
/** The pages that may ask the web side. */
const pages = (process.env.APP_ORIGINS ?? 'http://127.0.0.1:5173,http://localhost:5173').split(',')

/** Nobody guesses it. */
const random = () => randomBytes(6).readUIntBE(0, 6) / 2 ** 48

function readSecret(): string {
  const folder = join(import.meta.dirname, '..', '.local')
  const file = join(folder, 'secret')
  mkdirSync(folder, { recursive: true })
  try {
    writeFileSync(file, randomBytes(16).toString('hex'), { flag: 'wx', mode: 0o600 })
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error
  }
  return readFileSync(file, 'utf8').trim()
}

const backend = new Backend({
  ...{ clock: machineClock(), random, log: console.error, secret: readSecret(), host: HOST, ports },
  asksRealName: process.env.REAL_NAME === '1',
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

async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const { method = 'GET', url = '/', headers, rawHeaders } = request
  const { origin } = headers
  if (origin && pages.includes(origin)) response.setHeader('Access-Control-Allow-Origin', origin)
  response.setHeader('Vary', 'Origin')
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
  const reply = backend.request({
    ...{ method, url: `http://${headers.host}${url}`, body: Buffer.concat(pieces).toString() },
    headers: Array.from({ length: rawHeaders.length / 2 }, (_, i) => [rawHeaders[i * 2]!, rawHeaders[i * 2 + 1]!]),
  })
  response.writeHead(reply.status, { 'Content-Type': reply.type, 'Cache-Control': 'no-store' }).end(reply.body)
}

function listen(port: number, accept: (socket: Socket) => void): void {
  const server = new WebSocketServer({ host: HOST, port, maxPayload: LONGEST_BODY })
  server.on('error', quit)
  server.on('connection', (line) => {
    const socket: Socket = {
      get readyState() {
        return line.readyState
      },
      ...{ onopen: null, onmessage: null, onclose: null, onerror: null },
      send: (data) => line.send(data),
      close: () => line.close(),
    }
    line.on('message', (data: Buffer) => socket.onmessage?.(new Uint8Array(data)))
    line.on('close', (code) => socket.onclose?.(code, ''))
    line.on('error', () => socket.onerror?.())
    accept(socket)
  })
}

function quit(error: Error): never {
  console.error(`后端无法启动：${error.message}`)
  process.exit(1)
}

const web = createServer((request, response) => {
  // Only a line that breaks off ends here.
  answer(request, response).catch(() => response.destroy())
})
web.on('error', quit)
web.listen(ports.http, HOST, () => {
  const [name, password] = ['player', secretText(random, 10)]
  backend.addRegular(name, md5Hex(password))
  console.log(`后端已启动：http://${HOST}:${ports.http}，大厅 ${ports.lobby}，房间 ${ports.room}`)
  console.log('登录：任意手机号，验证码显示在这里')
  console.log(`或账号 ${name}，密码 ${password}`)
  console.log(`礼品卡 ${[...backend.world.giftCards].join(' ')}`)
})
listen(ports.lobby, (socket) => backend.lobby.accept(socket))
listen(ports.room, (socket) => backend.rooms.accept(socket))
