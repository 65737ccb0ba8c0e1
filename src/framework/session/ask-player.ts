import { timer } from '../core/timer'
import { type AlertOptions, AppEmbedModule } from '../ui/app-embed-module'

const PATIENCE = 500

export interface Question extends AlertOptions {
  /** While this holds the alert stays away, and comes afterwards. */
  notWhile?(): boolean
}

/**
 * Puts a question that must not get lost. It waits for its turn at the alert, and comes again when somebody
 * hides it before the player has answered. Gives what withdraws it.
 */
export function askPlayer(message: string, question: Question, answer: (agreed: boolean) => void): () => void {
  const { notWhile, ...options } = question
  const host = AppEmbedModule.instance
  let open = true
  const close = () => {
    open = false
    timer.clear(poll)
  }
  const put = () => {
    if (notWhile?.()) return void host.hideAlertByTxt(message)
    if (host.getAlertMsg() !== null) return
    host.showAlert(message, { buttonMod: 1, showCloseBtn: false, autoClose: true, ...options }, (_alert, agreed) => {
      if (!open) return
      close()
      answer(agreed)
    })
  }
  const poll = host.hasAlertMsgChannel ? timer.setInterval(put, {}, PATIENCE) : ''
  put()
  return () => {
    if (!open) return
    close()
    host.hideAlertByTxt(message)
  }
}
