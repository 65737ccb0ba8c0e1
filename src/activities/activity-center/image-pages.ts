/*
 * Shows an item's picture from the activity centre's package, either on a plain page or on one
 * that scrolls.
 */
import { FuiComp } from '../../framework/ui/fui-comp'
import { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { UiLoader } from '../../platform/ui/loader'
import { type CenterItem, pictureOf } from './activity-center-module'

export class ActivityCenterImageComp extends FuiComp {
  private readonly ui = this.parts({ img_loader: UiLoader })

  show({ content }: CenterItem): void {
    this.ui.img_loader.url = pictureOf(content)
  }
}

/** A page with a long picture that scrolls. The picture is as wide as the page. */
export class ActivityCenterScrollImageComp extends FuiComp {
  private readonly ui = this.parts({ list: UiList, 'list.sheet': UiComponent, 'list.sheet.img_loader': UiLoader })

  async show({ content }: CenterItem): Promise<void> {
    const { list, 'list.sheet': sheet, 'list.sheet.img_loader': loader } = this.ui
    loader.url = pictureOf(content)
    list.scrollToTop()
    const size = await loader.contentSize()
    // The height keeps the picture's proportions: one of 500 by 2000 on a sheet 250 wide gets 2000
    // * 250 / 500 = 1000. The size is only known after a wait, so the sheet is left alone if there
    // is no size or the page is gone by then.
    if (size && this.isAlive) sheet.height = (size.height * sheet.width) / size.width
  }
}
