import { EVT } from '../../../framework/core/evt'
import { FuiWinComp } from '../../../framework/ui/fui-win-comp'
import { UiButton } from '../../../platform/ui/button'
import type { UiComponent } from '../../../platform/ui/component'
import { currentClient } from '../../client/current-client'
import { GameClientEvent, GameRoomEvent } from '../../client/game-client-interface'
import { GameEvents } from '../../client/game-events'
import { BOX_PACKS } from './packs'

/** Seconds after which a player who hasn't answered counts as agreeing. */
const VOTE_TIME = 60

/** The words for each value of `standUpState`. */
const ANSWERS = ['等待选择', '不同意', '同意']
const UNDECIDED = 0
const REFUSED = 1

/** The vote on closing a private room before its last hand. A single refusal ends the vote. */
export class BoxDissolveComp extends FuiWinComp<{ mode?: 'initiator' | 'responder' }> {
  static PACKS = BOX_PACKS
  static MAIN_PACK = 'gBox'
  static MAIN_NAME = 'BoxDissolveComp'
  static isShowing = false

  private readonly ui = this.parts({ agree: UiButton, disagree: UiButton, btn_close: UiButton })
  private isDecided = false

  protected override registEvents(): void {
    const { agree, disagree, btn_close } = this.ui
    agree.onClick(() => this.answer(true))
    disagree.onClick(() => this.answer(false))
    btn_close.onClick(this.closeWin, this)
    // Another player may have asked for a vote just before this player did. Then the vote is about the other player's
    // request, and this player must answer it.
    this.listen(GameRoomEvent.StandUpReq, () => this.begin(false))
    this.listen(GameRoomEvent.StandUpAns, this.showVotes)
    for (const event of [GameClientEvent.GameEnd, EVT.BoxRoomDismissed, GameEvents.ExitGameRoom])
      this.listen(event, this.closeWin)
    // Closes the window when a lost connection is back, because the player's request may not have reached the room. If
    // a vote is still on, the room reports the vote again, and the window opens again.
    this.listen(EVT.RoomInited, this.closeWin)
  }

  protected override onUiAttached(): void {
    BoxDissolveComp.isShowing = true
    this.begin(this.createData.mode === 'initiator')
  }

  protected override onDispose(): void {
    BoxDissolveComp.isShowing = false
  }

  protected override onMaskClick(): void {}

  private begin(isDecided: boolean): void {
    this.cancelAllSchedules()
    this.isDecided = isDecided
    this.countDown(VOTE_TIME)
    this.showVotes()
  }

  private countDown(seconds: number): void {
    if (this.isDecided) return
    this.ui.agree.title = `解散(${seconds})`
    if (seconds > 0) this.scheduleOnce(1000, () => this.countDown(seconds - 1))
    else this.answer(true)
  }

  private answer(agrees: boolean): void {
    this.isDecided = true
    currentClient()?.sendStandUpAnswer(agrees)
    this.setPage('state', 'decided')
  }

  private showVotes(): void {
    const client = currentClient()
    const players = client?.playerList ?? []
    this.isDecided ||= client?.getSelfPlayer()?.chairData.standUpState !== UNDECIDED
    this.setPage('state', this.isDecided ? 'decided' : 'vote')
    if (!client) return
    for (const [chair, { strName, chairData }] of players.entries()) {
      const card = this.getChild<UiComponent>(`player${client.getViewFromChair(chair)}`)
      const answer = chair === client.standUpChair ? '申请解散' : (ANSWERS[chairData.standUpState] ?? '')
      card?.setPage('state', chairData.standUpState)
      card?.setText('userName', strName)
      card?.setText('state', strName && answer)
    }
    if (players.some(({ chairData }) => chairData.standUpState === REFUSED)) this.closeWin()
  }
}
