import { scenery } from '../../../assets/kit/tokens'
import type { Node } from '../../platform/engine/node'
import { AdapterSize } from './adapter-size'

/** What stands behind all screens. */
export function showLandscape(background: Node, name: 'login' | 'hall'): void {
  background.visual = { kind: 'picture', src: `kit/art/scene/${name}.svg`, fit: 'cover' }
  background.visible = true
  const adapter = background.getComponent(AdapterSize)
  if (!adapter) return
  adapter.keep = scenery.moon[name]
  adapter.adapt()
}
