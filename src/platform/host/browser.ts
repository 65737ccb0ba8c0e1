import { reportError } from '../base/errors'
import { useAssets } from '../engine/assets'
import { useSoundOutput } from '../engine/audio'
import { files } from '../engine/files'
import { useModuleLoading } from '../engine/modules'
import { STAGE_EVENT, stage } from '../engine/stage'
import { useSecureStore, useStorage } from '../engine/storage'
import { useTransfer } from '../engine/transfer'
import { useVideoDecoders } from '../engine/video'
import { bundledAssets } from './bundled-assets'
import { HOST_EVENT, type HostActions, type HostFacts, host, type Network } from './host'
import { loadPageModule } from './page-modules'
import { showNotice } from './page-notice'
import { haveServersMoved } from './page-settings'
import { pageSound } from './page-sound'
import { pageDatabase, pageFiles, pageSecrets, pageTexts } from './page-store'
import { webTransfer } from './page-transfer'
import { PageVideo } from './page-video'
import { connectRuntime } from './runtime'

/** The hash of the page's address after the player has quit the app. */
const ENDED = '#ended'

/**
 * Connects the app with the browser. The promise resolves when the app may start. If the player has quit the app, the
 * promise never resolves, and the page only says that the app has ended.
 */
export async function installBrowserHost(): Promise<void> {
  if (location.hash === ENDED) return showEnd()
  connectRuntime()
  useAssets(bundledAssets)
  useModuleLoading(loadPageModule)
  useStorage(pageTexts())
  useTransfer(webTransfer)
  useSoundOutput(pageSound())
  useVideoDecoders(() => new PageVideo())
  host.facts = pageFacts()
  host.actions = actions
  watchPage()
  stage.useHost({
    restart: () => void leave(() => location.reload()),
    end: () => void leave(end),
  })
  try {
    const database = pageDatabase()
    await files.open(pageFiles(database))
    useSecureStore(await pageSecrets(database))
  } catch (error) {
    reportError(error, 'lasting store')
  }
}

/** Leaves the page after all files are saved. */
async function leave(go: () => void): Promise<void> {
  stage.stop()
  await files.saved()
  go()
}

/** Ends the app at the lowest of its history entries, so that the next press of the back key leaves the page. */
function end(): void {
  // The address of the topmost entry: `dropFromAddress` has changed only that one.
  const address = new URL(ENDED, location.href)
  const goDown = () => {
    const below: number | null = history.state
    if (below) {
      // Pages in frames, such as a pay page, may have added entries too. A step between two of theirs would cause no
      // 'popstate', but one from a new entry always does.
      history.pushState(below, '')
      history.go(-below - 1)
    } else {
      history.replaceState(null, '', address)
      location.reload()
    }
  }
  window.onpopstate = goDown
  goDown()
}

function showEnd(): Promise<never> {
  const again = () => location.replace(location.href.replace(ENDED, ''))
  showNotice('游戏已退出，可以关闭此页面', [['重新进入', again]], 'ended')
  return new Promise(() => {})
}

/**
 * The patterns that find the operating system in the browser's `userAgent`. The first pattern that matches counts. The
 * group in this pattern finds the system's version.
 */
const systems: [HostFacts['os'], RegExp][] = [
  ['openharmony', /(?:OpenHarmony|HarmonyOS)[ /]?([\d.]*)/],
  ['android', /Android ?([\d.]*)/],
  ['ios', /(?:iPhone|iPad).*? OS ([\d_]*)/],
  ['windows', /Windows NT ([\d.]*)/],
  ['other', /Mac OS X ([\d_.]*)/],
]

function pageFacts(): HostFacts {
  const { userAgent, language } = navigator
  const system = systems.find(([, pattern]) => pattern.test(userAgent))
  return {
    ...host.facts,
    // iPads call themselves Macs. A "Mac" with a touch screen is an iPad, because no Mac has a touch screen.
    os: system?.[0] === 'other' && navigator.maxTouchPoints > 1 ? 'ios' : (system?.[0] ?? 'other'),
    osVersion: (system?.[1].exec(userAgent)?.[1] ?? '').replaceAll('_', '.'),
    language,
    userAgent,
    screen: { width: screen.width, height: screen.height },
    launchQuery: Object.fromEntries(new URLSearchParams(location.search)),
    address: location.origin + location.pathname,
  }
}

