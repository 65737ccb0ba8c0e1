import { mvc } from '../../net/core/mvc'
import { randomInt } from '../../platform/base/random'
import { CMD, type Command, type Commands } from '../core/cmd'
import { define, SIG } from '../core/define'
import { EVT } from '../core/evt'
import { late } from '../core/late'
import { configMgr } from '../managers/config-mgr'
import { requests } from './plaza-commands'
import { roomSignals } from './plaza-rooms'
import type { PlazaSession } from './plaza-session'
import { plazaSignals } from './plaza-signals'
import { cameBack, lobbyDismissals } from './sent-away'
import { SessionState } from './session-state'

/** Milliseconds between two looks at the token (a device that has slept needs a new one at once), and two renewals. */
const TOKEN_CHECK = 1000
const TOKEN_RETRY = 60000

/** The player is logged in to the lobby. Only here do commands become requests. */
export class PWorkState extends SessionState<PlazaSession> {
  override readonly working = true

  override enter(): void {
    const { session, life } = this
    life.listen(session, {
      ...plazaSignals(session, life),
      ...roomSignals(session),
      [SIG.sigPlazaInitFinished]: () => this.initialised(),
      ...lobbyDismissals(this.owner),
      // A session goes on to its next server after an error. There nobody is logged in.
      [SIG.sigConnectSuccess]: () => this.handle(CMD.Reconnect),
    })
    if (configMgr.appSwitch?.premaintain) this.pollTime()
    this.watchToken()
    cameBack()
  }

  override handle<C extends Command>(command: C, ...data: Commands[C]): void {
    if (command !== CMD.Reconnect) requests[command]?.(this.session, ...data)
    else if (!late.logic.sentAway) this.owner.toReconnect()
  }

  private watchToken(wait = TOKEN_CHECK): void {
    const check = () => late.plazaCtrl.token?.renewIfEnding()
    this.life.after(wait, () => this.watchToken(check() ? TOKEN_RETRY : TOKEN_CHECK))
  }

  private pollTime(): void {
    this.session.getSystemTime()
    this.life.after(1000 * (6 + randomInt(20)), () => this.pollTime())
  }

  private initialised(): void {
    const { session } = this
    session.getGameTree()
    session.queryTeamInfo()
    session.sendCheckBankPassInit()
    session.sendQueryUserGameRound(define.GameId)
    late.plazaCtrl.queryScore()
    mvc.send(EVT.PlazaInited)
  }
}
