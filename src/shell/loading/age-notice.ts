import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { CrashDef, CrashErrorCode } from '../report/crash-def'
import { reportFault } from '../report/report-fault'

/** Shows from which age the game is suitable. The packaged text says 18, which is replaced by `age`. */
export async function showAgeNotice(age: number, tag: string): Promise<void> {
  const service = getService('ResService')
  if (!service) {
    reportFault(CrashDef.xvServiceUnregister, CrashErrorCode.LoadingResServiceFail, `${tag} ResService not found`)
    return
  }
  try {
    const { text } = await service.load('appconfig/ageWarn', 'text')
    AppEmbedModule.instance.showRules(text.replaceAll('18岁', `${age}岁`), '适龄提示')
  } catch (error) {
    logger.error(`${tag} 适龄提示加载失败`, error)
  }
}
