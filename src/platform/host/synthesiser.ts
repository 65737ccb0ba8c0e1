import { seeded } from '../base/random'
import type { SoundNote } from '../ui/package'

/** The number of samples for each second of sound. */
export const RATE = 24000

/** The share of a note's volume that is left at its end. */
const TAIL = 1 / 30
/** Seconds in which the rest of the volume fades out at a note's end, so that no click is heard. */
const RELEASE = 0.004

/** Returns the next sample of a wave. `turns` is the current pitch, in periods for each sample. */
type Source = (turns: number) => number

function sine(): Source {
  let phase = 0
  return (turns) => {
    phase += turns
    return Math.sin(2 * Math.PI * phase)
  }
}

/**
 * Noise, for sounds such as paper, a drum or wind. If the note has a pitch, only frequencies around this pitch are
 * heard.
 */
function noise(note: SoundNote, random: () => number): Source {
  if (!note.pitch) return () => random() * 2 - 1
  let low = 0
  let band = 0
  return (turns) => {
    const tuning = 2 * Math.sin(Math.PI * Math.min(turns, 1 / 6))
    low += tuning * band
    band += tuning * (random() * 2 - 1 - low - band)
    return band
  }
}

/** A plucked string: one period of a wave, played over and over and smoothed a little each time. */
function string(note: SoundNote): Source {
  const size = Math.max(4, Math.floor(RATE / (note.pitch ?? 440)))
  const drawnAt = size / 5
  const loop = Float32Array.from({ length: size }, (_, at) =>
    at < drawnAt ? at / drawnAt : (size - at) / (size - drawnAt),
  )
  for (let pass = 0; pass < 4; pass++)
    for (let at = 0; at < size; at++) loop[at]! += 0.45 * (loop.at(at - 1)! - loop[at]!)
  const mean = loop.reduce((sum, value) => sum + value) / size
  for (let at = 0; at < size; at++) loop[at]! -= mean

  let place = 0
  let between = 0
  return (turns) => {
    // Counts half a sample less than `size` for each period, because the smoothing below moves the wave on by half a
    // sample. Otherwise the tone would be too high.
    for (between += turns * (size - 0.5); between >= 1; between--) {
      const next = (place + 1) % size
      loop[place] = ((loop[place]! + loop[next]!) / 2) * 0.9988
      place = next
    }
    return loop[place]! + (loop[(place + 1) % size]! - loop[place]!) * between
  }
}

/**
 * Computes the samples of notes. `loopLength`, in seconds, makes the sound a loop. Notes that still sound at the loop's
 * end then go on at its beginning.
 */
export function synthesise(notes: readonly SoundNote[], loopLength?: number): Float32Array<ArrayBuffer> {
  const seconds = loopLength ?? Math.max(0, ...notes.map((note) => note.at + note.for))
  const samples = new Float32Array(Math.max(1, Math.ceil(seconds * RATE)))
  const random = seeded(1)
  for (const note of notes) {
    const { pitch = 440, to = pitch, attack = 0.002 } = note
    const next = note.wave === 'noise' ? noise(note, random) : note.wave === 'string' ? string(note) : sine()
    const start = Math.floor(note.at * RATE)
    const count = Math.floor(note.for * RATE)
    const slide = (to / pitch) ** (1 / count)
    const decay = TAIL ** (1 / count)
    let turns = pitch / RATE
    let volume = note.volume ?? 0.5
    for (let at = 0; at < count; at++) {
      const edge = Math.min(1, (at + 1) / (attack * RATE), (count - at) / (RELEASE * RATE))
      samples[(start + at) % samples.length]! += next(turns) * volume * edge
      turns *= slide
      volume *= decay
    }
  }
  return samples
}
