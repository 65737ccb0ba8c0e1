import { HeadersSign } from '../../src/sdk/http/sign'
import type { Surroundings } from '../line'
import { isSame } from './is-same'
import { CODE, Refusal } from './refusal'

export interface ApiRequest {
  method: string
  /** The whole address that the client asked for. */
  url: string
  headers?: readonly (readonly [name: string, value: string])[]
  body?: string
}

/** How far a client's clock may be off, in milliseconds. */
const TOLERANCE = 5 * 60 * 1000

/** Lets through what an app with our secret has signed just now, and each request once. */
export class SignatureCheck {
  /** Signatures that have been here, oldest first, with the time until which they count. */
  private readonly seen = new Map<string, number>()

  constructor(
    private readonly secret: string,
    private readonly clock: Surroundings['clock'],
  ) {}

  check({ method, url, headers = [], body = '' }: ApiRequest): void {
    const list = headers.flatMap(([name, value]) => [name.toLowerCase(), value])
    const signer = new HeadersSign({ method, url, headers: list, data: body }, this.secret)
    const given = signer.getHeaderValue('x-qz-sign')
    if (!isSame(given, signer.sign().toUpperCase())) throw new Refusal(CODE.refused, '签名错误')

    const now = this.clock.now()
    if (!(Math.abs(now - Number(signer.getHeaderValue('x-qz-timestamp'))) <= TOLERANCE))
      throw new Refusal(CODE.refused, '请求已过期，请检查设备时间')
    for (const [old, until] of this.seen) {
      if (until >= now) break
      this.seen.delete(old)
    }
    if (this.seen.has(given)) throw new Refusal(CODE.refused, '重复的请求')
    this.seen.set(given, now + 2 * TOLERANCE)
  }
}
