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
 * Reads the operator's settings from the page's server. If the server has no settings, the app uses the packaged ones.
 * If the server gives no clear answer, the request is repeated until a clear answer comes, because the packaged
 * settings may name the wrong servers.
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
 * Reads the operator's settings again. True if the lost server's address or secret has changed since the app's start.
 * False if the page's server doesn't answer.
 */
export async function haveServersMoved(lost: LostServer): Promise<boolean> {
  const outcome = await request(SHORTEST)
  const text = outcome.kind === 'reply' && outcome.status === 200 ? bodyText(outcome.body) : ''
  return isRecord(text) && placeIn(text, lost) !== placeIn(files.readText(`@assets/${SETTINGS}`) ?? '{}', lost)
}

/**
 * The settings that are needed to reach the lost server, joined into one text for comparing. A connection to the lobby
 * or a room also needs the address of the HTTP API, where it gets its token.
 */
function placeIn(text: string, lost: LostServer): string {
  const { server, mshost, secret } = JSON.parse(text)
  return JSON.stringify([mshost, secret, lost === 'line' && server])
}

/** Whether the text is the app's HTML page. Some web servers send this page when a file doesn't exist. */
const isPage = (text: string) => /^\s*<!doctype html/i.test(text) && text.includes('id="stage"')

function isRecord(text: string): boolean {
  try {
    return JSON.parse(text)?.constructor === Object
  } catch {
    return false
  }
}
