import { clock } from '../base/clock'
import { stage } from '../engine/stage'
import { type HttpOutcome, httpRequest } from '../io/http'
import { host } from './host'
import { showNotice } from './page-notice'

/** So often and every so many milliseconds the server is asked whether the line is back. */
const TRIES = 5
const PAUSE = 1000

async function serverAnswers(): Promise<boolean> {
  for (let tries = 0; tries < TRIES; tries++) {
    await new Promise<void>((done) => clock.setTimeout(done, PAUSE))
    const page = { method: 'HEAD', url: location.pathname, timeout: PAUSE } as const
    const outcome = await new Promise<HttpOutcome>((done) => httpRequest(page, done))
    if (outcome.kind === 'reply' && outcome.status < 400) return true
  }
  return false
}

/** A file that takes longer may never come: some browsers don't even say that one has failed. */
const PATIENCE = 20000

/** Each load that has failed, or takes too long. */
const missing = new Set<object>()
let withdraw: (() => void) | null = null

/** Who puts it off before there is anything to go on with is asked again. */
function offerReload(): void {
  if (withdraw || missing.size === 0) return
  const later = () => {
    withdraw = null
    clock.setTimeout(() => !host.isUsable && offerReload(), PATIENCE)
  }
  withdraw = showNotice('有内容没能载入，重新进入即可恢复', [
    ['重新进入', () => stage.restart()],
    ['稍后', later],
  ])
}

/** Many loads fail together. */
let asking: Promise<boolean> | null = null

/**
 * Loads a module, and once more when the line was only down for a moment. What fails then comes by a reload alone: some
 * browsers remember a failed import for as long as the page lives, and a newer build has other names for its files.
 */
export async function loadPageModule<T>(load: () => Promise<T>): Promise<T> {
  const miss = () => {
    missing.add(load)
    offerReload()
  }
  const overdue = clock.setTimeout(miss, PATIENCE)
  try {
    const module = await loadTwice(load)
    if (missing.delete(load) && missing.size === 0) {
      withdraw?.()
      withdraw = null
    }
    return module
  } catch (error) {
    miss()
    throw error
  } finally {
    clock.clearTimeout(overdue)
  }
}

async function loadTwice<T>(load: () => Promise<T>): Promise<T> {
  try {
    return await load()
  } catch (error) {
    asking ??= serverAnswers().finally(() => {
      asking = null
    })
    if (!(await asking)) throw error
  }
  return load()
}
