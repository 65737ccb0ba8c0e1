/*
 * Reads the query and decides what the page becomes: with `bare`, a subject that the picture
 * command drives through `window.gallery`, otherwise a menu with a scene or a component.
 * `./scenes` and `./packages` are imported only when chosen, because importing `./scenes` already
 * opens the app's world.
 */
import { loadNumerals } from '../../assets/kit/font'
import { addLink, addSection, showFaults } from './menu'
import type { Subject } from './shot'

/**
 * gallery.html?scene=login/phone                                         the app, brought to a scene
 * gallery.html?package=common&component=AlertComp&pages=c_state:two      a component without its class
 * gallery.html?bare=scenes, ?bare=packages                               for the command that takes pictures
 */
const query = new URLSearchParams(location.search)

/**
 * Only the paths are used, so no scene file is loaded here. "/tests/scenes/login.ts" becomes
 * "login".
 */
const sceneFiles = Object.keys(import.meta.glob(['/tests/scenes/*.ts', '!**/scene.ts'])).map((path) =>
  path.slice('/tests/scenes/'.length, -'.ts'.length),
)

async function openBare(subject: string): Promise<Subject & { groups: string[] }> {
  document.body.className = 'bare'
  await loadNumerals()
  if (subject === 'scenes') return { ...(await import('./scenes')), groups: sceneFiles }
  return (await import('./packages')).openForPictures()
}

async function openForUse(): Promise<void> {
  await loadNumerals()
  const [file, name] = query.get('scene')?.split('/') ?? []
  const scenes = addSection('Scenes', true)
  for (const each of sceneFiles) addLink(scenes, each, { scene: each }, each === file)
  if (!file) return (await import('./packages')).use(query)
  addLink(scenes.parentElement!, 'Packages', {}, false)
  return (await import('./scenes')).use(file, name)
}

const bare = query.get('bare')
// Holds the promise, not its result, so the command can await it and receives a failed start as an
// error.
if (bare) Object.assign(window, { gallery: openBare(bare) })
else openForUse().catch((error) => showFaults([String(error)]))
