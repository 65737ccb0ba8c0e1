/*
 * Passes taps on to `VoiceMgr` and shows the state kept there. The click handlers change no page
 * themselves, because joining and muting can still fail; `VoiceMgr` sends `VoiceSpeakersUpdate`
 * once its state has changed.
 */
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UiButton } from '../../../platform/ui/button'
import { GameEvents } from '../../client/game-events'
import { VoiceMgr } from './voice-mgr'

/** The buttons with which the player joins the voice group, and then mutes his earphone and his microphone. */
export class MicComp extends FuiComp {
  private readonly ui = this.parts({ btn_Join: UiButton, btn_Voice: UiButton, btn_Microphone: UiButton })

  protected override onUiLoad(): void {
    const voice = VoiceMgr.instance
    this.ui.btn_Join.onClick(() => voice.joinVoiceRoom())
    this.ui.btn_Voice.onClick(() => voice.toggleEarphone())
    this.ui.btn_Microphone.onClick(() => voice.toggleMicrophone())
    this.listen(GameEvents.VoiceSpeakersUpdate, this.showState)
    // The state in the shared `VoiceMgr` can be older than these buttons, so they can't wait for
    // the next event.
    this.showState()
  }

  private showState(): void {
    const { isInVoiceRoom, muteState } = VoiceMgr.instance
    this.setPage('state', isInVoiceRoom ? 'joined' : 'out')
    this.setPage('voice', muteState.muteEarphone ? 'muted' : 'open')
    this.setPage('microphone', muteState.muteMicrophone ? 'muted' : 'open')
  }
}
