import { clock } from '../base/clock'
import { reportError } from '../base/errors'
import { files } from '../engine/files'
import { bodyText, type HttpOutcome, httpRequest } from '../io/http'

const SETTINGS = 'config/appStatic.json'

/** Milliseconds: the patience with a slow server grows from try to try. */
const [SHORTEST, LONGEST] = [5000, 20000]
const PAUSE = 1000

/**
 * Where the page's server has settings, they tell the app its servers; where it has no such file, the packaged ones
 * hold. As long as neither is known, it is asked again: the packaged servers may be the wrong ones.
 */
export async function fetchSettings(): Promise<void> {
  for (let timeout = SHORTEST; ; timeout = Math.min(timeout * 2, LONGEST)) {
    const outcome = await request(timeout)
    if (outcome.kind === 'reply') {
      const text = outcome.status === 200 ? bodyText(outcome.body) : ''
      if (outcome.status === 404 || isPage(text)) return
      if (isRecord(text)) return void files.addPackaged(SETTINGS, text)
      reportError(new Error(`no JSON object, with status ${outcome.status}`), SETTINGS)
    }
    await new Promise<void>((done) => clock.setTimeout(done, PAUSE))
  }
}

const request = (timeout: number) =>
  new Promise<HttpOutcome>((done) => httpRequest({ method: 'GET', url: `/${SETTINGS}`, timeout }, done))

/** Asks once. Without an answer nothing is known to have changed. */
export async function haveServersMoved(): Promise<boolean> {
  const outcome = await request(SHORTEST)
  const text = outcome.kind === 'reply' && outcome.status === 200 ? bodyText(outcome.body) : ''
  return isRecord(text) && serversIn(text) !== serversIn(files.readText(`@assets/${SETTINGS}`) ?? '{}')
}

/** With the secret that they want. Any other change can wait for the next start. */
function serversIn(text: string): string {
  const { server, mshost, secret } = JSON.parse(text)
  return JSON.stringify([server, mshost, secret])
}

/** Some web servers answer every address with the page itself. */
const isPage = (text: string) => /^\s*<!doctype html/i.test(text) && text.includes('id="stage"')

function isRecord(text: string): boolean {
  try {
    return JSON.parse(text)?.constructor === Object
  } catch {
    return false
  }
}
