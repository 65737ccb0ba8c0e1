import { loadNumerals } from '../assets/kit/font'
import './framework'
import './sdk'
import { mountPage } from './platform/dom/page'
import { loadBundle } from './platform/engine/assets'
import { files } from './platform/engine/files'
import { STAGE_EVENT, stage } from './platform/engine/stage'
import { installBrowserHost } from './platform/host/browser'
import { bodyText, type HttpOutcome, httpRequest } from './platform/io/http'
import './scripts'
import { openLaunchScene } from './shell/start/launch-scene'

const SETTINGS = 'config/appStatic.json'

/** A back end that serves the page as well can tell where its servers are. Elsewhere the packaged settings hold. */
async function fetchSettings(): Promise<void> {
  const outcome = await new Promise<HttpOutcome>((done) =>
    httpRequest({ method: 'GET', url: `/${SETTINGS}`, timeout: 3000 }, done),
  )
  const text = outcome.kind === 'reply' && outcome.status === 200 ? bodyText(outcome.body).trim() : ''
  // Some web servers answer every address with the page itself.
  if (text.startsWith('{')) files.addPackaged(SETTINGS, text)
}

/** What fails here is reported where it is needed. */
function fetchAhead(...bundles: string[]): void {
  for (const name of bundles)
    loadBundle(name)
      .then((bundle) => bundle.preloadDir(''))
      .catch(() => {})
}

async function start(): Promise<void> {
  const ready = Promise.all([installBrowserHost(), loadNumerals(), fetchSettings()])
  fetchAhead('loadingApp')
  await ready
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
