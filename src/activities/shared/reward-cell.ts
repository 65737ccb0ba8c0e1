import { formatMoney } from '../../framework/core/texts'
import type { RewardRecord } from '../../framework/ui/app-embed-module'
import type { UiComponent } from '../../platform/ui/component'
import type { UiObject } from '../../platform/ui/object'
import { ICON_HPBEAN } from '../../shell/common/rewards'

/** A heap of coins is too fine for a small cell. */
export const cellIcon = (icon = ''): string => (icon === ICON_HPBEAN ? 'ui://common/img_hpbean' : icon)

/** For a `cell` of the kit, with its own names of children. Without a reward it is hidden. */
export function fillRewardCell(cell: UiObject, reward: RewardRecord | undefined): void {
  cell.visible = !!reward
  if (!reward) return
  cell.icon = cellIcon(reward.icon)
  cell.text = `x${formatMoney(reward.itemNum)}`
}

/** For a picture and a count with other names, somewhere inside the holder. */
export function fillReward(holder: UiComponent, icon: string, count: string, reward: RewardRecord | undefined): void {
  holder.getChild(icon)!.icon = cellIcon(reward?.icon)
  holder.setText(count, reward ? `x${formatMoney(reward.itemNum)}` : '')
}
