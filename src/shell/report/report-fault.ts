import { Severity } from '../../framework/core/enums'
import { TOVI } from '../../sdk/core/service'
import { type CrashDef, type CrashErrorCode, toCrashErrorCode } from './crash-def'

/** Tells the operator of a failure that the player may not see. */
export function reportFault(
  eventName: `${CrashDef}`,
  code: CrashErrorCode,
  msg: string,
  level: Severity = Severity.Error,
): void {
  TOVI.Service.instance().sendCrashEvent({ eventName, errorCode: toCrashErrorCode(code), level, eventInfo: { msg } })
}
