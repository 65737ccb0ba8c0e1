/*
 * Shows the configured gifts of a first login as tiles and then sends the player into a game. The
 * countdown and the button both end in start, so the player gets there after eight seconds even
 * without a tap. Nothing is claimed here; the window just displays the gifts.
 */
import { countSeconds } from '../../framework/ui/count-seconds'
import { gDef } from '../../net/defs/g-def'
import { UiButton } from '../../platform/ui/button'
import { UiList } from '../../platform/ui/list'
import { UrlJumper } from '../../shell/start/url-jumper'
import { ActivityWindow, activityPacks } from '../shared/activity-window'
import { NewUserSupplementModule } from './new-user-supplement-module'

/** The gifts of a first login. The window can only be left by its button, which takes the player into a game. */
export class NewUserSupplementRegistComp extends ActivityWindow {
  static readonly PACKS = activityPacks('actNewUserSupplement')
  static readonly MAIN_PACK = 'actNewUserSupplement'
  static override readonly MAIN_NAME = 'RegistComp'
  static readonly TIME = 8

  private readonly ui = this.parts({ list_item: UiList, btn_goto: UiButton })

  protected override onUiLoad(): void {
    const { list_item, btn_goto } = this.ui
    for (const { popIcon, giftType, popName, count } of NewUserSupplementModule.getRegistRewards()) {
      const tile = list_item.addItem()
      tile.getChild('loader_icon')!.icon = popIcon
      tile.setText('txt_name', popName)
      tile.setPage('face', giftType === gDef.GiveItemType.GIVE_ITEM_TYPE_HB ? 'ivory' : 'felt')
      // A count of 5 selects page 1 with the text "5局". A gift not counted in hands has count 0
      // and selects page 0.
      tile.setPage('c_count', Number(count > 0))
      tile.setText('txt_count', `${count}局`)
    }
    const show = (left: number) => btn_goto.setText('title', `马上开局（${left}s）`)
    countSeconds(this, NewUserSupplementRegistComp.TIME, show, () => this.start())
    btn_goto.onClick(() => this.start())
  }

  /**
   * Left empty so that a tap beside the window doesn't close it and skip the jump into the game.
   */
  protected override onMaskClick(): void {}

  private start(): void {
    this.closeSilently()
    UrlJumper.jump('qzgame://goto_game?gameid=main&fromScene=新手-马上开局')
  }
}
