import { clock } from '../base/clock'
import { stage } from '../engine/stage'
import { type HttpOutcome, httpRequest } from '../io/http'
import { host } from './host'
import { showNotice } from './page-notice'

/**
 * After a failed load the app checks up to `TRIES` times whether the page's server answers, and waits `PAUSE`
 * milliseconds before each check.
 */
const TRIES = 5
const PAUSE = 1000

async function serverAnswers(): Promise<boolean> {
  for (let tries = 0; tries < TRIES; tries++) {
    await new Promise<void>((done) => clock.setTimeout(done, PAUSE))
    const page = { method: 'HEAD', url: location.href, timeout: PAUSE } as const
    const outcome = await new Promise<HttpOutcome>((done) => httpRequest(page, done))
    if (outcome.kind === 'reply' && outcome.status < 400) return true
  }
  return false
}

/** Milliseconds after which a load counts as failed, because some browsers never report that a file doesn't come. */
const PATIENCE = 20000

/** The loads that have failed or take longer than `PATIENCE`. */
const missingLoads = new Set<object>()
let closeOffer: (() => void) | null = null

/** Offers the player to reload the page. If he chooses "later" and the app can't be used yet, he is asked again. */
function offerReload(): void {
  if (closeOffer || missingLoads.size === 0) return
  const later = () => {
    closeOffer = null
    clock.setTimeout(() => !host.isReadyForLogin && offerReload(), PATIENCE)
  }
  closeOffer = showNotice('有内容没能载入，重新进入即可恢复', [
    ['重新进入', () => stage.restart()],
    ['稍后', later],
  ])
}

/** The running call of `serverAnswers`. All loads that fail meanwhile wait for the same call. */
let asking: Promise<boolean> | null = null

/**
 * Loads a module. After a failure, tries once more as soon as the server answers. If the second try fails too or the
 * server doesn't answer, offers the player a reload of the page, because some browsers repeat a failed import only
 * after a reload, and the files of a newer build have other names.
 */
export async function loadPageModule<T>(load: () => Promise<T>): Promise<T> {
  const miss = () => {
    missingLoads.add(load)
    offerReload()
  }
  const overdue = clock.setTimeout(miss, PATIENCE)
  try {
    const module = await loadTwice(load)
    if (missingLoads.delete(load) && missingLoads.size === 0) {
      closeOffer?.()
      closeOffer = null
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
