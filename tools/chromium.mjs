import { existsSync } from 'node:fs'
import { chromium } from 'playwright-core'

const PLACES = [
  '/usr/bin/chromium',
  '/usr/bin/chromium-browser',
  '/usr/bin/google-chrome',
  '/snap/bin/chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:/Program Files/Google/Chrome/Application/chrome.exe',
]

/** The path of the browser: the one in CHROMIUM, or else the first one that is installed. */
export function findChromium() {
  const executablePath = process.env.CHROMIUM ?? [...PLACES, chromium.executablePath()].find(existsSync)
  if (!executablePath) throw new Error('Found no Chromium: install it, or set CHROMIUM to its path')
  return executablePath
}

export const launchChromium = () => chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] })
