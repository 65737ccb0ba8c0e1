import '.'
import { logger } from '../framework/core/logger'
import { ActivityService } from '../framework/services/activity-service'
import { tellNotLoaded } from '../framework/ui/tell'
import { MiniSettingComp } from '../hall/mini/mini-setting-comp'
import { SettingActivity } from './setting/setting-activity'

// The mini-game's activities are the app's, but for the window of the settings.

class MiniSettingActivity extends SettingActivity {
  override show(): void {
    MiniSettingComp.mountToRoot(false, { isModal: true, onlyOne: true }).catch((error) => {
      logger.error('[App-SettingActivity] 挂载 MiniSettingComp 失败', error)
      tellNotLoaded()
    })
  }
}

ActivityService.register('Setting', MiniSettingActivity)
