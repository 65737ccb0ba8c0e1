import { mvc } from '../../net/core/mvc'
import { CMD } from '../core/cmd'
import { GameStateCode, ResServiceEvent } from '../core/enums'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { logger } from '../core/logger'
import { roomCtrl } from '../session/room-ctrl'
import { toast } from '../ui/tell'
import { wayWait } from '../ui/waits'
import { type Business, RoomInitBns, RoomResLoadBns } from './business'
import { GameState } from './game-state'
import { loadModule, type ModuleEvent } from './modules'
import { PlazaState } from './plaza-state'

export interface WaitParam {
  silence?: boolean
  /** The text of the waiting overlay. With `increase`, a number in it counts the seconds. */
  waitingText?: string
  increase?: boolean
}

const HALL = 'plaza'
/** If entering the room takes longer than this many milliseconds, the player is asked whether to try again. */
const PATIENCE = 30000

/** The state on the way into a room, while the game is loaded and the connection to the room is opened. */
export class WaitState extends GameState {
  override readonly holdsRoom = true
  private param: WaitParam = {}
  private steps: Business[] = []
  private cancelPatience = () => {}
  private isAsking = false

  protected override readonly commands = { [CMD.ExitRoom]: () => this.leave() }

  override enter(param: WaitParam = {}): void {
    super.enter()
    this.param = param
    this.begin()
    this.life.on(EVT.RoomInited, (isInited: boolean) => isInited === false && this.fail())
  }

  override exit(): void {
    this.discardSteps()
    super.exit()
  }

  private begin(): void {
    this.announce()
    this.steps = [new RoomResLoadBns(this.check, this), new RoomInitBns(this.check, this)]
    this.cancelPatience()
    this.cancelPatience = this.life.after(PATIENCE, () => this.cancel())
  }

  private announce(): void {
    const { silence, waitingText, increase } = this.param
    const cancleCall = this.life.guard(() => this.cancel())
    const code = GameStateCode.Wait
    mvc.send(EVT.GameStateChange, { code, uisilence: silence, waitingText, increase, cancleCall })
  }

  private check(): void {
    for (const { id, done, failed } of this.steps) {
      logger.debug(`[waitstate] check bns ${id} done=${done} failed=${failed}`)
      if (failed) {
        this.discardSteps()
        toast(`进入房间失败(${id})，即将返回游戏大厅...`)
        roomCtrl.interupt()
        return
      }
      if (!done) return
    }
    this.discardSteps()
    if (roomCtrl.connect) laterSingletons.logic.go('room')
    else this.life.on(EVT.RoomInited, (isInited: boolean) => isInited && laterSingletons.logic.go('room'))
  }

  private discardSteps(): void {
    for (const step of this.steps) step.dispose()
    this.steps = []
  }

  private cancel(): void {
    if (this.isAsking) return
    this.isAsking = true
    this.life.ask('进入游戏失败，重试', { buttonMod: 2, confirmButtonText: '重试' }, (agreed) => {
      this.isAsking = false
      if (!agreed) return roomCtrl.exit()
      this.discardSteps()
      roomCtrl.retryReconnect()
      this.begin()
    })
  }

  private fail(): void {
    this.discardSteps()
    toast('房间初始化失败')
    if (PlazaState.sceneMounted) laterSingletons.logic.go('plaza', { bInitPlazaScene: false })
    else this.leave()
  }

  private leave(): void {
    this.discardSteps()
    this.cancelPatience()
    const load = () => {
      // If the hall is already loaded, `loadModule` opens the hall at once and ends this state. Without `guard`, a wait
      // would then begin that nothing ends.
      loadModule(HALL)
      this.life.guard(wayWait.begin)()
    }
    this.life.on(ResServiceEvent.ResLoadSuccessd, ({ moduleName }: ModuleEvent) => {
      if (moduleName === HALL) laterSingletons.logic.go('plaza')
    })
    this.life.on(ResServiceEvent.ResLoadFailed, ({ moduleName }: ModuleEvent) => {
      if (moduleName === HALL) this.life.ask('资源加载失败，请检查网络后重试', { confirmButtonText: '重试' }, load)
    })
    load()
  }
}
