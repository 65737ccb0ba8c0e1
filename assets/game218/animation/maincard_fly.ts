import type { PrefabDef } from '../../../src/platform/engine/prefab'
import { levelFace } from '../screens/panels-level'

/** The card that shows the level of the hand, while it flies into the top bar. */
export default levelFace satisfies PrefabDef
