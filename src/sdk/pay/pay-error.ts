import { ErrorCode } from '../core/sdk-defs'
import type { PayWitness } from '../core/sdk-types'

export const NO_ORDER = '支付失败，请稍后再试。'
export const GIVEN_UP = '用户取消支付'
export const UNCONFIRMED = '支付结果确认中，请勿重复支付'

/** A payment that went wrong, with the text that the player reads. */
export class PayError extends Error {
  constructor(
    readonly code: number,
    readonly msg: string,
    /** For the analytics. */
    reason = msg,
  ) {
    super(reason)
  }
}

/**
 * What is wrong with a payment that the channel's SDK has called failed; null when it is paid. One that it has only not
 * answered in time may be paid still: like a page that is closed without a word, it is for the witness to say.
 */
export async function failureOf<E>(error: E, witness?: PayWitness): Promise<E | PayError | null> {
  if (!(error instanceof PayError) || error.code !== ErrorCode.PAY_IAP_OZNA_TIME_OUT) return error
  return (await witness?.findOut()) ? null : new PayError(error.code, UNCONFIRMED)
}
