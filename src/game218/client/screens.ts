import type { ReplayContext } from '../../framework/services/replay-service'

/** One that stands on the UI root. */
export interface Screen {
  dispose(): void
}

/** What the table offers to those below it. */
interface Screens {
  GameSoundManager: { readonly instance: { init(): void; playSelectCard(): void } }
  GameRootComp: { mountToRoot(fullScreen: boolean): Promise<Screen> }
  PropItemAnimationComp: { warmupOnGameLoad(): Promise<unknown> }
  BoxDissolveComp: {
    readonly isShowing: boolean
    mountToRoot(fullScreen: boolean, options: { mode: 'initiator' | 'responder'; isModal: true }): Promise<unknown>
  }
  VoiceMgr: { readonly instance: { init(): void; dispose(): void } }
  /** Gives the scene that it has opened. */
  ReplayProvider218: { readonly instance: { openReplay(context: ReplayContext): Promise<Screen> } }
}

/**
 * The classes of the table that modules below it need. Each puts itself in here when it loads, in a statement of its
 * own (`screens.GameRootComp = GameRootComp`); a game without a table on screen runs without them.
 */
export const screens: Partial<Screens> = {}
