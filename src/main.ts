import { settings } from './first-files'
import './framework'
import './sdk'
import { loadNumerals } from '../assets/kit/font'
import { pause } from './framework/core/in-time'
import { reportError } from './platform/base/errors'
import { mountPage } from './platform/dom/page'
import { loadPicture } from './platform/dom/pictures'
import { loadBundle, pictureUrl } from './platform/engine/assets'
import { STAGE_EVENT, stage } from './platform/engine/stage'
import { installBrowserHost } from './platform/host/browser'
import { dropStartNotice } from './platform/host/page-notice'
import './scripts'
import { landscape } from './shell/start/landscape'
import { openLaunchScene } from './shell/start/launch-scene'

/**
 * Preloads bundles. An error is ignored here, because code that needs a bundle loads it again and handles the error.
 */
function fetchAhead(...bundles: string[]): void {
  for (const name of bundles)
    loadBundle(name)
      .then((bundle) => bundle.preloadDir(''))
      .catch(() => {})
}

async function start(): Promise<void> {
  const numerals = loadNumerals().catch((error) => reportError(error, 'numerals'))
  const host = installBrowserHost()
  // Firefox may ask the server again for a picture that it has kept, and shows nothing in its place meanwhile. So the
  // page's own landscape stays until the first screen can draw it.
  const background = Promise.race([loadPicture(pictureUrl(landscape('login').src)), pause(1000)])
  await Promise.all([host, numerals, settings, background])
  const page = document.getElementById('stage')!
  mountPage(stage.root, page)
  openLaunchScene()
  // Removes the page's background after the first frame, because the launch scene then draws the same landscape.
  stage.once(STAGE_EVENT.draw, () => {
    page.style.background = 'none'
    dropStartNotice()
    // Preloads the hall while the player reads the first window.
    fetchAhead('config', 'hallBase')
  })
  stage.start()
}

// Not awaited, because an `await` at the top of a module makes the build write a separate file for every asset, even
// for those that it has packed together.
void start()
