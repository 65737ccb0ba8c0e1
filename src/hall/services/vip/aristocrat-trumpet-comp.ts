/*
 * Shows one login announcement at a time. An incoming message serves only as a trigger: `playNext`
 * takes the text from the queue of `PlazaMessageMgr`, and `finish` calls it again until no message
 * is left.
 */
import { logic } from '../../../framework/states/logic'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { ensureUiRoot } from '../../../platform/ui/root'
import { type PlazaMessage, PlazaMessageMgr } from '../../../shell/overlays/plaza-message-mgr'
import { getShortName } from './vip-rules'

/**
 * Null if the text isn't valid JSON or holds `null`. A level that isn't a number becomes 0, and a
 * missing nickname becomes empty.
 */
function guestOf({ strMsg }: PlazaMessage): { level: number; nickname: string } | null {
  try {
    const { level, nickname } = JSON.parse(strMsg)
    return { level: Number(level) || 0, nickname: String(nickname ?? '') }
  } catch {
    return null
  }
}

/** Announces the VIPs who log in, one after the other. */
export class AristocratTrumpetComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/aristocrat' }]
  static readonly MAIN_PACK = 'aristocrat'
  static readonly MAIN_NAME = 'AristocratTrumpetComp'

  private isPlaying = false

  protected override onUiLoad(): void {
    this.touchable = false
    this.visible = false
  }

  handlePlazaMessage(message: PlazaMessage): void {
    if (PlazaMessageMgr.instance.isAristocratMessage(message) && !this.isPlaying) this.playNext()
  }

  private playNext(): void {
    const messages = PlazaMessageMgr.instance
    const message = messages.nextAristocratMessage()
    if (!message) return
    const guest = guestOf(message)
    if (!guest) {
      // Skips an unreadable message, so that it doesn't hold up those behind it.
      this.playNext()
      return
    }
    // Set before the delay, so that a message that arrives during the delay can't start a second
    // announcement.
    this.isPlaying = true
    this.setText('name', `${getShortName(guest.nickname, 12, 8)}上线了`)
    this.setText('level', guest.level)
    this.setPage('type', String(messages.getMarqueeCfg(guest.level)?.type ?? 1))
    this.scheduleOnce(500, () => {
      this.center()
      this.y = 80
      this.addRelation(ensureUiRoot(), 'center-center')
      this.visible = true
      this.play('show', () => this.finish())
    })
  }

  private finish(): void {
    this.visible = this.isPlaying = false
    // While a game runs the chain stops here, and the next VIP message that arrives starts it
    // again.
    if (!logic.gameRunning) this.playNext()
  }
}
