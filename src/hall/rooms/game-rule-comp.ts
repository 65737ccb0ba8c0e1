import { define } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { twoDigits } from '../../framework/core/texts'
import { FuiGate } from '../../framework/ui/fui-gate'
import { FuiPackageManager, type PackSpec } from '../../framework/ui/fui-package-manager'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { toast } from '../../framework/ui/tell'
import { UiButton } from '../../platform/ui/button'
import { findPackage, urlExists } from '../../platform/ui/factory'
import { UiList } from '../../platform/ui/list'
import { UiLoader } from '../../platform/ui/loader'
import { PictureComp } from '../../shell/overlays/picture-comp'
import { GameTreeHelper } from './game-tree-helper'
import { descendantsOf, isStation, PLAY_METHOD_NAMES, playMethodOf } from './node-props'

const MAX_PLAY_METHOD = 99
const MAX_RULE_IMG_SEQ = 20

const upTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1)

/**
 * The URLs of the pages that explain a variant of the game (`method`). The pages are numbered from 1, and the first
 * missing number ends the list.
 */
function pagesOf(gameId: number, method: number): string[] {
  const pages: string[] = []
  for (let page = 1; page <= MAX_RULE_IMG_SEQ; page++) {
    const url = `ui://${PictureComp.pkgForGameId(gameId)}/${gameId}_${twoDigits(method)}_${twoDigits(page)}`
    if (!urlExists(url)) break
    pages.push(url)
  }
  return pages
}

function nameOf(gameId: number, method: number): string {
  const game = GameTreeHelper.getGameTreeNode(gameId)
  const station = game && descendantsOf(game).find((node) => isStation(node) && playMethodOf(node) === method)
  return PLAY_METHOD_NAMES[gameId]?.[method] || station?.getName() || `玩法${method}`
}

/**
 * The window with the rules of a game. It has a tab for each variant of the game (play method) that has pages with
 * rules.
 */
export class GameRuleComp extends FuiWinComp {
  static readonly PACKS = [{ bundle: 'rules', path: 'fui/gameRule' }]
  static readonly MAIN_PACK = 'gameRule'
  static readonly MAIN_NAME = 'Main'

  private static open: GameRuleComp | null = null
  /**
   * Counts the calls of `show` and `close`. Rules that have loaded are only shown if no later call has come meanwhile.
   */
  private static calls = 0

  static async show(playMethod = 0, gameId = 0): Promise<void> {
    const game = gameId || define.GameId
    const name = PictureComp.pkgForGameId(game)
    const call = ++GameRuleComp.calls
    const isGated = FuiGate.acquire()
    const held = await FuiPackageManager.ensurePackages([
      ...GameRuleComp.PACKS,
      { bundle: 'rules', path: `fui/${name}` },
    ])
    try {
      if (call !== GameRuleComp.calls) return
      if (!findPackage(name)) throw new Error(`${name} is missing`)
      const window = GameRuleComp.open ?? (await GameRuleComp.mountToRoot(false, { isModal: true, onlyOne: true }))
      GameRuleComp.open = window
      window.held.push(...held.splice(0))
      window.showRuleByMode(playMethod, game)
    } catch (error) {
      logger.error('[GameRuleComp] 规则加载失败', error)
      toast('规则加载失败，请稍后再试')
    } finally {
      if (isGated) FuiGate.release()
      FuiPackageManager.releasePackages(held)
    }
  }

  static close(): void {
    GameRuleComp.calls++
    GameRuleComp.open?.closeWin()
  }

  private readonly ui = this.parts({
    'bg.btn_close': UiButton,
    btn_pictureRule: UiButton,
    list_tabBtn: UiList,
    list_rule: UiList,
    img_more: UiLoader,
  })
  /** The packages with the pictures of the rules. They are released when the window closes. */
  private readonly held: PackSpec[] = []

  showRuleByMode(playMethod: number, gameId: number): void {
    const methods = upTo(MAX_PLAY_METHOD).filter((method) => pagesOf(gameId, method).length > 0)
    const tabs = this.ui.list_tabBtn
    tabs.fill(methods, (tab, method) => {
      tab.title = nameOf(gameId, method)
      tab.setClick(() => this.showPages(method, gameId))
    })
    const index = Math.max(0, methods.indexOf(playMethod))
    tabs.selectedIndex = index
    this.showPages(methods[index] ?? 0, gameId)
  }

  protected override registEvents(): void {
    this.ui['bg.btn_close'].onClick(this.closeWin, this)
    this.ui.list_rule.on('scroll', this.hintAtMore, this)
  }

  protected override onDispose(): void {
    GameRuleComp.open = null
    FuiPackageManager.releasePackages(this.held)
  }

  private showPages(method: number, gameId: number): void {
    const { list_rule: list, btn_pictureRule: pictures } = this.ui
    const pages = pagesOf(gameId, method)
    list.fill(pages, (page, url) => {
      page.icon = url
    })
    list.scrollToTop()
    this.hintAtMore()
    pictures.visible = PictureComp.hasPictureRule(gameId, method)
    pictures.setClick(() => PictureComp.show(method, gameId))
  }

  /**
   * Shows an arrow while more pages follow below. Without the arrow the player couldn't know, because one page fills
   * the window.
   */
  private hintAtMore(): void {
    const { list_rule: list, img_more: hint } = this.ui
    hint.visible = list.scrollY < (list.numItems - 1.5) * list.height
  }
}
