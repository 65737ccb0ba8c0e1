import { settings } from './first-files'
import './framework'
import './sdk'
import { loadNumerals } from '../assets/kit/font'
import { reportError } from './platform/base/errors'
import { mountPage } from './platform/dom/page'
import { loadBundle } from './platform/engine/assets'
import { STAGE_EVENT, stage } from './platform/engine/stage'
import { installBrowserHost } from './platform/host/browser'
import { dropStartNotice } from './platform/host/page-notice'
import './scripts'
import { openLaunchScene } from './shell/start/launch-scene'

/** What fails here is reported where it is needed. */
function fetchAhead(...bundles: string[]): void {
  for (const name of bundles)
    loadBundle(name)
      .then((bundle) => bundle.preloadDir(''))
      .catch(() => {})
}

async function start(): Promise<void> {
  const numerals = loadNumerals().catch((error) => reportError(error, 'numerals'))
  await Promise.all([installBrowserHost(), numerals, settings])
  const page = document.getElementById('stage')!
  mountPage(stage.root, page)
  openLaunchScene()
  // From the first frame on the scene has the page's landscape itself.
  stage.once(STAGE_EVENT.draw, () => {
    page.style.background = 'none'
    dropStartNotice()
    // While the player reads his first window.
    fetchAhead('config', 'hallBase')
  })
  stage.start()
}

// Where a module awaits at its top, the build leaves a file behind for every asset that it has packed with others.
void start()
