import { ErrorCode } from '../core/sdk-defs'
import type { PayWitness } from '../core/sdk-types'

export const NO_ORDER = '支付失败，请稍后再试。'
export const GIVEN_UP = '用户取消支付'
/** Told to everybody who may have paid. The app can't know that somebody hasn't: the operator may hear of it late. */
export const UNCONFIRMED = '暂未收到支付结果，如已付款请勿重复支付'

/** A payment that went wrong, with the text that the player reads. */
export class PayError extends Error {
  constructor(
    readonly code: number,
    readonly msg: string,
    /** What went wrong, as the analytics report it. */
    reason = msg,
  ) {
    super(reason)
  }
}

/**
 * Checks a payment that the channel's SDK has reported as failed. Returns the error, or null if the payment has been
 * made after all. After a time-out the player may still have paid, so `witness` is asked whether the money has arrived.
 */
export async function failureOf<E>(error: E, witness?: PayWitness): Promise<E | PayError | null> {
  if (!(error instanceof PayError) || error.code !== ErrorCode.PAY_IAP_OZNA_TIME_OUT) return error
  return (await witness?.findOut()) ? null : new PayError(error.code, UNCONFIRMED)
}
