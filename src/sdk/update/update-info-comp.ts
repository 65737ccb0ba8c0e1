/*
 * Shows the details of a build and passes presses of its two buttons to callbacks, which by
 * default lead to `AppManager` and which a caller can replace.
 */
import type { UiList } from '../../platform/ui/list'
import { ToviScreen } from '../account/tovi-screen'
import { AppManager } from './app-manager'
import type { UpdateData } from './screens'

/** Tells the player of a newer build. He can refuse the build unless the update is forced. */
export class UpdateInfoComp extends ToviScreen<UpdateData> {
  static override readonly PACK_URL = 'ui://tovi/UpdateInfoComp'

  private cancel = () => AppManager.instance.cancelUpdate()
  private update = () => {}

  setCancelCallback(cancel: () => void): void {
    this.cancel = cancel
  }

  setUpdateCallback(update: () => void): void {
    this.update = update
  }

  protected override open(data: UpdateData): void {
    // Replaces any callback set before opening, so `setUpdateCallback` has to be called
    // afterwards.
    this.update = () => AppManager.instance.startUpdate(data)
    this.setPage('install_method', data.install_method ?? 0)
    // Looks the callback up at each press, so that one set later still takes effect.
    this.onPress('cancel_btn', () => this.cancel())
    this.onPress('update_btn', () => this.update())
    if (data.detail) this.describe(data.detail)
  }

  private describe(detail: string): void {
    const list = this.getChild<UiList>('info_list')!
    list.removeItems()
    const item = list.addItem()
    const text = item.getChild('detail_txt')
    if (!text) return
    text.text = detail
    // Read after the text is set: y 10 and height 50 make the item 60 high.
    item.height = text.y + text.height
  }
}
