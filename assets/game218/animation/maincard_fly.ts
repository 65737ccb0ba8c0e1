import type { PrefabDef } from '../../../src/platform/engine/prefab'
import { levelFace } from '../screens/panels-level'

/** The level's card on its way to the top bar. */
export default levelFace satisfies PrefabDef
