import { seeded } from '../base/random'
import type { SoundOptions, SoundOutput, Voice } from '../engine/audio'
import type { SoundDef, SoundNote } from '../ui/package'

const RATE = 32000

/** Plays notes with the browser's synthesiser and texts with its own Chinese voice. */
export function pageSound(): SoundOutput {
  if (typeof AudioContext === 'undefined') return () => ({ setVolume() {}, stop() {} })
  const context = new AudioContext({ latencyHint: 'interactive' })
  const rendered = new WeakMap<SoundDef, Promise<AudioBuffer>>()

  // A page may sound only after the player's first touch, and is silent while the player is away.
  const follow = () => void (document.hidden ? context.suspend() : context.resume()).catch(() => {})
  for (const name of ['pointerdown', 'pointerup', 'keydown']) addEventListener(name, follow, true)
  document.addEventListener('visibilitychange', follow)

  return (clip, options) => {
    // What nobody can hear now must not all sound at once later.
    if (!options.loop && context.state !== 'running') return { setVolume() {}, stop() {} }
    if (!clip.notes?.length) return speak(clip.say ?? '', options)
    const sound = rendered.get(clip) ?? render(clip.notes)
    rendered.set(clip, sound)
    return playBuffer(context, sound, options)
  }
}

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
  const silent = { setVolume() {}, stop() {} }
  if (!text || typeof speechSynthesis === 'undefined') return silent
  const chinese = speechSynthesis.getVoices().filter((each) => /^(zh|cmn)/i.test(each.lang))
  const voice = chinese.find((each) => each.localService) ?? chinese[0]
  if (!voice) return silent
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
