import { dataStorage } from '../../framework/core/service-center'
import { Singleton } from '../../framework/core/singleton'
import { clock } from '../../platform/base/clock'

const CHAT_PAUSE = 3000
const SHAKE_KEY = 'ShakeEffectSwitch'

/** What the player has set at the table, and when he last spoke. */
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

  /** It is too early for another message. */
  isChatTimeCD(): boolean {
    return clock.now() - this.chatSendTime < CHAT_PAUSE
  }

  /** On, unless the player has turned it off. */
  getShakeEffectSwitch(): boolean {
    const service = dataStorage()
    return !!service && Boolean(service.get(SHAKE_KEY) ?? true)
  }

  setShakeEffectSwitch(on: boolean): void {
    dataStorage()?.set(SHAKE_KEY, on)
  }
}
