/*
 * Turns the table of dress-up items into two sets of drawings: the worn ones by path, as the
 * default export, and the samples by item id. All are drawn once, on import, and both sets read
 * from the same map.
 */
import type { AssetKinds } from '../../src/platform/engine/assets'
import { component, drawing, picture } from '../kit'
import table from '../resources/appconfig/dressUp.json'
import { cardFrames, drawCardFrame, drawCardSample } from './card-frames'
import { drawHeadFrame, headFrames } from './head-frames'
import { drawTableSample, drawTableScene, tableScenes } from './table-scenes'

/** Draws a dress-up item twice: as the player wears it, and as a sample for shop and backpack. */
function draw({ name: fullName, url }: { name: string; url: string }) {
  // `head_frame/2201` gives the folder `head_frame` and the number `2201`. Head frames are found
  // by that number, cards and scenes by the name without its part in brackets.
  const [folder, number = ''] = url.split('/')
  const name = fullName.replace(/（.*/, '')
  const [frame, card, scene] = [folder === 'head_frame' && headFrames[number], cardFrames[name], tableScenes[name]]
  if (frame) {
    const src = drawHeadFrame(frame)
    return { worn: component(128, 128, { children: picture(src, { w: 128, h: 128 }) }), sample: drawing(src, 128, 128) }
  }
  if (card) return { worn: { name, src: drawCardFrame(card) }, sample: drawing(drawCardSample(card), 128, 128) }
  if (scene) return { worn: drawTableScene(scene), sample: drawing(drawTableSample(scene), 128, 96) }
  // This runs on import, so a single item without a look stops the whole module from loading.
  throw new Error(`no look for ${fullName} (${url})`)
}

const byPath = new Map<string, ReturnType<typeof draw>>()
// Items may share a path. The first one draws it, and later ones reuse that drawing.
for (const item of Object.values(table.dressUp)) if (!byPath.has(item.url)) byPath.set(item.url, draw(item))

/** The samples by the ids of their items. */
export const dressUpPictures = Object.fromEntries(
  Object.entries(table.dressUp).map(([id, { url }]) => [id, byPath.get(url)!.sample]),
)

const assets: Record<string, AssetKinds['prefab' | 'picture']> = Object.fromEntries(
  [...byPath].map(([path, { worn }]) => [path, worn]),
)

export default assets
