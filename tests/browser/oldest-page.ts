import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { brotliDecompressSync } from 'node:zlib'
import { onTestFinished } from 'vitest'
import { WebSocket } from 'ws'

const packed = join(import.meta.dirname, '../../node_modules/@sparticuz/chromium/bin/chromium.br')

/**
 * Opens an address in Chromium 92, the oldest that the app runs in, for as long as the test runs. Playwright can't
 * drive it.
 */
export async function openOldestPage(url: string) {
  const folder = mkdtempSync(join(tmpdir(), 'chromium-'))
  const program = join(folder, 'chromium')
  writeFileSync(program, brotliDecompressSync(readFileSync(packed)), { mode: 0o755 })
  const options = ['--headless', '--no-sandbox', '--disable-gpu', '--mute-audio', '--window-size=844,390']
  const browser = spawn(program, [...options, '--remote-debugging-port=0', `--user-data-dir=${folder}`, url])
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

  /** Runs `step` in the page again and again, until it returns true. */
  async function waitForFunction(step: (words: string[]) => boolean, words: string[] = []): Promise<void> {
    const expression = `(${step})(${JSON.stringify(words)})`
    for (;;) {
      line.send(JSON.stringify({ id: 1, method: 'Runtime.evaluate', params: { expression } }))
      const [answer] = await once(line, 'message')
      const { result, exceptionDetails } = JSON.parse(answer).result
      if (exceptionDetails) throw new Error(result.description)
      if (result.value) return
      await setTimeout(100)
    }
  }
  await waitForFunction(() => !!document.getElementById('stage'))
  return { waitForFunction }
}
