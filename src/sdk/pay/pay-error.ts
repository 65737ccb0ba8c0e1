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
