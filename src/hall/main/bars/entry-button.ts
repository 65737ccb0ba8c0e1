import { type ActivityPositionType, getActivity } from '../../../framework/services/activity-service'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { clock } from '../../../platform/base/clock'
import { UiButton } from '../../../platform/ui/button'
import { UiLoader } from '../../../platform/ui/loader'
import { UIEvents } from '../../../shell/common/ui-events'
import type { BaseEntry, EntryClickData } from '../../common/base-entry'
import type { SlotRecord } from './slots'

const CLICK_PAUSE = 500

/** A button in the hall or at the table that opens one activity and shows the badge of this activity. */
export abstract class EntryButton extends FuiComp {
  protected readonly ui = this.parts({ btn: UiButton, 'btn.icon': UiLoader })
  private entry: BaseEntry | null = null
  private lastClick = Number.NEGATIVE_INFINITY
  private unsubscribe: (() => void) | undefined

  /** Ties the button to the activity `name`. `entry` loads the button's icon and handles its clicks. */
  registEntry(
    entry: BaseEntry,
    name: string,
    fromScene: string,
    positionType: ActivityPositionType,
    _roomId = 0,
    _record?: SlotRecord,
  ): this {
    this.entry = entry
    this.name = name
    this.ui.btn.label = entry.getEntryName()
    this.ui.btn.describe()
    this.ui.btn.setClick(() => {
      if (clock.now() - this.lastClick < CLICK_PAUSE) return
      this.lastClick = clock.now()
      this.choose(entry, { fromScene, positionType })
    })
    entry.registerComp(this)
    entry.loadEntry(this.ui['btn.icon'])

    this.unsubscribe = getActivity(name)
      ?.getRedTip()
      ?.subscribe(({ type, text }) => this.showTip(type, text))
    if (this.unsubscribe) return this
    this.askForTip()
    this.listen(UIEvents.REDTIP_STATUS_UPDATE, (names: string[]) => names.includes(name) && this.askForTip())
    return this
  }

  protected choose(entry: BaseEntry, click: EntryClickData): void {
    entry.onClick(click)
    entry.logClickButton(click)
  }

  protected askForTip(): void {
    getActivity(this.name)?.showTipInfo((type, text) => this.showTip(type, text))
  }

  /** Shows the activity's badge. `type` is a `RedTipType`: no badge, a red dot, a number or a text. */
  private showTip(type: number, text: string): void {
    if (!this.isAlive) return
    const { btn } = this.ui
    btn.setPage('tip', type)
    btn.setText('txt_count', text)
    btn.setText('txt_tip', text)
  }

  protected override onDispose(): void {
    this.unsubscribe?.()
    this.entry?.dispose()
  }
}
