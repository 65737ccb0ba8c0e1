import type { ReplayContext } from '../../framework/services/replay-service'
import type { GameRootComp } from '../table/game-root-comp'
import type { GameSoundManager } from '../table/sound/game-sound-manager'

/** A screen on the UI root. */
export interface Screen {
  dispose(): void
}

/** The classes of the table that this folder uses. It may not import them from `src/game218/table`. */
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

/** The table's classes. They enter themselves here when the game's script is loaded. */
export const gameScreens: Partial<GameScreens> = {}
