/*
 * Leads on to the state "loading" once its module is there. After a failure, the player's answer
 * to the alert starts the load again, so the app stays here until one succeeds.
 */
import { ResServiceEvent } from '../core/enums'
import { laterSingletons } from '../core/later-singletons'
import { GameState } from './game-state'
import { type ModuleEvent, preloadModule } from './modules'

const FIRST = 'loading'

/** The app's first state, in which the module of the loading screen is loaded. */
export class BootState extends GameState {
  /**
   * These events carry the name of their module, so those of other modules are ignored.
   */
  protected override readonly events = {
    [ResServiceEvent.ResPreLoadSuccessd]: ({ moduleName }: ModuleEvent) =>
      moduleName === FIRST && laterSingletons.logic.go('loading'),
    [ResServiceEvent.ResPreLoadFailed]: ({ moduleName }: ModuleEvent) =>
      moduleName === FIRST &&
      this.life.ask('资源加载失败，请检查网络后重试', { confirmButtonText: '重试' }, () => preloadModule(FIRST)),
  }

  override enter(): void {
    super.enter()
    preloadModule(FIRST)
  }
}
