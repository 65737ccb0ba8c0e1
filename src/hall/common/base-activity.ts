import {
  type Activity,
  type ActivityShowData,
  ActivityTipType,
  type BaseActivityData,
} from '../../framework/services/activity-service'
import type { PopupParams, PopupScene } from '../../framework/services/popup-service'
import { mvc } from '../../net/core/mvc'
import type { UiComponent } from '../../platform/ui/component'
import type { RedTip, RedTipType } from '../../shell/common/red-tip'
import type { BaseEntry } from './base-entry'

/** Base of all activities: active, but without entry, window and popup. `Activity` documents the methods. */
export class BaseActivity implements Activity {
  /**
   * The badge on the activity's button, such as a red dot; null for none. An activity must keep the same `RedTip`
   * object after a new login, because the button goes on showing the old object.
   */
  protected readonly redTip: RedTip | null = null

  constructor(readonly name: string) {}

  preload(_uid: number): void {}
  isActive(): boolean {
    return true
  }
  createEntry(): BaseEntry | null {
    return null
  }
  show(_data?: ActivityShowData): void {}
  close(): void {}
  getBaseActivityData(): BaseActivityData | null {
    return null
  }
  async createActivityComp(_data: ActivityShowData): Promise<UiComponent | null> {
    return null
  }

  checkPopUp(_scene: PopupScene, _params?: PopupParams): boolean {
    return false
  }
  triggerPopup(_scene: PopupScene, _params?: PopupParams): boolean {
    throw new Error('Method not implemented.')
  }
  popUpName(): string {
    return ''
  }

  getRedTip(): RedTip | null {
    return this.redTip
  }
  showTipInfo(show: (type: ActivityTipType | RedTipType, text: string) => void): void {
    const tip = this.redTip?.get()
    show(tip?.type ?? ActivityTipType.None, tip?.text ?? '')
  }

  dispose(): void {
    mvc.offAll(this)
  }
}
