import type { ReplayContext } from '../../framework/services/replay-service'
import type { GameRootComp } from '../table/game-root-comp'
import type { GameSoundManager } from '../table/sound/game-sound-manager'

/** One that stands on the UI root. */
export interface Screen {
  dispose(): void
}

/** What the table offers to those below it. */
interface GameScreens {
  GameSoundManager: typeof GameSoundManager
  GameRootComp: typeof GameRootComp
  PropItemAnimationComp: { warmupOnGameLoad(): Promise<unknown> }
  BoxDissolveComp: {
    readonly isShowing: boolean
    mountOrTell(
      fullScreen: boolean,
      options: { mode: 'initiator' | 'responder'; isModal: true; onlyOne: true },
    ): Promise<unknown>
  }
  VoiceMgr: { readonly instance: { init(): void; dispose(): void; isVoiceAvailable(): boolean } }
  /** It comes with a script of its own, "replay218". */
  ReplayProvider218: { readonly instance: { openReplay(context: ReplayContext): Promise<Screen> } }
}

/** The classes of the table that modules below it need. They are entered when the game's script loads. */
export const gameScreens: Partial<GameScreens> = {}
