import '.'
import { logger } from '../framework/core/logger'
import { ActivityService } from '../framework/services/activity-service'
import { tellNotLoaded } from '../framework/ui/tell'
import { MiniSettingComp } from '../hall/mini/mini-setting-comp'
import { ReliefMiniComp } from '../hall/mini/relief-mini-comp'
import { SettingActivity } from './setting/setting-activity'
import { WelfareCenterModule } from './welfare-center/welfare-center-module'

// The mini-game build of this app has the same activities, but two of them differ. The settings open another window,
// and the welfare centre counts in another way how often the player can still get free coins (relief).

class MiniSettingActivity extends SettingActivity {
  override show(): void {
    MiniSettingComp.mountToRoot(false, { isModal: true, onlyOne: true }).catch((error) => {
      logger.error('[App-SettingActivity] 挂载 MiniSettingComp 失败', error)
      tellNotLoaded()
    })
  }
}

ActivityService.register('Setting', MiniSettingActivity)

WelfareCenterModule.getReliefRemainCount = ReliefMiniComp.getAvailableCount
