import type { SoundDef } from '../../src/platform/ui/package'

/** The items of a package, from a table of sounds by name. */
export const soundItems = (table: Record<string, object>): Record<string, SoundDef> =>
  Object.fromEntries(Object.entries(table).map(([name, sound]) => [name, { ...sound, type: 'sound' }]))
