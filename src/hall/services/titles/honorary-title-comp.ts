/*
 * Looks up the title for a score and shows its two pictures and its name, with the configured
 * picture paths turned into addresses in the `honorary` package.
 */
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiLoader } from '../../../platform/ui/loader'
import { HonoraryTitleMgr } from './honorary-title-mgr'

const urlOf = (path = '') => path.replace(/^honoraryTitle\/(.*?)(\.png)?$/, 'ui://honorary/$1')

/** The badge of the honorary title that belongs to a score. */
export class HonoraryTitleComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/honorary' }]
  static readonly MAIN_PACK = 'honorary'
  static readonly MAIN_NAME = 'HonoraryTitleComp'

  private readonly ui = this.parts({ load_bg: UiLoader, load_star: UiLoader })

  showHonoraryTitle(score: number): void {
    const title = HonoraryTitleMgr.instance.getHonoraryTitleByScore(score)
    // A score outside every title's range leaves the badge as it was.
    if (!title) return
    this.ui.load_bg.url = urlOf(title.icon)
    this.ui.load_star.url = urlOf(title.star)
    this.setPage('ink', urlOf(title.icon))
    this.setText('honoraryTitle_txt', title.name)
  }
}
