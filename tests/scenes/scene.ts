import type { World } from '../support/world'

/**
 * Brings the app to what the picture is to show, from the hall of a player who has just logged in. The picture is taken
 * when everything has come to rest, or at once if the scene returns 'now', as for an animation.
 */
export interface Scene {
  (world: World): unknown
  isBeforeLogin?: boolean
}

export type Scenes = Record<string, Scene>

/** A scene that begins when the app is opened, with no time passed. */
export const beforeLogin = (scene: Scene): Scene => Object.assign(scene, { isBeforeLogin: true })
