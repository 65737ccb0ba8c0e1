import { HeadersSign } from '../../src/sdk/http/sign'
import type { Surroundings } from '../line'
import { isSame } from './is-same'
import { Recent } from './recent'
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

/**
 * Lets through what an app with our secret has signed just now. A browser that loses its line sends a request once more
 * by itself: it is carried out once, and answered the same again.
 */
export class SignatureCheck<Answer> {
  /** By signature, for as long as it counts. */
  private readonly answers: Recent<Answer>

  constructor(
    private readonly secret: string,
    private readonly clock: Surroundings['clock'],
  ) {
    this.answers = new Recent(clock, 2 * TOLERANCE)
  }

  /** Throws for a request that isn't let through. Answers its signature. */
  pass({ method, url, headers = [], body = '' }: ApiRequest): string {
    const list = headers.flatMap(([name, value]) => [name.toLowerCase(), value])
    const signer = new HeadersSign({ method, url, headers: list, data: body }, this.secret)
    const given = signer.getHeaderValue('x-qz-sign')
    if (!isSame(given, signer.sign().toUpperCase())) throw new Refusal(CODE.refused, '签名错误')
    if (!(Math.abs(this.clock.now() - Number(signer.getHeaderValue('x-qz-timestamp'))) < TOLERANCE))
      throw new Refusal(CODE.refused, '请求已过期，请检查设备时间')
    return given
  }

  /** For a request that changes something. */
  answerOnce(request: ApiRequest, answer: () => Answer): Answer {
    const signature = this.pass(request)
    const earlier = this.answers.get(signature)
    if (earlier !== undefined) return earlier
    const first = answer()
    this.answers.set(signature, first)
    return first
  }
}
