import type { Rect } from '../../src/platform/base/geometry'

/** What the command has to know to take a picture. */
export interface Shot {
  /** The part of the window that is meant; all of it by default. */
  area?: Rect
  faults: string[]
}

/** What a page of the gallery does for the command. */
export interface Subject {
  /** All that can be shown of a package or a file of scenes. */
  list(group: string): Promise<string[]>
  prepare(group: string, name: string, pages?: string): Promise<Shot>
}
