/*
 * Describes the background picture for the login or the hall and puts it on a node. If the node
 * has an AdapterSize, its `keep` is set for that picture before `adapt` runs.
 */
import { scenery } from '../../../assets/kit/tokens'
import type { Node } from '../../platform/engine/node'
import type { Picture } from '../../platform/engine/pictures'
import { AdapterSize } from './adapter-size'

type Name = 'login' | 'hall'

export const landscape = (name: Name): Picture => ({ kind: 'picture', src: `kit/art/scene/${name}.svg`, fit: 'cover' })

/** Shows the landscape that lies behind all screens. */
export function showLandscape(background: Node, name: Name): void {
  background.visual = landscape(name)
  background.visible = true
  const adapter = background.getComponent(AdapterSize)
  if (!adapter) return
  adapter.keep = scenery.moon[name]
  adapter.adapt()
}
