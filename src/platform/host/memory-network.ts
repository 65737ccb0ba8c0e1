import { clock } from '../base/clock'
import { guarded } from '../base/errors'
import type { Transfer } from '../engine/transfer'
import type { HttpClient, HttpOutcome, HttpRequest } from '../io/http'
import type { Socket } from '../io/socket'

/** A piece of data on its way between the app and a server. */
export interface Passage {
  /** 'open' and 'message' belong to a web socket, 'request' and 'reply' to a web call, 'piece' to a file download. */
  kind: 'open' | 'message' | 'request' | 'reply' | 'piece'
  url: string
  toServer: boolean
  data: Uint8Array
}

/**
 * What the network does with a `Passage`: 'drop' loses the data silently, 'cut' ends the connection, a number delays
 * the data by milliseconds, and bytes replace the data. Undefined delivers the data unchanged.
 */
export type Fate = 'drop' | 'cut' | number | Uint8Array | undefined

export interface MemoryReply {
  /** The HTTP status; 200 by default. */
  status?: number
  /** Texts and bytes are sent as they are, anything else as JSON. */
  body?: unknown
}

export type MemoryRoute = (request: HttpRequest) => MemoryReply | Promise<MemoryReply>

const NOTHING = new Uint8Array()
const PIECE = 16 * 1024

/** The network in memory, with servers that tests add. Its delays run on `clock`. */
export class MemoryNetwork {
  /** Milliseconds that everything takes to arrive. */
  delay = 1
  /** Decides for each `Passage` whether and how it arrives. If null, everything arrives unchanged. */
  decideFate: ((passage: Passage) => Fate) | null = null

  private readonly listeners = new Map<string, (socket: Socket, url: string) => void>()
  private readonly routes = new Map<string, MemoryRoute>()
  private readonly lines = new Set<Line>()

  /**
   * Calls `accept` for each connection that is opened to an address such as "ws://127.0.0.1:8001". Returns a function
   * that closes the address and cuts its connections.
   */
  listen(address: string, accept: (socket: Socket, url: string) => void): () => void {
    const place = placeOf(address)
    this.listeners.set(place, accept)
    return () => {
      this.listeners.delete(place)
      this.cut(address)
    }
  }

  /**
   * Lets `route` answer all web calls whose address begins with `prefix`. If several prefixes fit, the longest counts.
   * Returns a function that removes the route.
   */
  serve(prefix: string, route: MemoryRoute): () => void {
    this.routes.set(prefix, route)
    return () => this.routes.delete(prefix)
  }

  /** Cuts the connections to an address, or all connections if no address is given. */
  cut(address?: string): void {
    for (const line of [...this.lines]) if (!address || placeOf(line.url) === placeOf(address)) line.cut()
  }

  get openLines(): number {
    return this.lines.size
  }

  /** Opens a connection to a server. Throws for an invalid address, as the browser does. */
  readonly open = (url: string): Socket => {
    const place = placeOf(url)
    const line = new Line(url, this, () => this.lines.delete(line))
    const fate = this.fateOf({ kind: 'open', url, toServer: true, data: NOTHING })
    if (fate !== 'drop')
      line.later(true, typeof fate === 'number' ? fate : 0, () => {
        const accept = fate === 'cut' ? undefined : this.listeners.get(place)
        if (!accept) return line.refuse()
        this.lines.add(line)
        line.accept((socket) => accept(socket, url))
      })
    return line.client
  }

  readonly http: HttpClient = (request, done) => {
    const { url } = request
    let open = true
    const finish = (outcome: HttpOutcome) => {
      if (!open) return
      open = false
      clock.clearTimeout(timer)
      done(outcome)
    }
    const lost = (message: string) => finish({ kind: 'error', progress: 1, message })
    const timer = clock.setTimeout(() => finish({ kind: 'timeout', progress: 1, message: 'timeout' }), request.timeout)
    const answer = async (route: MemoryRoute) => {
      const reply = await route(request)
      const body = bytesOf(reply.body)
      this.pass({ kind: 'reply', url, toServer: false, data: body }, lost, (data) =>
        finish({ kind: 'reply', status: reply.status ?? 200, body: data }),
      )
    }
    this.pass({ kind: 'request', url, toServer: true, data: bytesOf(request.body) }, lost, () => {
      const route = this.routeOf(url)
      if (route) answer(route).catch((error) => lost(String(error)))
      else lost('nobody answers')
    })
  }

