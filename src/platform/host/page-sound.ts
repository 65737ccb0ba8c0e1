import type { SoundOptions, SoundOutput, Voice } from '../engine/audio'
import type { SoundDef, SoundNote } from '../ui/package'
import { RATE } from './synthesiser'

const SILENT: Voice = { setVolume() {}, stop() {} }

/** The echo that is added to every sound: a short fading noise. */
const ROOM: SoundNote[] = [{ at: 0.012, for: 0.7, pitch: 1100, to: 350, wave: 'noise', volume: 0.008 }]

/** Plays notes with the synthesiser, and speaks texts with the device's own Chinese voice. */
export function pageSound(): SoundOutput {
  if (typeof AudioContext === 'undefined') return () => SILENT
  let studio: Studio | null = null
  const opening = openContext().then((context) => {
    studio = new Studio(context)
    follow()
  })
  // Asks for the voices now, because browsers load the list of voices only after the first request.
  chineseVoice()

  // Switches the sound on at the player's first touch or key, because browsers forbid earlier sounds. Switches the
  // sound off while the page is hidden.
  function follow(): void {
    if (document.hidden) {
      globalThis.speechSynthesis?.cancel()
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
    const words = speak(clip, options)
    const notes = clip.notes ?? (words ? undefined : clip.unsaid)
    const tracks = clip.loops ?? (notes ? [{ notes }] : [])
    return together([words ?? SILENT, ...tracks.map((track) => studio!.play(track, options))])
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

const together = (voices: Voice[]): Voice => ({
  setVolume(volume) {
    for (const voice of voices) voice.setVolume(volume)
  },
  stop() {
    for (const voice of voices) voice.stop()
  },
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

  play(track: Track, { volume, loop, from }: SoundOptions): Voice {
    const { context } = this
    const gain = new GainNode(context, { gain: volume })
    const source = new AudioBufferSourceNode(context, { loop })
    source.connect(gain).connect(this.input)
    source.onended = () => gain.disconnect()
    let stopped = false
    void this.render(track).then((buffer) => {
      if (stopped) return gain.disconnect()
      source.buffer = buffer
      source.start(0, loop ? from % buffer.duration : from)
    })
    return {
      setVolume: (next) => gain.gain.setTargetAtTime(next, context.currentTime, 0.02),
      stop() {
        if (!stopped && source.buffer) source.stop()
        stopped = true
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

function chineseVoice(): SpeechSynthesisVoice | undefined {
  const chinese = globalThis.speechSynthesis?.getVoices().filter((each) => /^(zh|cmn)/i.test(each.lang)) ?? []
  return chinese.find((each) => each.localService) ?? chinese[0]
}

/** Speaks the sound's text. Null if the sound has no text or the device has no Chinese voice. */
function speak({ say, voice: pitch = 1 }: SoundDef, { volume }: SoundOptions): Voice | null {
  const voice = say && chineseVoice()
  if (!voice) return null
  const words = new SpeechSynthesisUtterance(say)
  Object.assign(words, { voice, lang: voice.lang, volume: Math.min(1, volume), rate: 1.15, pitch })
  // Drops texts that still wait to be spoken, because the game has gone on since.
  if (speechSynthesis.pending) speechSynthesis.cancel()
  speechSynthesis.speak(words)
  return { setVolume() {}, stop: () => speechSynthesis.cancel() }
}
