import { formatMoney } from '../../framework/core/texts'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import type { UiComponent } from '../../platform/ui/component'
import type { UiObject } from '../../platform/ui/object'
import { ICON_HPBEAN } from '../../shell/common/rewards'

/** The icon for a small cell. Coins get a simpler one there, because their usual icon has too many details. */
export const cellIcon = (icon = ''): string => (icon === ICON_HPBEAN ? 'ui://common/img_hpbean' : icon)

/** Shows a reward's icon and number in a small box (`cell`). Hides the box if there is no reward. */
export function fillRewardCell(cell: UiObject, reward: RewardRecord | undefined): void {
  cell.visible = !!reward
  if (!reward) return
  cell.icon = cellIcon(reward.icon)
  cell.text = `x${formatMoney(reward.itemNum)}`
}

/** Shows a reward in two children of `holder`. `icon` and `count` are the names of these children. */
export function fillReward(holder: UiComponent, icon: string, count: string, reward: RewardRecord | undefined): void {
  holder.getChild(icon)!.icon = cellIcon(reward?.icon)
  holder.setText(count, reward ? `x${formatMoney(reward.itemNum)}` : '')
}
