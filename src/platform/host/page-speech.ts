import { clock, type TimerId } from '../base/clock'
import { type Speech, spokenLength } from '../engine/audio'
import type { SoundDef } from '../ui/package'

/**
 * If the device reports nothing about a text for this many milliseconds, the player doesn't hear the text. Browsers can
 * drop a text without an error.
 */
const PATIENCE = 2000

/** The events in which browsers let a page begin to speak. The `pointerdown` of a finger is none of them. */
const GESTURES = ['pointerup', 'keydown']

interface Text {
  words: SpeechSynthesisUtterance
  keepsPlace: boolean
}

/** Says the texts of sounds with the device's own Chinese voice, one after the other. */
export class PageSpeech implements Speech {
  /** Whether the player hears the voice, as far as the device has reported. */
  private isHeard = false
  private saying: SpeechSynthesisUtterance | null = null
  private next: Text | null = null
  private timeout: TimerId = 0

  prepare(): void {
    // Browsers load the list of voices only after the first request.
    chineseVoice()
    if (!this.isHeard) this.awaitGesture()
  }

  /**
   * Says the sound's text, or lets it wait while another text is being said. Returns false if the player may not hear the
   * voice.
   */
  say({ say, voice: pitch = 1, keepsPlace = false }: SoundDef, volume: number): boolean {
    const voice = say && chineseVoice()
    if (!voice) return false
    const words = new SpeechSynthesisUtterance(say)
    Object.assign(words, { voice, lang: voice.lang, volume: Math.min(1, volume), rate: 1.15, pitch })
    if (!this.saying) this.begin(words)
    else if (!this.next?.keepsPlace) this.next = { words, keepsPlace }
    return this.isHeard
  }

  silence(): void {
    clock.clearTimeout(this.timeout)
    const isSpeaking = this.saying !== null
    this.saying = null
    this.next = null
    if (isSpeaking) speechSynthesis.cancel()
  }

  private begin(words: SpeechSynthesisUtterance): void {
    // Browsers may still wait for the end of an earlier text, and would then never begin this one.
    if (speechSynthesis.speaking) speechSynthesis.cancel()
    this.saying = words
    words.onstart = () => {
      if (this.saying !== words) return
      this.isHeard = true
      // Some devices never report the end of a text.
      this.endWithin(2 * 1000 * spokenLength(words.text))
    }
    const end = (isHeard: boolean) => {
      if (this.saying !== words) return
      this.saying = null
      this.goOn(isHeard)
    }
    words.onend = () => end(true)
    words.onerror = () => end(false)
    this.endWithin(PATIENCE, false)
    speechSynthesis.speak(words)
  }

  private endWithin(ms: number, isHeard = true): void {
    clock.clearTimeout(this.timeout)
    this.timeout = clock.setTimeout(() => this.goOn(isHeard), ms)
  }

  /** Called when the text that is being said has ended or has taken too long. Says the text that waits. */
  private goOn(isHeard: boolean): void {
    this.isHeard = isHeard
    if (!isHeard) this.awaitGesture()
    const { next } = this
    this.silence()
    if (next) this.begin(next.words)
  }

  private awaitGesture(): void {
    for (const name of GESTURES) addEventListener(name, this.speakUp, true)
  }

  /** Speaks an empty text, because phones let a page speak only after it has once done so in such an event. */
  private readonly speakUp = (): void => {
    if (!chineseVoice()) return
    for (const name of GESTURES) removeEventListener(name, this.speakUp, true)
    if (this.isHeard) return
    // The next text must not wait for one that was dropped.
    this.silence()
    speechSynthesis.speak(new SpeechSynthesisUtterance(''))
  }
}

function chineseVoice(): SpeechSynthesisVoice | undefined {
  const chinese = globalThis.speechSynthesis?.getVoices().filter((each) => /^(zh|cmn)/i.test(each.lang)) ?? []
  return chinese.find((each) => each.localService) ?? chinese[0]
}
