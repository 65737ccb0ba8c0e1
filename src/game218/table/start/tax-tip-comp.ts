import { roomCtrl } from '../../../framework/session/room-ctrl'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { currentClient } from '../../client/current-client'
import { GameClientEvent } from '../../client/game-client-interface'
import { Utils } from '../../client/utils'
import { TABLE_PACKS } from '../packs'

const { GameStart, GameUserDouble, GameStartJinGong, GameCanPlay } = GameClientEvent

/** Says at the start of a hand what it costs to take part. */
export class TaxTipComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'TaxTipComp'

  protected override onUiLoad(): void {
    this.visible = false
    this.touchable = false
    this.listen(GameStart, this.show)
    // Hides the text before the partner's choice of doubling or his cards appear at the same place.
    for (const event of [GameUserDouble, GameStartJinGong, GameCanPlay]) this.listen(event, this.hide)
  }

  private show(): void {
    const client = currentClient()
    if (!client || roomCtrl.box) return
    this.title = `本场门票消耗${Utils.formatMoney(client.revenue)}金币`
    this.visible = true
    this.play('trans', () => this.hide())
  }

  private hide(): void {
    this.visible = false
  }
}
