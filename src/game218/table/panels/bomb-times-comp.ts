import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiText } from '../../../platform/ui/text'
import { TABLE_PACKS } from '../packs'

const SHOW_DELAY = 150
const DISPOSE_DELAY = 1500

/** A badge that shows for a moment by how much a bomb has raised the multiplier. */
export class BombTimesComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'BombTimesComp'
  static readonly OFFSET_Y_SELF = 50
  static readonly OFFSET_Y_OTHER = 20

  private readonly ui = this.parts({ text_bombtimes: UiText })

  /** Shows the badge with its centre at `x` and its top `offsetY` pixels below `y`. */
  static show(host: FuiComp, x: number, y: number, text: string, offsetY: number): void {
    host.scheduleOnce(SHOW_DELAY, () => {
      const badge = host.addChild(BombTimesComp.create())
      badge.touchable = false
      badge.ui.text_bombtimes.text = text
      badge.setPosition(x - badge.width / 2, y + offsetY)
      badge.play('show')
      badge.scheduleOnce(DISPOSE_DELAY, () => badge.dispose())
    })
  }
}
