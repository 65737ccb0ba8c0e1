import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createReadStream, createWriteStream, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { setTimeout } from 'node:timers/promises'
import { createBrotliDecompress } from 'node:zlib'
import { onTestFinished } from 'vitest'
import { WebSocket } from 'ws'

const packed = join(import.meta.dirname, '../../node_modules/@sparticuz/chromium/bin/chromium.br')

/** Animations take a third of their time. Time-outs keep theirs. */
const HASTE = 'const now = performance.now.bind(performance); performance.now = () => now() * 3'

/**
 * Starts Chromium 92, the oldest that the app runs in, for as long as the test runs. Playwright can't drive it.
 */
export async function startOldestBrowser() {
  const folder = mkdtempSync(join(tmpdir(), 'chromium-'))
  const program = join(folder, 'chromium')
  await pipeline(createReadStream(packed), createBrotliDecompress(), createWriteStream(program, { mode: 0o755 }))
  const options = ['--headless', '--no-sandbox', '--disable-gpu', '--mute-audio', '--window-size=844,390']
  const browser = spawn(program, [...options, '--remote-debugging-port=0', `--user-data-dir=${folder}`])
  const ended = once(browser, 'close')
  onTestFinished(async () => {
    browser.kill('SIGKILL')
    await ended
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
  })

  let said = ''
  browser.stderr.on('data', (text) => {
    said += text
  })
  while (!said.includes('listening on ws:')) {
    if (browser.exitCode !== null) throw new Error(said)
    await setTimeout(50)
  }
  const [, address] = /listening on ws:\/\/([\d.:]+)/.exec(said)!
  const [page] = await (await fetch(`http://${address}/json`)).json()
  const line = new WebSocket(page.webSocketDebuggerUrl)
  await once(line, 'open')

  async function send(method: string, params: object) {
    line.send(JSON.stringify({ id: 1, method, params }))
    const [answer] = await once(line, 'message')
    return JSON.parse(answer).result
  }

  /** Runs `step` in the page again and again, until it returns true. */
  async function waitForFunction(step: (words: string[]) => boolean, words: string[] = []): Promise<void> {
    const expression = `(${step})(${JSON.stringify(words)})`
    for (;;) {
      const { result, exceptionDetails } = await send('Runtime.evaluate', { expression })
      if (exceptionDetails) throw new Error(result.description)
      if (result.value) return
      await setTimeout(100)
    }
  }

  async function open(url: string): Promise<void> {
    await send('Page.addScriptToEvaluateOnNewDocument', { source: HASTE })
    await send('Page.navigate', { url })
    await waitForFunction(() => !!document.getElementById('stage'))
  }
  return { open, waitForFunction }
}
