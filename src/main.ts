import { numerals } from './first-files'
import './framework'
import './sdk'
import { mountPage } from './platform/dom/page'
import { loadBundle, resources } from './platform/engine/assets'
import { STAGE_EVENT, stage } from './platform/engine/stage'
import { installBrowserHost } from './platform/host/browser'
import { tellWhileSlow } from './platform/host/page-notice'
import { fetchSettings } from './platform/host/page-settings'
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
  // Without any of these there is no first window.
  const ready = Promise.all([installBrowserHost(), numerals, fetchSettings(), resources.preload('fui/base')])
  fetchAhead('loadingApp')
  await tellWhileSlow(ready)
  const page = document.getElementById('stage')!
  mountPage(stage.root, page)
  openLaunchScene()
  // From the first frame on the scene has the page's landscape itself.
  stage.once(STAGE_EVENT.draw, () => {
    page.style.background = 'none'
    // While the player reads his first window.
    fetchAhead('config', 'hallBase')
  })
  stage.start()
}

// Where a module awaits at its top, the build leaves a file behind for every asset that it has packed with others.
void start()
