import { BaseEntry, type EntryClickData } from '../../hall/common/base-entry'
import type { UiLoader } from '../../platform/ui/loader'

/** Makes the class of an ordinary button for the hall, which shows an icon and opens its activity. */
export const entryOf = (pluginName: string, title: string, icon = ''): (new () => BaseEntry) =>
  class extends BaseEntry {
    override loadEntry(loader: UiLoader): void {
      loader.url = icon
    }
    override onClick(data: EntryClickData): void {
      this.getActivity(pluginName)?.show(data)
    }
    override getEntryName(): string {
      return title
    }
  }
