/*
 * Shows and animates a seat's sign while the player there is among the speakers in `VoiceMgr`,
 * checked anew at each `VoiceSpeakersUpdate`.
 */
import { FuiComp } from '../../../framework/ui/fui-comp'
import { currentClient } from '../../client/current-client'
import { GameEvents } from '../../client/game-events'
import { type View, ViewId } from '../../client/global-def'
import { VoiceMgr } from './voice-mgr'

/** The sign that a seat shows while its player speaks. */
export class VoiceComp extends FuiComp {
  private view: View = ViewId.ME

  setViewId(view: View): void {
    // Takes effect at the next event; the sign isn't redrawn here.
    this.view = view
  }

  protected override registEvents(): void {
    this.listen(GameEvents.VoiceSpeakersUpdate, () => {
      const voice = VoiceMgr.instance
      // Looked up each time, since the seat's player can change. An empty seat hides the sign.
      const openId = currentClient()?.getPlayerWithPos(this.view)?.openId
      this.visible = !!openId && voice.isVoiceAvailable() && voice.speakersSet.has(openId)
      if (this.visible) this.play('t0', undefined, -1)
      else this.getTransition('t0')?.stop()
    })
  }
}
