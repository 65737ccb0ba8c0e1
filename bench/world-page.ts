import { loadNumerals } from '../assets/kit/font'
import { mountPage } from '../src/platform/dom/page'
import { stage } from '../src/platform/engine/stage'
import { openWorld, type World } from '../tests/support/world'

/** A world that is drawn on this page, with its player in the hall. Its clock goes on only when it is told to. */
export async function hallOnPage(): Promise<World> {
  await loadNumerals()
  mountPage(stage.root, document.getElementById('stage')!)
  const world = await openWorld()
  await world.login()
  return world
}
