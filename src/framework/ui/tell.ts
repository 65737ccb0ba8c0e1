import type { Ending } from '../../sdk/http/ending'
import { UNCERTAIN_TEXT } from '../../sdk/http/failure-text'
import { AppEmbedModule } from './app-embed-module'
import { beginWait } from './waits'

export const toast = (...words: [text: string, seconds?: number]): void => AppEmbedModule.instance.showToast(...words)

export const tellNotLoaded = (): void => toast('加载失败，请稍后重试')

/**
 * Shows the player the message `failed` after a request has failed. But if the server may have carried out the request,
 * tells him that instead. `reason` is the request's ending, or the error with which the request was rejected.
 */
export function tellFailure(reason: unknown, failed: string): void {
  toast((reason as Partial<Ending> | null)?.end === 'unknown' ? UNCERTAIN_TEXT : failed)
}

/**
 * Asks the player a question and calls `onAgree` if he agrees. With `buttonMod` 1, he refuses by the alert's close
 * button.
 */
export function askThen(question: string, onAgree: () => unknown, buttonMod: 1 | 2 = 2): void {
  AppEmbedModule.instance.showAlert(question, { buttonMod }, (_alert, agreed) => agreed && onAgree())
}

/** Milliseconds from the start of a wait until it becomes visible. */
const SLOW = 300
/** Milliseconds from the start of a wait until the player can cancel it. */
const PATIENCE = 3000

/** Covers the screen until `work` is done. If the player cancels the wait, `work` still goes on. */
export async function withWaiting<T>(work: Promise<T>, onGivenUp: (() => void) | null = null): Promise<T> {
  const end = beginWait({ delay: SLOW, patience: PATIENCE, onGivenUp })
  try {
    return await work
  } finally {
    end()
  }
}
