import type { PrefabDef } from '../../src/platform/engine/prefab'
import { component, screen } from '../kit'

/** The prefab that starts the game. It shows nothing itself, because the game's screens are children of the UI root. */
export default {
  ...component(screen.w, screen.h),
  components: ['GameEntryComponent'],
} satisfies PrefabDef
