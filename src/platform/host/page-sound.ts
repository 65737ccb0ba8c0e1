import { type SoundOptions, type SoundOutput, useSpeech, type Voice } from '../engine/audio'
import type { SoundNote } from '../ui/package'
import { PageSpeech } from './page-speech'
import { RATE } from './synthesiser'

const SILENT: Voice = { setVolume() {}, stop() {} }

/** The echo that is added to every sound: a short fading noise. */
const ROOM: SoundNote[] = [{ at: 0.012, for: 0.7, pitch: 1100, to: 350, wave: 'noise', volume: 0.008 }]

/** Seconds in which a sound fades out when it is stopped, so that no click is heard. */
const FADE = 0.025

/** Plays notes with the synthesiser, and lets the device say texts. */
export function pageSound(): SoundOutput {
  if (typeof AudioContext === 'undefined') return () => SILENT
  const speech = new PageSpeech()
  useSpeech(speech)
  let studio: Studio | null = null
  const opening = openContext().then((context) => {
    studio = new Studio(context)
    follow()
  })

  // Switches the sound on at the player's first touch or key, because browsers forbid earlier sounds. Switches the
  // sound off while the page is hidden.
  function follow(): void {
    if (document.hidden) {
      speech.silence()
      studio?.context.suspend().catch(() => {})
    } else if (navigator.userActivation?.hasBeenActive ?? true) studio?.context.resume().catch(() => {})
  }
  for (const name of ['pointerdown', 'pointerup', 'keydown']) addEventListener(name, follow, true)
  document.addEventListener('visibilitychange', follow)

  const play: SoundOutput = (clip, options) => {
    // Drops a sound that can't be heard now. Otherwise all such sounds would begin together when the page may play
    // again.
    if (!options.loop && (document.hidden || studio?.context.state !== 'running')) return SILENT
    if (!studio) return voiceOf(opening.then(() => play(clip, options)))
    const isHeard = speech.say(clip, options.volume)
    const notes = clip.notes ?? (isHeard ? undefined : clip.unsaid)
    return studio.play(clip.loops ?? (notes ? [{ notes }] : []), options)
  }
  return play
}

/**
 * Asks for the audio devices first, because this starts the browser's sound service without blocking the page.
 * Otherwise the first `AudioContext` would block the page for up to a second.
 */
async function openContext(): Promise<AudioContext> {
  await navigator.mediaDevices?.enumerateDevices().catch(() => {})
  return new AudioContext({ latencyHint: 'interactive', sampleRate: RATE })
}

const voiceOf = (coming: Promise<Voice>): Voice => ({
  setVolume: (volume) => void coming.then((voice) => voice.setVolume(volume)),
  stop: () => void coming.then((voice) => voice.stop()),
})

interface Track {
  notes: SoundNote[]
  length?: number
}

/** Plays notes, adds the echo, and limits the volume when many sounds come together. */
class Studio {
  private readonly input: AudioNode
  private readonly worker = new Worker(new URL('./synthesiser-worker.ts', import.meta.url), { type: 'module' })
  private readonly waiting: ((samples: Float32Array<ArrayBuffer>) => void)[] = []
  private readonly buffers = new WeakMap<SoundNote[], Promise<AudioBuffer>>()

  constructor(readonly context: AudioContext) {
    this.worker.onmessage = ({ data }) => this.waiting.shift()?.(data)
    const ceiling = new DynamicsCompressorNode(context, { threshold: -5, knee: 0, ratio: 20, attack: 0.001 })
    ceiling.connect(context.destination)
    this.input = context.createGain()
    this.input.connect(ceiling)
    void this.render({ notes: ROOM }).then((buffer) =>
      this.input.connect(new ConvolverNode(context, { buffer, disableNormalization: true })).connect(ceiling),
    )
  }

  play(tracks: Track[], { volume, loop, from }: SoundOptions): Voice {
    const { context } = this
    const gain = new GainNode(context, { gain: volume })
    let sources: AudioBufferSourceNode[] = []
    let isStopped = false
    void Promise.all(tracks.map((track) => this.render(track))).then((buffers) => {
      if (isStopped) return
      // The tracks of music begin a little later, because the browser may not get to all of them at once.
      const start = context.currentTime + (buffers.length > 1 ? 0.1 : 0)
      let playing = buffers.length
      sources = buffers.map((buffer) => {
        const source = new AudioBufferSourceNode(context, { buffer, loop })
        source.connect(gain).connect(this.input)
        source.onended = () => --playing || gain.disconnect()
        source.start(start, loop ? from % buffer.duration : from)
        return source
      })
    })
    return {
      setVolume: (next) => gain.gain.setTargetAtTime(next, context.currentTime, 0.02),
      stop() {
        isStopped = true
        gain.gain.setTargetAtTime(0, context.currentTime, FADE / 5)
        for (const source of sources) source.stop(context.currentTime + FADE)
      },
    }
  }

  private render({ notes, length }: Track): Promise<AudioBuffer> {
    const known = this.buffers.get(notes)
    if (known) return known
    this.worker.postMessage({ notes, length })
    const buffer = new Promise<Float32Array<ArrayBuffer>>((done) => this.waiting.push(done)).then((samples) => {
      const made = this.context.createBuffer(1, samples.length, RATE)
      made.copyToChannel(samples, 0)
      return made
    })
    this.buffers.set(notes, buffer)
    return buffer
  }
}
