/*
 * Ties the settings window to its button in the hall through the shared window activity. Its
 * `preload` only writes a log line and loads nothing.
 */
import { logger } from '../../framework/core/logger'
import { entryOf } from '../shared/entry'
import { WindowActivity } from '../shared/window-activity'
import { SettingMainComp } from './setting-main-comp'

export const SettingEntry = entryOf('Setting', '设置', 'ui://activities/setting_btn')

export class SettingActivity extends WindowActivity {
  protected readonly Window = SettingMainComp
  protected override readonly Entry = SettingEntry

  override preload(): void {
    logger.info('[App-SettingActivity] 预加载')
  }
}
