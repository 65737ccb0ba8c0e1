import { HeadersSign } from '../../src/sdk/http/sign'
import type { Surroundings } from '../line'
import { isSame } from './is-same'
import { Recent } from './recent'
import { CODE, Refusal } from './refusal'

export interface ApiRequest {
  method: string
  /** The full address for which the client has asked. */
  url: string
  headers?: readonly (readonly [name: string, value: string])[]
  body?: string
}

/** How far a client's clock may be off, in milliseconds. */
const TOLERANCE = 5 * 60 * 1000

/**
 * Refuses requests that weren't signed with our secret, or were signed too long ago. After a lost connection, a browser
 * may send the same request again. `answerOnce` carries out such a request only once, and repeats the answer.
 */
export class SignatureCheck<Answer> {
  /** The answer to each request, by the request's signature. Kept for as long as the signature is valid. */
  private readonly answers: Recent<Answer>

  constructor(
    private readonly secret: string,
    private readonly clock: Surroundings['clock'],
  ) {
    this.answers = new Recent(clock, 2 * TOLERANCE)
  }

  /** Returns the signature of a request. Throws when it is wrong or too old. */
  pass({ method, url, headers = [], body = '' }: ApiRequest): string {
    const list = headers.flatMap(([name, value]) => [name.toLowerCase(), value])
    const signer = new HeadersSign({ method, url, headers: list, data: body }, this.secret)
    const given = signer.getHeaderValue('x-qz-sign')
    if (!isSame(given, signer.sign().toUpperCase())) throw new Refusal(CODE.refused, '签名错误')
    if (!(Math.abs(this.clock.now() - Number(signer.getHeaderValue('x-qz-timestamp'))) < TOLERANCE))
      throw new Refusal(CODE.refused, '请求已过期，请检查设备时间')
    return given
  }

  /**
   * Carries out a request that changes something. If the browser sends the same request again, returns the first answer
   * and changes nothing.
   */
  answerOnce(request: ApiRequest, answer: () => Answer): Answer {
    const signature = this.pass(request)
    const earlier = this.answers.get(signature)
    if (earlier !== undefined) return earlier
    const first = answer()
    this.answers.set(signature, first)
    return first
  }
}
