import { playOnce } from '../engine/audio'
import type { SoundDef } from './package'
import { findItem } from './packages'

/** Every sound of the UI, those of its buttons too, goes through the one player here, which can be replaced. */
export const sounds = {
  /** Holds for all sounds, `buttonVolume` for those of buttons besides. */
  volume: 1,
  buttonVolume: 1,
  /** The address of what a button sounds like that names no sound of its own. */
  buttonSound: '',
  playOneShot(clip: SoundDef, volumeScale = 1): void {
    playOnce(clip, volumeScale)
  },
}

/** Plays the sound of that address once; one that no package has is silent. */
export function playSound(url: string, volumeScale = 1): void {
  const item = url ? findItem(url)?.item : null
  if (item?.type === 'sound') sounds.playOneShot(item, sounds.volume * volumeScale)
}