interface PageBattery {
  level: number
  charging: boolean
}

const actions: HostActions = {
  async battery() {
    const { getBattery } = navigator as { getBattery?: () => Promise<PageBattery> }
    const found = await getBattery?.call(navigator).catch(() => undefined)
    return found
      ? { level: Math.round(found.level * 100), isCharging: found.charging }
      : { level: 100, isCharging: false }
  },
  async copyText(text) {
    try {
      await navigator.clipboard.writeText(text)
      return true
    } catch {
      return copySelected(text)
    }
  },
  dropFromAddress(key) {
    const address = new URL(location.href)
    address.searchParams.delete(key)
    history.replaceState(history.state, '', address)
  },
  haveServersMoved,
  openUrl(url) {
    if (!/^https?:/i.test(url) || openPage(url)) return
    // The app hears a tap at its `pointerup`. If the browser holds the page back even then, the tap's `click` opens it.
    host.emit(HOST_EVENT.pageHeld, () => {
      if (!openPage(url)) addEventListener('click', () => actions.openUrl(url), { once: true })
    })
  },
}

/**
 * Opens a web page in a tab of its own. False if the browser holds the page back. With 'noopener' the browser wouldn't
 * tell whether it has opened a tab, so the tab is cut off from the app afterwards. The tab gets its address at once,
 * because a browser inside another app may show the page in place of this one. An empty tab would end the game there.
 */
function openPage(url: string): boolean {
  const page = window.open(url)
  if (page) page.opener = null
  return page !== null
}

/**
 * Copies a text by selecting it in an invisible text field, because pages without HTTPS have no `navigator.clipboard`.
 */
function copySelected(text: string): boolean {
  const field = document.createElement('textarea')
  field.value = text
  field.style.cssText = 'position:fixed;opacity:0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  return copied
}

function watchPage(): void {
  document.addEventListener('fullscreenchange', () => stage.emit(STAGE_EVENT.fullScreen))

  const seen = () => host.setShown(!document.hidden)
  seen()
  document.addEventListener('visibilitychange', seen)

  const online = () => host.setNetwork(network())
  online()
  addEventListener('online', online)
  addEventListener('offline', online)

  if (['android', 'openharmony'].includes(host.facts.os)) catchBackKey()

  addEventListener('error', ({ filename, lineno, message, error }) =>
    host.emit(HOST_EVENT.error, `${filename}:${lineno}`, message, error?.stack ?? ''),
  )
  addEventListener('unhandledrejection', ({ reason }) =>
    host.emit(HOST_EVENT.error, 'promise', String(reason), reason?.stack ?? ''),
  )
}

function network(): Network {
  if (!navigator.onLine) return 'none'
  const { type } = (navigator as { connection?: { type?: string } }).connection ?? {}
  return type === 'cellular' ? 'mobile' : type === 'wifi' ? 'wifi' : 'unknown'
}

/** How many history entries the app keeps below the one at which the player plays. */
const RESERVE = 4

/**
 * Passes the back key of a phone to the app. Each press takes the page one history entry down, and the app returns to
 * the topmost one. The key skips entries that a page adds without a touch, so a touch adds them all. Several, because
 * the player may press again before the page has returned. The `state` of an entry is the number of entries below it.
 */
function catchBackKey(): void {
  const place = (): number => history.state ?? 0
  let last = place()
  // If the phone has closed the page in the background and opened it again, the entries below would load the page once
  // more. So the next touch adds new ones.
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  let isReopened = visit?.type === 'back_forward'
  addEventListener('pointerup', () => {
    if (isReopened) history.replaceState(null, '')
    isReopened = false
    for (let below = place() + 1; below <= RESERVE; below++) history.pushState(below, '')
    last = place()
  })
  window.onpopstate = () => {
    const isPress = place() < last
    last = place()
    if (!isPress) return
    history.go(RESERVE - last)
    stage.emit(STAGE_EVENT.key, 'GoBack')
  }
}
