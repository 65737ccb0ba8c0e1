import type { Rect } from '../../src/platform/base/geometry'

/** What the command has to know to take a picture. */
export interface Shot {
  /** The part of the window that the picture shows. Without it the picture shows the whole window. */
  area?: Rect
  faults: string[]
}

/** What a page of the gallery offers to the command that takes pictures. */
export interface Subject {
  /** The names of all components in a package, or of all scenes in a file. */
  list(group: string): Promise<string[]>
  prepare(group: string, name: string, pages?: string): Promise<Shot>
}
