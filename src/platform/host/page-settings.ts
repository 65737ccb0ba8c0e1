import { clock } from '../base/clock'
import { reportError } from '../base/errors'
import { files } from '../engine/files'
import { bodyText, type HttpOutcome, httpRequest } from '../io/http'
import type { LostServer } from './host'

const SETTINGS = 'config/appStatic.json'

/**
 * Milliseconds after which a request times out: `SHORTEST` for the first request, then twice as long each time, but at
 * most `LONGEST`.
 */
const [SHORTEST, LONGEST] = [5000, 20000]
/** Milliseconds between two requests. */
const PAUSE = 1000

/**
 * Reads the operator's settings from the page's server. If the server has none, the packaged settings hold. Without a
 * clear answer it asks again and again, because the packaged settings may name the wrong servers.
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

/**
 * Whether the page's server now has settings that name another address or another secret for the lost server than at
 * the app's start. False if the page's server doesn't answer.
 */
export async function haveServersMoved(lost: LostServer): Promise<boolean> {
  const outcome = await request(SHORTEST)
  const text = outcome.kind === 'reply' && outcome.status === 200 ? bodyText(outcome.body) : ''
  return isRecord(text) && placeIn(text, lost) !== placeIn(files.readText(`@assets/${SETTINGS}`) ?? '{}', lost)
}

/**
 * Addresses and secret from the settings, as one text for comparing. A connection to lobby or room needs the HTTP API as
 * well, for its token. Other settings are left out, because a change of them can wait for the next start.
 */
function placeIn(text: string, lost: LostServer): string {
  const { server, mshost, secret } = JSON.parse(text)
  return JSON.stringify([mshost, secret, lost === 'line' && server])
}

/** Whether the text is the app's page. Some web servers answer with it when a file doesn't exist. */
const isPage = (text: string) => /^\s*<!doctype html/i.test(text) && text.includes('id="stage"')

function isRecord(text: string): boolean {
  try {
    return JSON.parse(text)?.constructor === Object
  } catch {
    return false
  }
}
