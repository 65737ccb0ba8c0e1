import { stage } from '../../platform/engine/stage'
import { uiConfig } from '../../platform/ui/root'
import { timer } from '../core/timer'
import { avatarCacheManager } from '../managers/avatar-cache-manager'
import { identifyApp } from '../session/identity'

/** The settings that hold for the whole app, and its pulse. */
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

  /** At the start and after each logout. */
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
