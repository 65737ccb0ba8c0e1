import { timer } from '../core/timer'
import { type AlertOptions, AppEmbedModule } from '../ui/app-embed-module'

/** Milliseconds between two tries to open the alert. */
const CHECK_EVERY = 500

export interface Question extends AlertOptions {
  /** The alert is hidden while this returns true, and shown afterwards. */
  notWhile?(): boolean
}

/**
 * Asks the player a question until he has answered. The alert opens when no other alert is open, and opens again if it
 * is closed without an answer. The returned function withdraws the question.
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
  const poll = host.hasAlertMsgChannel ? timer.setInterval(put, {}, CHECK_EVERY) : ''
  put()
  return () => {
    if (!open) return
    close()
    host.hideAlertByTxt(message)
  }
}
