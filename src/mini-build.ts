/*
 * Runs for its side effects: the imports set up the shared modules first, and the statements below
 * then overwrite their hooks. The assets of `loadingMini` are imported eagerly, while the `mini*`
 * ones stay behind import functions.
 */
import './framework'
import './sdk'
import './scripts'
import { plazaCtrl } from './framework/session/plaza-ctrl'
import { LoadingMiniComp } from './hall/mini/loading-mini-comp'
import { registerScript } from './platform/engine/assets'
import { addBundledAssets } from './platform/host/bundled-assets'
import { screens } from './shell/common/screens'
import { LoadingScene } from './shell/start/loading-scene'

// Puts the mini-game's own assets, screens and activities in place of the app's.

addBundledAssets(
  import.meta.glob('/assets/loadingMini/fui/*.ts', { import: 'default', eager: true }),
  import.meta.glob('/assets/*/fui/mini*.ts', { import: 'default' }),
)

plazaCtrl.followsTeamLinks = false
LoadingScene.mount = () => LoadingMiniComp.mountToRoot(true)
// Each entry is a function, so a screen's module is imported only when the screen is asked for.
// The two relief entries share one module.
screens.HallScene = async () => (await import('./hall/mini/hall-mini-scene')).HallMiniScene
screens.ReliefMainComp = async () => (await import('./hall/mini/relief-mini-comp')).ReliefMiniComp
screens.PopupLoader = async () => (await import('./hall/mini/relief-mini-comp')).MiniPopupLoader
registerScript('activitiesScript', () => import('./activities/mini'))
