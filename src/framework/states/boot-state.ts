import { ResServiceEvent } from '../core/enums'
import { laterSingletons } from '../core/later-singletons'
import { GameState } from './game-state'
import { type ModuleEvent, preloadModule } from './modules'

const FIRST = 'loading'

/** The first state after the start: loads the module of the loading screen. */
export class BootState extends GameState {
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
