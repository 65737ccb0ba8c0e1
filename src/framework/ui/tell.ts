import type { Ending } from '../../sdk/http/ending'
import { UNCERTAIN_TEXT } from '../../sdk/http/failure-text'
import { AppEmbedModule } from './app-embed-module'
import { beginWait } from './waits'

export const toast = (...words: [text: string, seconds?: number]): void => AppEmbedModule.instance.showToast(...words)

export const tellNotLoaded = (): void => toast('加载失败，请稍后重试')

/**
 * Of a request that hasn't brought what was wanted: its ending, or what it was rejected with. Nothing is called failed
 * that may have been carried out.
 */
export function tellFailure(reason: unknown, failed: string): void {
  toast((reason as Partial<Ending> | null)?.end === 'unknown' ? UNCERTAIN_TEXT : failed)
}

/** Puts a question; nothing comes of a no. With one button, the no is the alert's close button. */
export function askThen(question: string, onAgree: () => unknown, buttonMod: 1 | 2 = 2): void {
  AppEmbedModule.instance.showAlert(question, { buttonMod }, (_alert, agreed) => agreed && onAgree())
}

/** Milliseconds until a wait shows, and until it can be given up. */
const SLOW = 300
const PATIENCE = 3000

/** Covers the screen while the work goes on. The work isn't stopped when the player gives the wait up. */
export async function withWaiting<T>(work: Promise<T>, onGivenUp: (() => void) | null = null): Promise<T> {
  const end = beginWait({ delay: SLOW, patience: PATIENCE, onGivenUp })
  try {
    return await work
  } finally {
    end()
  }
}
