import { Severity } from '../../../framework/core/enums'
import { getService } from '../../../framework/core/service-center'
import type { CrashDef, CrashErrorCode } from '../../../shell/report/crash-def'
import { reportFault } from '../../../shell/report/report-fault'

/** What `priceOf` reports if it finds no price: the event, and an error code for each possible reason. */
export interface PriceFaults {
  event: `${CrashDef}`
  noService: CrashErrorCode
  noTemplate: CrashErrorCode
}

/** The price of an item in the mall; 0 if the mall doesn't know the item. */
export function priceOf(mallItemId: number, { event, noService, noTemplate }: PriceFaults): number {
  const content = getService('AppContentService')
  const template = content?.getMallPrototypeByItemId(mallItemId)
  if (!template) reportFault(event, content ? noTemplate : noService, `mallItemId: ${mallItemId}`, Severity.Warning)
  return template?.price ?? 0
}

export const countText = (count: number): string => (count > 99 ? '99+' : String(count))
