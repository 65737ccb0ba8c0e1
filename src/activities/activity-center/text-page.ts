/*
 * Shows a notice as a title and a list with one row for each block of text, because the alignment
 * is set for a whole text and not for a part of it.
 */
import { FuiComp } from '../../framework/ui/fui-comp'
import { UiList } from '../../platform/ui/list'
import { UiText } from '../../platform/ui/text'
import type { CenterItem } from './activity-center-module'
import { noticeBlocks } from './notice-blocks'

export class ActivityCenterTextComp extends FuiComp {
  private readonly ui = this.parts({ rich_title: UiText, rich_text_compt: UiList })

  show({ itemName, content = '' }: CenterItem): void {
    const { rich_title, rich_text_compt: list } = this.ui
    const blocks = noticeBlocks(content)
    rich_title.text = itemName
    list.fill(blocks, (row, { text, align }) => {
      const words = row.getChild<UiText>('rich_txt')!
      // The other settings of the style are copied, so only the alignment changes.
      words.style = { ...words.style, align }
      words.text = text
      // The height is read last, when the words already have their style and text.
      row.height = words.height
    })
    list.scrollToTop()
  }
}
