import { playOnce } from '../engine/audio'
import type { SoundDef } from './package'
import { findItem } from './packages'

/** All sounds of the UI, also those of buttons, are played by `playOneShot`, which other code may replace. */
export const sounds = {
  /** The volume of all sounds, 0 to 1. A button's sound is played at `volume` times `buttonVolume`. */
  volume: 1,
  buttonVolume: 1,
  /** The address of the sound for buttons that name none of their own. */
  buttonSound: '',
  playOneShot(clip: SoundDef, volumeScale = 1): void {
    playOnce(clip, volumeScale)
  },
}

/** Plays the sound with this address once. Does nothing if no package contains the sound. */
export function playSound(url: string, volumeScale = 1): void {
  const item = url ? findItem(url)?.item : null
  if (item?.type === 'sound') sounds.playOneShot(item, sounds.volume * volumeScale)
}