  readonly transfer: Transfer = (url, from, events) => {
    let stopped = false
    const report = (run: () => void) => stopped || guarded('transfer', run)
    const fail = (message: string, status = 0) => {
      report(() => events.fail(message, status))
      stopped = true
    }
    this.http({ method: 'GET', url, timeout: 60000 }, (outcome) => {
      if (outcome.kind !== 'reply') return fail(outcome.message)
      if (outcome.status !== 200) return fail(`status ${outcome.status}`, outcome.status)
      if (from > 0 && from >= outcome.body.length) return fail('status 416', 416)
      report(() => events.start(from))
      const send = (at: number) => {
        if (stopped) return
        if (at >= outcome.body.length) return report(() => events.end())
        const data = outcome.body.slice(at, at + PIECE)
        this.pass({ kind: 'piece', url, toServer: false, data }, fail, (piece) => {
          report(() => events.piece(piece))
          send(at + PIECE)
        })
      }
      send(from)
    })
    return () => {
      stopped = true
    }
  }

  fateOf(passage: Passage): Fate {
    return this.decideFate?.(passage)
  }

  private pass(passage: Passage, lost: (message: string) => void, arrive: (data: Uint8Array) => void): void {
    const fate = this.fateOf(passage)
    if (fate === 'drop') return
    clock.setTimeout(
      () => (fate === 'cut' ? lost('the line is cut') : arrive(fate instanceof Uint8Array ? fate : passage.data)),
      this.delay + (typeof fate === 'number' ? fate : 0),
    )
  }

  private routeOf(url: string): MemoryRoute | undefined {
    const prefixes = [...this.routes.keys()].filter((prefix) => url.startsWith(prefix))
    return this.routes.get(prefixes.sort((a, b) => b.length - a.length)[0] ?? '')
  }
}

const placeOf = (address: string) => {
  const { protocol, host } = new URL(address)
  if (!/^wss?:$/.test(protocol)) throw new SyntaxError(`${address} is no socket's address`)
  return `${protocol}//${host}`
}

function bytesOf(body: unknown): Uint8Array {
  if (body === undefined) return NOTHING
  if (body instanceof Uint8Array) return body
  return new TextEncoder().encode(typeof body === 'string' ? body : JSON.stringify(body))
}

/** The socket at one end of a `Line`: the app's or the server's. */
class End implements Socket {
  readyState = 0
  onopen: Socket['onopen'] = null
  onmessage: Socket['onmessage'] = null
  onclose: Socket['onclose'] = null
  onerror: Socket['onerror'] = null

  constructor(
    private readonly line: Line,
    private readonly isClient: boolean,
  ) {}

  send(data: Uint8Array): void {
    if (this.readyState === 0) throw new Error('the line is not open yet')
    if (this.readyState === 1) this.line.send(this.isClient, data.slice())
  }

  close(): void {
    if (this.readyState >= 2) return
    this.readyState = 2
    this.line.close(this.isClient)
  }

  ended(code: number): void {
    if (this.readyState === 3) return
    this.readyState = 3
    guarded('socket', () => this.onclose?.(code, ''))
  }
}

/** A connection in memory between the app (`client`) and a server. */
class Line {
  readonly client = new End(this, true)
  private readonly server = new End(this, false)
  /**
   * The time at which the latest message arrives, `up` at the server and `down` at the app. The next message never
   * arrives before that time, so that messages keep their order.
   */
  private readonly latest = { up: 0, down: 0 }

  constructor(
    readonly url: string,
    private readonly network: MemoryNetwork,
    private readonly over: () => void,
  ) {}

  later(toServer: boolean, extra: number, run: () => void): void {
    const way = toServer ? 'up' : 'down'
    const now = clock.now()
    this.latest[way] = Math.max(this.latest[way], now + this.network.delay + extra)
    clock.setTimeout(run, this.latest[way] - now)
  }

  accept(accept: (socket: Socket) => void): void {
    this.server.readyState = 1
    // Scheduled before `accept` runs, so that the client's end is open before the server's first message arrives.
    this.later(false, 0, () => {
      if (this.client.readyState !== 0) return
      this.client.readyState = 1
      this.client.onopen?.()
    })
    guarded('server', () => accept(this.server))
  }

  refuse(): void {
    if (this.client.readyState !== 3) this.client.onerror?.()
    this.client.ended(1006)
  }

  send(toServer: boolean, data: Uint8Array): void {
    const fate = this.network.fateOf({ kind: 'message', url: this.url, toServer, data })
    if (fate === 'cut') this.cut()
    if (fate === 'cut' || fate === 'drop') return
    this.later(toServer, typeof fate === 'number' ? fate : 0, () => {
      const target = toServer ? this.server : this.client
      if (target.readyState === 1) target.onmessage?.(fate instanceof Uint8Array ? fate : data)
    })
  }

  close(byClient: boolean): void {
    this.later(byClient, 0, () => {
      const [near, far] = byClient ? [this.client, this.server] : [this.server, this.client]
      far.ended(1000)
      near.ended(1000)
      this.over()
    })
  }

  /** Ends the connection at once, and tells the app and the server. */
  cut(): void {
    this.over()
    clock.setTimeout(() => {
      this.client.ended(1006)
      this.server.ended(1006)
    }, 0)
  }
}
