import type { PrefabDef } from '../../src/platform/engine/prefab'
import { component, screen } from '../kit'

/** What opens the game. Its screens stand on the UI root. */
export default {
  ...component(screen.w, screen.h),
  components: ['GameEntryComponent'],
} satisfies PrefabDef
