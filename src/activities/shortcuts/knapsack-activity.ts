/*
 * Gives the hall a button without a window of its own: a press finds the activity by the name
 * `Knapsack` and calls `show`, which passes a link to `UrlJumper`.
 */
import { logger } from '../../framework/core/logger'
import { BaseActivity } from '../../hall/common/base-activity'
import type { BaseEntry } from '../../hall/common/base-entry'
import { UrlJumper } from '../../shell/start/url-jumper'
import { entryOf } from '../shared/entry'

export const KnapsackEntry = entryOf('Knapsack', '背包', 'ui://activities/pack_btn')

export class KnapsackActivity extends BaseActivity {
  override preload(): void {
    logger.info('[App-KnapsackActivity] 预加载')
  }

  override createEntry(): BaseEntry {
    return new KnapsackEntry()
  }

  override show(): void {
    UrlJumper.jump('qzgame://goto_userInfo?infoType=package')
  }
}
