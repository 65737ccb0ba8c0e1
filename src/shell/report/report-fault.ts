import { Severity } from '../../framework/core/enums'
import { TOVI } from '../../sdk/core/service'
import { type CrashDef, type CrashErrorCode, toCrashErrorCode } from './crash-def'

/** Reports a failure to the operator. The player sees nothing of it. */
export function reportFault(
  eventName: `${CrashDef}`,
  code: CrashErrorCode,
  msg: string,
  level: Severity = Severity.Error,
): void {
  TOVI.Service.instance().sendCrashEvent({ eventName, errorCode: toCrashErrorCode(code), level, eventInfo: { msg } })
}
