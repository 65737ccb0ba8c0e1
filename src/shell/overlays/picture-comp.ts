/*
 * Shows the picture rules of one play method in a window of which at most one is mounted through
 * `show` at a time. `show` loads the game's own picture package, mounts the window or takes the
 * one already there, and lets it fill its list. The static promise `open` is what later calls
 * share, and disposing the window clears it. The window also collects the packages of its calls in
 * `held` and gives them back when it is disposed.
 */
import { define } from '../../framework/core/define'
import { twoDigits } from '../../framework/core/texts'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { FuiPackageManager, type PackSpec } from '../../framework/ui/fui-package-manager'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { toast } from '../../framework/ui/tell'
import { UiButton } from '../../platform/ui/button'
import { findPackage, urlExists } from '../../platform/ui/factory'
import { UiList } from '../../platform/ui/list'

const MAX_IMG_SEQ = 20

/** Explains the rules of a play method, which is a variant of the game, in a short series of pictures. */
export class PictureComp extends FuiWinComp {
  static readonly PACKS = [{ bundle: 'rules', path: 'fui/gameRule' }]
  static readonly MAIN_PACK = 'gameRule'
  static readonly MAIN_NAME = 'PictureComp'

  private static open: Promise<PictureComp> | null = null

  static async show(playMethod: number, gameId = 0): Promise<PictureComp | null> {
    // A `gameId` of 0 stands for the game in `define.GameId`.
    const game = gameId || Number(define.GameId)
    const name = PictureComp.pkgForGameId(game)
    const held = await FuiPackageManager.ensurePackages([{ bundle: 'rules', path: `fui/${name}` }])
    if (!findPackage(name)) {
      toast('规则加载失败，请稍后再试')
      return null
    }
    // The promise is stored before the window exists, so a second call during the mounting waits
    // for the same window instead of mounting another.
    PictureComp.open ??= PictureComp.mountToRoot(false, { isModal: true })
    try {
      const window = await PictureComp.open
      window.held.push(...held)
      window.showPictureRule(playMethod, game)
      return window
    } catch (error) {
      // A rejected promise left here would make each later `show` fail too.
      PictureComp.open = null
      FuiPackageManager.releasePackages(held)
      throw error
    }
  }

  static async close(): Promise<void> {
    const window = await PictureComp.open
    window?.dispose()
  }

  static hasPictureRule(gameId: number, playMethod: number): boolean {
    // Asking for picture 1 is enough, because `showPictureRule` stops at the first number that has
    // no picture.
    return urlExists(PictureComp.picture(gameId, playMethod, 1))
  }

  static pkgForGameId(gameId: number): string {
    return `gameRule${gameId}`
  }

  private static picture(gameId: number, playMethod: number, sequence: number): string {
    const name = `p_${gameId}_${twoDigits(playMethod)}_${twoDigits(sequence)}`
    return `ui://${PictureComp.pkgForGameId(gameId)}/${name}`
  }

  private readonly ui = this.parts({
    btn_close: UiButton,
    btn_know: UiButton,
    btn_detail: UiButton,
    list_image: UiList,
  })
  /** The packages with the pictures. They are released when the window closes. */
  private readonly held: PackSpec[] = []
  private playMethod = 0
  private gameId = 0

  showPictureRule(playMethod: number, gameId: number): void {
    this.playMethod = playMethod
    this.gameId = gameId
    const list = this.ui.list_image
    list.removeItems()
    // The pictures must be numbered from 1 without a gap: with 1, 2 and 4 present, only 1 and 2
    // are shown.
    for (let sequence = 1; sequence <= MAX_IMG_SEQ; sequence++) {
      const url = PictureComp.picture(gameId, playMethod, sequence)
      if (!urlExists(url)) break
      list.addItem().icon = url
    }
    list.scrollToTop()
  }

  protected override registEvents(): void {
    this.ui.btn_close.onClick(this.closeWin, this)
    this.ui.btn_know.onClick(this.closeWin, this)
    this.ui.btn_detail.onClick(this.showDetails, this)
  }

  protected override onDispose(): void {
    PictureComp.open = null
    FuiPackageManager.releasePackages(this.held)
  }

  private showDetails(): void {
    AppEmbedModule.instance.showRuleByMode(this.playMethod, this.gameId)
    this.closeWin()
  }
}
