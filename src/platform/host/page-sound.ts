import { seeded } from '../base/random'
import type { SoundOptions, SoundOutput, Voice } from '../engine/audio'
import type { SoundDef, SoundNote } from '../ui/package'

const RATE = 32000

const SILENT: Voice = { setVolume() {}, stop() {} }

/** Plays notes with the browser's synthesiser and texts with its own Chinese voice. */
export function pageSound(): SoundOutput {
  if (typeof AudioContext === 'undefined') return () => SILENT
  let context: AudioContext | null = null
  const opening = openContext().then((opened) => {
    context = opened
  })
  const rendered = new WeakMap<SoundDef, Promise<AudioBuffer>>()

  // A page may sound only after the player's first touch, and is silent while the player is away.
  const follow = () => void (document.hidden ? context?.suspend() : context?.resume())?.catch(() => {})
  for (const name of ['pointerdown', 'pointerup', 'keydown']) addEventListener(name, follow, true)
  document.addEventListener('visibilitychange', follow)

  const play: SoundOutput = (clip, options) => {
    // What nobody can hear now must not all sound at once later.
    if (!options.loop && context?.state !== 'running') return SILENT
    if (!context) return voiceOf(opening.then(() => play(clip, options)))
    if (!clip.notes?.length) return speak(clip.say ?? '', options)
    const sound = rendered.get(clip) ?? render(clip.notes)
    rendered.set(clip, sound)
    return playBuffer(context, sound, options)
  }
  return play
}

/**
 * The first context waits for the browser's sound service, and the page with it, up to a second. Asking for the
 * devices starts the service as well, and the page goes on.
 */
async function openContext(): Promise<AudioContext> {
  await navigator.mediaDevices?.enumerateDevices().catch(() => {})
  return new AudioContext({ latencyHint: 'interactive' })
}

const voiceOf = (coming: Promise<Voice>): Voice => ({
  setVolume: (volume) => void coming.then((voice) => voice.setVolume(volume)),
  stop: () => void coming.then((voice) => voice.stop()),
})

function playBuffer(context: AudioContext, sound: Promise<AudioBuffer>, options: SoundOptions): Voice {
  const gain = context.createGain()
  gain.gain.value = options.volume
  gain.connect(context.destination)
  const source = context.createBufferSource()
  source.loop = options.loop
  source.connect(gain)
  source.onended = () => gain.disconnect()
  let stopped = false
  void sound.then((buffer) => {
    if (stopped) return
    source.buffer = buffer
    source.start(0, options.from)
  })
  return {
    setVolume: (volume) => gain.gain.setTargetAtTime(volume, context.currentTime, 0.02),
    stop() {
      if (!stopped && source.buffer) source.stop()
      stopped = true
    },
  }
}

function render(notes: readonly SoundNote[]): Promise<AudioBuffer> {
  const length = Math.max(...notes.map((note) => note.at + note.for))
  const context = new OfflineAudioContext(1, Math.max(1, Math.ceil(length * RATE)), RATE)
  const random = seeded(1)
  for (const note of notes) {
    const end = note.at + note.for
    const gain = context.createGain()
    gain.connect(context.destination)
    const volume = Math.max(0.0001, note.volume ?? 0.5)
    // Struck like a string, so that notes need no more than a length.
    gain.gain.setValueAtTime(0.0001, note.at)
    gain.gain.linearRampToValueAtTime(volume, note.at + Math.min(0.008, note.for / 4))
    gain.gain.exponentialRampToValueAtTime(volume / 200, end)
    const source = note.wave === 'noise' ? noise(context, note.for, random) : tone(context, note)
    source.connect(gain)
    source.start(note.at)
    source.stop(end)
  }
  return context.startRendering()
}

function tone(context: BaseAudioContext, note: SoundNote): OscillatorNode {
  const oscillator = context.createOscillator()
  oscillator.type = note.wave === 'noise' ? 'sine' : (note.wave ?? 'sine')
  oscillator.frequency.setValueAtTime(note.pitch ?? 440, note.at)
  if (note.to) oscillator.frequency.exponentialRampToValueAtTime(note.to, note.at + note.for)
  return oscillator
}

function noise(context: BaseAudioContext, seconds: number, random: () => number): AudioBufferSourceNode {
  const buffer = context.createBuffer(1, Math.max(1, Math.ceil(seconds * RATE)), RATE)
  const samples = buffer.getChannelData(0)
  for (let i = 0; i < samples.length; i++) samples[i] = random() * 2 - 1
  const source = context.createBufferSource()
  source.buffer = buffer
  return source
}

function speak(text: string, { volume }: SoundOptions): Voice {
  if (!text || typeof speechSynthesis === 'undefined') return SILENT
  const chinese = speechSynthesis.getVoices().filter((each) => /^(zh|cmn)/i.test(each.lang))
  const voice = chinese.find((each) => each.localService) ?? chinese[0]
  if (!voice) return SILENT
  const words = new SpeechSynthesisUtterance(text)
  words.voice = voice
  words.lang = voice.lang
  words.volume = Math.min(1, volume)
  words.rate = 1.15
  // The table doesn't wait: what is still to be said is out of date.
  if (speechSynthesis.pending) speechSynthesis.cancel()
  speechSynthesis.speak(words)
  return { setVolume() {}, stop: () => speechSynthesis.cancel() }
}
