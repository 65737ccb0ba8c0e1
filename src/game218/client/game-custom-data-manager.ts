import { dataStorage } from '../../framework/core/service-center'
import { Singleton } from '../../framework/core/singleton'
import { clock } from '../../platform/base/clock'

const CHAT_PAUSE = 3000
const SHAKE_KEY = 'ShakeEffectSwitch'

/** The player's settings for the table, and the time of his last chat message. */
@Singleton()
export class GameCustomDataManager {
  private static _instance: GameCustomDataManager | undefined
  static get instance(): GameCustomDataManager {
    GameCustomDataManager._instance ??= new GameCustomDataManager()
    return GameCustomDataManager._instance
  }

  private chatSendTime = 0

  setChatSendTime(): void {
    this.chatSendTime = clock.now()
  }

  /** Whether it is too early for another chat message. */
  isChatTimeCD(): boolean {
    return clock.now() - this.chatSendTime < CHAT_PAUSE
  }

  /** Whether the shake effect is on, which is the default. */
  getShakeEffectSwitch(): boolean {
    const service = dataStorage()
    return !!service && Boolean(service.get(SHAKE_KEY) ?? true)
  }

  setShakeEffectSwitch(on: boolean): void {
    dataStorage()?.set(SHAKE_KEY, on)
  }
}
