import type { World } from '../support/world'

/**
 * Brings the app to what is to be seen, from the hall of a player who has just logged in. The picture is taken
 * when what was opened has come to rest; a scene that answers 'now' has it taken at once, as in mid-flight.
 */
export interface Scene {
  (world: World): unknown
  isBeforeLogin?: boolean
}

export type Scenes = Record<string, Scene>

/** A scene that begins when the app is opened, with no time passed. */
export const beforeLogin = (scene: Scene): Scene => Object.assign(scene, { isBeforeLogin: true })
