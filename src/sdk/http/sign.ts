import { hmacSha256Hex } from '../../platform/io/digest'

export interface SignedRequest {
  url: string
  method: string
  /** Each name is followed by its value, as in ["action", "login"]. The order is that in which the headers are sent. */
  headers?: string[]
  data?: unknown
}

/** The headers that are always part of the signed text, even if the request doesn't have them. */
const SIGNED_HEADERS = [
  'action',
  'x-qz-version',
  'x-qz-business-headers',
  'x-qz-appid',
  'x-qz-business-appid',
  'x-qz-userid',
  'x-qz-token',
  'x-qz-timestamp',
  'x-qz-nonce',
]

const placeOf = (list: readonly string[], name: string): number =>
  list.findIndex((text, index) => index % 2 === 0 && text === name)

export const hasHeader = (list: readonly string[] | undefined, name: string): boolean => placeOf(list ?? [], name) >= 0

/** Sets a header in a list of names and values. If the list has no header of this name, adds one at the end. */
export function setHeader(list: string[] = [], name: string, value: string): string[] {
  const place = placeOf(list, name)
  if (place < 0) list.push(name, value)
  else list[place + 1] = value
  return list
}

/** Writes data as the query of an address, without the question mark. */
export const queryText = (data: unknown): string =>
  Object.entries(data ?? {})
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`)
    .join('&')

const pair = (name: string, value: string | undefined): string => (value ? `${name}=${value}` : name)

/**
 * Computes the signature of a request. The API's own headers are signed in the order of `SIGNED_HEADERS`. The names of
 * the business headers, the query and the body are sorted by character code, as on the server.
 */
export class HeadersSign {
  constructor(
    private readonly request: SignedRequest,
    private readonly secret: string,
  ) {}

  /** Returns the signature as 64 lower-case hexadecimal digits. */
  sign(): string {
    return hmacSha256Hex(
      this.secret,
      this.buildHeaderSignString() +
        this.buildBusinessSignString() +
        this.buildQuerySignString() +
        this.buildJsonSignString(),
    )
  }

  getHeaderValue(name: string): string {
    const list = this.request.headers ?? []
    const place = placeOf(list, name)
    return place < 0 ? '' : (list[place + 1] ?? '')
  }

  setHeaderDictValue(list: string[], name: string): void {
    const value = this.getHeaderValue(name)
    list.push(pair(name, value === 'null' ? '' : value))
  }

  buildHeaderSignString(): string {
    return this.headerPairs(SIGNED_HEADERS)
  }

  /**
   * The part of the signed text for the headers that "x-qz-business-headers" names. Leaves out the API's own headers,
   * which `buildHeaderSignString` already contains.
   */
  buildBusinessSignString(): string {
    const names = this.getHeaderValue('x-qz-business-headers')
      .split(',')
      .filter((name) => name && name !== 'action' && !name.startsWith('x-qz-'))
      .sort()
    return names.length > 0 ? `\n${this.headerPairs(names)}` : ''
  }

  buildQuerySignString(): string {
    const [address, ownQuery = ''] = this.request.url.split('?')
    const query = ownQuery || (this.isGet ? queryText(this.request.data) : '')
    if (!query) return `\n${address}`
    const values = new Map<string, string>()
    for (const piece of query.split('&')) {
      const [name = '', value = '', ...rest] = piece.split('=')
      values.set(name, rest.length > 0 ? '' : value)
    }
    return `\n${address}?${[...values.keys()]
      .sort()
      .map((name) => pair(name, values.get(name)))
      .join('&')}`
  }

  buildJsonSignString(): string {
    if (this.isGet) return ''
    const { data } = this.request
    const body = typeof data === 'string' ? (data ? JSON.parse(data) : {}) : data
    const members: Record<string, unknown> = (Array.isArray(body) ? body[0] : body) ?? {}
    const names = Object.keys(members).filter(Boolean).sort()
    return names.length > 0 ? `\n${names.map((name) => pair(name, valueText(members[name]))).join('&')}` : ''
  }

  private get isGet(): boolean {
    return this.request.method.toLowerCase() === 'get'
  }

  private headerPairs(names: readonly string[]): string {
    const list: string[] = []
    for (const name of names) this.setHeaderDictValue(list, name)
    return list.join('&')
  }
}

const valueText = (value: unknown): string =>
  typeof value === 'string' ? value : value == null ? '' : JSON.stringify(value)
