import type { PrefabDef } from '../../src/platform/engine/prefab'
import { component, screen } from '../kit'

/** The prefab that opens the game. It has no screens: these stand on the UI root. */
export default {
  ...component(screen.w, screen.h),
  components: ['GameEntryComponent'],
} satisfies PrefabDef
