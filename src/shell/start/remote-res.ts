import { Severity } from '../../framework/core/enums'
import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { type HttpOutcome, httpRequest } from '../../platform/io/http'
import { AppConfigMgr } from '../common/app-config-mgr'
import { loadScreen } from '../common/screens'
import { CrashDef, CrashErrorCode } from '../report/crash-def'
import { reportFault } from '../report/report-fault'

/** Whether the server has a file at this address. The file itself isn't loaded. */
export async function checkUrlAccessible(url: string, timeout = 2500): Promise<boolean> {
  try {
    const outcome = await new Promise<HttpOutcome>((done) => httpRequest({ method: 'HEAD', url, timeout }, done))
    if (outcome.kind === 'reply' && outcome.status >= 200 && outcome.status < 300) return true
    logger.warn('[App-AppManager] URL 不可访问: ', url, outcome.kind === 'reply' ? outcome.status : outcome.kind)
  } catch (error) {
    const message = `[AppManager] check url ${url} failed: ${(error as Error).message}`
    reportFault(CrashDef.xvGotoUrlFail, CrashErrorCode.UrlCheckException, message, Severity.Info)
  }
  return false
}

/** The possible web addresses of the remote bundles, in the order in which the app tries them. */
function places(): string[] {
  const config = AppConfigMgr.instance
  const target = config.getHotUpdateUrl()
  const packaged = config.getHotUpdateUrl(config.getResVersion())
  return [
    target,
    packaged === target ? packaged.replace('/app-res/', '/app-res-test/') : packaged,
    config.getHotUpdateUrl(config.getAppVersion()),
  ]
}

/** Finds the address of the remote bundles and begins to fetch the dress-up items. */
export async function preloadRemoteRes(): Promise<void> {
  for (const place of places()) {
    if (!(await checkUrlAccessible(`${place}/dressup.version.manifest`))) continue
    getService('ResService')?.setRemoteResUrlPrefix(`${place}/assets`)
    ;(await loadScreen('DressupMgr')).instance.preload()
    return
  }
  logger.warn('[AppManager] dressup 主 URL / fallback URL / appVersion URL 均不可访问，跳过 dressup 加载')
}
