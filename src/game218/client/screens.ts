import type { ReplayContext } from '../../framework/services/replay-service'
import type { GameRootComp } from '../table/game-root-comp'
import type { GameSoundManager } from '../table/sound/game-sound-manager'

/** A screen on the UI root. */
export interface Screen {
  dispose(): void
}

/**
 * The table's classes that this folder needs. This folder may import only types from `src/game218/table`, so the
 * classes are declared here and set at run time.
 */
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
  /** Missing until the script "replay218" has been loaded. */
  ReplayProvider218: { readonly instance: { openReplay(context: ReplayContext): Promise<Screen> } }
}

/** The table's classes. The game's script puts them into this object when it is loaded. */
export const gameScreens: Partial<GameScreens> = {}
