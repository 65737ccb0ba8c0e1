import type { Node } from '../../src/platform/engine/node'
import { pictureSize } from '../../src/platform/engine/pictures'
import { stage } from '../../src/platform/engine/stage'

/** The addresses of all pictures that visible nodes show. */
function pictureSources(node: Node, found = new Set<string>()): Set<string> {
  const { visual } = node
  if (visual?.kind === 'picture') found.add(visual.src)
  if (visual?.kind === 'box' && visual.style.edge) found.add(visual.style.edge.src)
  for (const child of node.children) if (child.visible) pictureSources(child, found)
  return found
}

/** Waits until the page shows all pictures on stage. Gives an error for each that is missing. */
export async function awaitPictures(): Promise<string[]> {
  const sources = [...pictureSources(stage.root)].filter((src) => src)
  const sizes = await Promise.all(sources.map(pictureSize))
  await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))
  return sources.filter((_, i) => !sizes[i]).map((src) => `no picture ${src.slice(0, 100)}`)
}
