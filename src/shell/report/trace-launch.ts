import { clock } from '../../platform/base/clock'
import { guarded } from '../../platform/base/errors'
import { storage } from '../../platform/engine/storage'
import { TOVI } from '../../sdk/core/service'

const FIRST_INSTALL = 'first_install_flag'

interface DownloadError {
  assetId?: string
  errorMessage: string
  /** The downloaded share of all bytes, in percent. */
  percentByBit?: number
}

let startTime = 0
let hasEnded = false
/** Null until `firstInstall` has looked it up. */
let isFirstInstall: boolean | null = null

function send(event: string, fields: Record<string, unknown> = {}): void {
  TOVI.Service.instance().dataEvent(event, fields)
}

/**
 * Whether this is the first run since the app was installed. The first call also notes on the device that the app has
 * run.
 */
function firstInstall(): boolean {
  if (isFirstInstall === null) {
    isFirstInstall = !storage.get(FIRST_INSTALL)
    guarded(FIRST_INSTALL, () => storage.set(FIRST_INSTALL, '1'))
  }
  return isFirstInstall
}

/** Reports the downloads that the app makes while it starts. */
export const TraceLaunch = {
  logDownloadStart(): void {
    firstInstall()
    startTime = clock.now()
    hasEnded = false
    send('c_remote_download_start')
  },

  logCheckRemoteAssets(): void {
    send('c_check_remote_assets', { is_first_install: firstInstall() })
  },

  /** "erro" and "assert_id" are misspelled, but the operator's analytics know them by these names. */
  logDownloadError(stage: string, { assetId = '', errorMessage, percentByBit = 0 }: DownloadError): void {
    firstInstall()
    send('c_remote_download_erro', {
      assert_id: assetId,
      enter_name: stage,
      error_message: errorMessage,
      percent_by_bit: Math.round(percentByBit),
      percent_by_file: 0,
    })
  },

  /** Reports the end of the downloads, only once after each `logDownloadStart`. */
  logDownloadEnd(success: boolean): void {
    if (hasEnded) return
    hasEnded = true
    send('c_remote_download_end', {
      is_first_install: firstInstall(),
      loading_is_success: success,
      loading_time_ms: startTime ? clock.now() - startTime : 0,
    })
  },
}
