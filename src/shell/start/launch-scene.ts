import { scenery } from '../../../assets/kit/tokens'
import { EVT } from '../../framework/core/evt'
import { mvc } from '../../net/core/mvc'
import { loadBundle } from '../../platform/engine/assets'
import { Node } from '../../platform/engine/node'
import { keepPicture } from '../../platform/engine/pictures'
import { stage } from '../../platform/engine/stage'
import { mayLoginAlone } from '../loading/consent'
import { AdapterSize } from './adapter-size'
import { landscape, showLandscape } from './landscape'
import { MainEntryComponet } from './main-entry-component'
import { MediaVideo } from './media-video'

/** Creates the nodes that the app starts with. `MainEntryComponet` then opens the screens. */
export function openLaunchScene(): MainEntryComponet {
  const background = new Node('bg')
  const video = new Node('video')
  video.visible = false
  for (const node of [background, video]) {
    node.touchable = false
    node.setSize(scenery.w, scenery.h)
    stage.root.addChild(node).addComponent(AdapterSize).autoScale = true
  }
  showLandscape(background, 'login')
  video.getComponent(AdapterSize)!.keep = scenery.moon.login
  const film = video.addComponent(MediaVideo)
  Object.assign(film, { render: video, source: 'kit/art/scene/launch.webm', loop: true, preparesAtStart: false })
  fetchForLoginPage(film)
  // Loads the hall's landscape shortly before the login, so that the landscape is there when the hall opens.
  mvc.once(EVT.QuestTmplLoaded, () => keepPicture(landscape('hall')), background)
  return stage.root.addChild(new Node('main')).addComponent(MainEntryComponet)
}

/**
 * Delays the download of the film that runs behind the login page. The film is larger than the whole app and would hold
 * up everything that the player waits for. So it comes last, and only if the player stays at the login page.
 */
function fetchForLoginPage(film: MediaVideo): void {
  const waiting = {}
  const prepare = () => {
    mvc.offAll(waiting)
    film.prepare()
    readHallDrawings().catch(() => {})
  }
  mvc.on(EVT.QuestTmplLoaded, () => film.node.visible && !mayLoginAlone() && prepare(), waiting)
  mvc.on(EVT.LoginOut, prepare, waiting)
}

/** The packages with the drawings that the hall shows when it opens, each with its bundle. */
const HALL_PACKAGES = [
  ['hallApp', 'hallApp'],
  ['hallBase', 'hallBase'],
  ['hall', 'activities'],
  ['hall', 'aristocrat'],
  ['hall', 'banner'],
  ['hall', 'common'],
] as const

/** Reads the hall's drawings in idle time. Otherwise Firefox shows a new player the hall without them for a moment. */
async function readHallDrawings(): Promise<void> {
  for (const [bundle, name] of HALL_PACKAGES)
    keepPicturesIn(await (await loadBundle(bundle)).load(`fui/${name}`, 'package'))
}

/** Calls `keepPicture` for every picture that a package, or a part of it, names as its `src` or `url`. */
function keepPicturesIn(part: object): void {
  const { src, url, color } = part as { src?: unknown; url?: unknown; color?: string }
  for (const address of [src, url])
    if (typeof address === 'string') keepPicture({ kind: 'picture', src: address, color, fit: 'fill' })
  for (const inner of Object.values(part)) if (inner && typeof inner === 'object') keepPicturesIn(inner)
}
