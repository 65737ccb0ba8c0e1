import { clock, type TimerId } from '../base/clock'
import type { SoundDef } from '../ui/package'
import { Component } from './component'

/** A sound that is being played. */
export interface Voice {
  setVolume(volume: number): void
  stop(): void
}

export interface SoundOptions {
  /** 0 to 1. */
  volume: number
  loop: boolean
  /** How many seconds of the sound are skipped at its beginning. */
  from: number
}

export type SoundOutput = (clip: SoundDef, options: SoundOptions) => Voice

let output: SoundOutput = () => ({ setVolume() {}, stop() {} })
let lastPlayed = new WeakMap<SoundDef, number>()

export function useSoundOutput(next: SoundOutput): void {
  output = next
  lastPlayed = new WeakMap()
}

/** The device's own voice, which says the texts of sounds. */
export interface Speech {
  /**
   * Called when the player enters a place where texts are said. The device isn't asked for its voices earlier, because
   * Firefox shows a warning over the page if there are none.
   */
  prepare(): void
  /** Ends the text that is being said, and drops the one that waits. */
  silence(): void
}

export let speech: Speech = { prepare() {}, silence() {} }

export function useSpeech(next: Speech): void {
  speech = next
}

/**
 * For this many milliseconds after a sound has begun, the same sound isn't played again, because the player would only
 * hear one louder sound.
 */
const AT_ONCE = 80

/** Plays a sound once. Other sounds go on. */
export function playOnce(clip: SoundDef, volume = 1): void {
  if (volume <= 0 || clock.now() - (lastPlayed.get(clip) ?? -Infinity) < AT_ONCE) return
  lastPlayed.set(clip, clock.now())
  output(clip, { volume, loop: false, from: 0 })
}

/** About how many seconds it takes to say a text. */
export const spokenLength = (text: string): number => 0.3 + text.length * 0.25

/** The length of a sound in seconds. */
export const soundLength = (clip: SoundDef): number =>
  Math.max(
    0,
    ...(clip.notes ?? []).map((note) => note.at + note.for),
    ...(clip.loops ?? []).map((loop) => loop.length),
  ) || spokenLength(clip.say ?? '')

/**
 * Plays one sound at a time. The end of a sound is timed by `clock`, so that the sound also ends on a device that can't
 * play sounds.
 */
export class AudioPlayer extends Component {
  override name = 'AudioPlayer'
  loop = false

  private sound: SoundDef | null = null
  private loudness = 1
  private voice: Voice | null = null
  /** The time on `clock` at which the sound would have begun if it had never been paused. */
  private begun = 0
  private position = 0
  private end: TimerId = 0

  get clip(): SoundDef | null {
    return this.sound
  }
  set clip(clip: SoundDef | null) {
    this.stop()
    this.sound = clip
  }

  get volume(): number {
    return this.loudness
  }
  set volume(volume: number) {
    this.loudness = volume
    this.voice?.setVolume(volume)
  }

  get playing(): boolean {
    return this.voice !== null
  }

  /** The place in the sound that is being played, in seconds from its beginning. */
  get currentTime(): number {
    if (!this.sound || !this.voice) return this.position
    const passed = (clock.now() - this.begun) / 1000
    return this.loop ? passed % soundLength(this.sound) : passed
  }

  /** Plays the sound from where it was paused, or from the beginning. */
  play(): void {
    if (!this.sound || this.voice) return
    this.begun = clock.now() - this.position * 1000
    this.voice = output(this.sound, { volume: this.loudness, loop: this.loop, from: this.position })
    if (!this.loop) this.end = clock.setTimeout(() => this.stop(), (soundLength(this.sound) - this.position) * 1000)
  }

  pause(): void {
    this.position = this.currentTime
    this.silence()
  }

  stop(): void {
    this.position = 0
    this.silence()
  }

  override onDestroy(): void {
    this.stop()
  }

  private silence(): void {
    clock.clearTimeout(this.end)
    this.voice?.stop()
    this.voice = null
  }
}
