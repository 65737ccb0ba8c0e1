import { logic } from '../../framework/states/logic'
import { FuiComp } from '../../framework/ui/fui-comp'
import { UiList } from '../../platform/ui/list'
import { PlazaMessageMgr } from './plaza-message-mgr'
import { TrumpetContentComp } from './trumpet-content-comp'

/** The hall's marquee for system messages. */
export class TrumpetComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/common' }]
  static readonly MAIN_PACK = 'common'
  static readonly MAIN_NAME = 'TrumpetComp'
  static get COMP_LINKS() {
    return { 'ui://common/TrumpetContentComp': TrumpetContentComp }
  }

  private readonly ui = this.parts({ content_list: UiList })
  private playing = false

  /**
   * Starts the marquee, unless it is already running. The marquee shows all messages that wait in `PlazaMessageMgr`,
   * and then calls `onDone`.
   */
  addTrumpet(_text: string, onDone?: () => void): void {
    if (!this.playing) this.playNext(onDone)
  }

  private playNext(onDone?: () => void): void {
    const list = this.ui.content_list
    const message = logic.gameRunning ? undefined : PlazaMessageMgr.instance.nextSystemMessage()
    this.playing = message !== undefined
    if (!message) {
      onDone?.()
      return
    }
    list.removeItems()
    const item = list.addItem() as TrumpetContentComp
    item.text = message.strMsg
    item.roll(() => {
      list.removeItem(item)
      this.playNext(onDone)
    })
  }
}
