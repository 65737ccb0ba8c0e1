import type { Account } from './accounts'
import { asksForUpdate, downloads, type Offering } from './content/files'
import { accountRoutes } from './http/account-routes'
import type { ApiWorld, Call, Handler, PlayerCall, Routes } from './http/call'
import { loginRoutes } from './http/login-routes'
import { mailRoutes } from './http/mail-routes'
import { mallRoutes } from './http/mall-routes'
import { rechargeRoutes, TILL, tillPage } from './http/recharge-routes'
import { RECORDING, recordRoutes } from './http/record-routes'
import { CODE, Refusal } from './http/refusal'
import { rewardRoutes } from './http/reward-routes'
import { type ApiRequest, SignatureCheck } from './http/signature'
import { describe } from './line'

export interface ApiReply {
  status: number
  type: string
  body: string | Uint8Array
}

interface Route {
  pattern: RegExp
  names: string[]
  isRepeatable: boolean
  answer(call: Call, account: () => Account): unknown
}

/**
 * Matches the routes whose requests do no harm when they are handled twice. If a browser sends such a request again, it
 * is handled again. The routes with "batch" only read: they use POST because their lists of ids are too long for a URL.
 */
const REPEATABLE = /^GET |\/batch\b/

/**
 * Turns the texts of the routes, such as "GET /user/mail/{id}", into patterns for paths. Routes without a `{name}` come
 * first, so that an exact path is found before a pattern that also fits.
 */
function compile(open: Routes<Call>, player: Routes<PlayerCall>): Route[] {
  const route = (text: string, answer: Route['answer']): Route => {
    const names = [...text.matchAll(/\{(\w+)\}/g)].map(([, name]) => name as string)
    const pattern = new RegExp(`^${text.replace(/\{\w+\}/g, '([^/]+)')}$`)
    return { pattern, names, isRepeatable: REPEATABLE.test(text), answer }
  }
  return [
    ...Object.entries<Handler<Call>>(open).map(([text, handler]) => route(text, (call) => handler(call))),
    ...Object.entries<Handler<PlayerCall>>(player).map(([text, handler]) =>
      route(text, (call, account) => handler({ ...call, account: account() })),
    ),
  ].sort((a, b) => a.names.length - b.names.length)
}

const routes = compile(loginRoutes, {
  ...accountRoutes,
  ...mallRoutes,
  ...rechargeRoutes,
  ...rewardRoutes,
  ...mailRoutes,
  ...recordRoutes,
})

const json = (value: unknown): ApiReply => ({ status: 200, type: 'application/json', body: JSON.stringify(value) })
const html = (body: string): ApiReply => ({ status: 200, type: 'text/html; charset=utf-8', body })
const nothing: ApiReply = { status: 404, type: 'text/plain', body: '' }

/** The web side of the back end: answers the app's signed calls, and serves the files that the app downloads. */
export class HttpApi {
  private readonly signatures: SignatureCheck<Promise<ApiReply>>
  private files: Map<string, string>

  constructor(
    private readonly world: ApiWorld,
    secret: string,
    /** The app's `appStatic.json`, with the addresses of this back end. */
    private readonly settings: object,
  ) {
    const { clock } = world.around
    this.signatures = new SignatureCheck(secret, clock)
    this.files = downloads(world.host, clock.now())
  }

  /** Replaces the content files. An app loads the new files when it starts the next time. */
  publish(offering: Offering): void {
    this.files = downloads(this.world.host, this.world.around.clock.now(), offering)
  }

  async handle(request: ApiRequest): Promise<ApiReply> {
    if (!URL.canParse(request.url)) return nothing
    const { pathname, searchParams } = new URL(request.url)
    const query = Object.fromEntries(searchParams)
    const isReading = request.method === 'GET' || request.method === 'HEAD'
    return this.replyOf(request, () => {
      if (pathname === TILL) return html(tillPage(this.world, query.order_no ?? '', request.method === 'POST'))
      const file = isReading && this.download(pathname)
      return file || this.answer(request, pathname, query)
    })
  }

  /** Returns the reply to a request. If the request fails, the reply tells the app why. */
  private async replyOf({ method, url }: ApiRequest, reply: () => ApiReply | Promise<ApiReply>): Promise<ApiReply> {
    try {
      return await reply()
    } catch (error) {
      if (error instanceof Refusal) return json({ code: error.code, msg: error.message, data: null })
      this.world.around.log(`${method} ${new URL(url).pathname}: ${describe(error)}`)
      return json({ code: CODE.failed, msg: '服务器繁忙，请稍后再试', data: null })
    }
  }

  private download(path: string): ApiReply | null {
    if (path === '/config/appStatic.json') return json(this.settings)
    if (asksForUpdate(path)) return json({})
    if (path.startsWith(RECORDING)) {
      const body = this.world.recordings.fetch(path.slice(RECORDING.length))
      return body ? { status: 200, type: 'application/octet-stream', body } : nothing
    }
    const body = this.files.get(path)
    if (body === undefined) return /^\/app-/.test(path) ? nothing : null
    return { status: 200, type: path.endsWith('.svg') ? 'image/svg+xml' : 'application/json', body }
  }

  private answer(request: ApiRequest, path: string, query: Record<string, string>): Promise<ApiReply> {
    const { world } = this
    const text = `${request.method} ${decodeURIComponent(path)}`
    const route = routes.find(({ pattern }) => pattern.test(text))
    if (!route) throw new Refusal(CODE.notFound, '接口不存在')
    const body = bodyOf(request)
    const values = route.pattern.exec(text)?.slice(1) ?? []
    const headers = Object.fromEntries((request.headers ?? []).map(([name, value]) => [name.toLowerCase(), value]))
    const call: Call = {
      world,
      query,
      headers,
      now: world.around.clock.now(),
      body,
      path: Object.fromEntries(route.names.map((name, i) => [name, values[i] ?? ''])),
    }
    const account = () => {
      const user = world.accounts.check(Number(headers['x-qz-userid']), headers['x-qz-token'] ?? '')
      const found = user && world.accounts.get(user.id)
      if (!found) throw new Refusal(CODE.tokenExpired, '登录已失效，请重新登录')
      return found
    }
    const reply = () =>
      this.replyOf(request, async () =>
        json({ code: CODE.done, msg: '', data: (await route.answer(call, account)) ?? null }),
      )
    if (!route.isRepeatable) return this.signatures.answerOnce(request, reply)
    this.signatures.pass(request)
    return reply()
  }
}

function bodyOf({ method, body }: ApiRequest): Record<string, unknown> {
  if (method === 'GET' || !body) return {}
  try {
    const value: unknown = JSON.parse(body)
    if (typeof value === 'object' && value !== null) return value as Record<string, unknown>
  } catch {
    // The error isn't logged, because it quotes the body, which may hold a password.
  }
  throw new Refusal(CODE.badRequest, '请求格式错误')
}
