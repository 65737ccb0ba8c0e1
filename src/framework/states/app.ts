import { stage } from '../../platform/engine/stage'
import { uiConfig } from '../../platform/ui/root'
import { timer } from '../core/timer'
import { avatarCacheManager } from '../managers/avatar-cache-manager'
import { identifyApp } from '../session/identity'

/** Applies the settings of the whole app, and starts its timer. */
export class GameApp {
  private static only: GameApp | null = null

  static get inst(): GameApp {
    GameApp.only ??= new GameApp()
    return GameApp.only
  }

  constructor() {
    if (GameApp.only) throw new Error('The instantiation of GameApp is forbidden.')
    GameApp.only = this
  }

  /** Called when the app starts and after each logout. */
  init(): void {
    stage.frameRate = 60
    uiConfig.modalColor = 'rgba(0,0,0,0.75)'
    identifyApp()
    avatarCacheManager.init()
  }

  start(): void {
    timer.start()
  }
}

export const app = GameApp.inst
