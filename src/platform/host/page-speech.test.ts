/*
 * Plays out calls on an imitation of the browser's speech and checks two lists: the texts that the
 * device said to their end, and the calls for which `say` returned false. `installSpeech` puts the
 * imitation in place of the globals. Its timers run on the app's clock, so the hand clock must be
 * in use before the first step.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { clock, useClock } from '../base/clock'
import { HandClock } from '../base/hand-clock'
import type { SoundDef } from '../ui/package'
import { PageSpeech } from './page-speech'

afterEach(() => vi.unstubAllGlobals())

interface Device {
  /** Speaks only after the page has spoken during a gesture. */
  isShy?: boolean
  reportsEnd?: boolean
}

/** Replaces the browser's speech. `heard` has the texts that were said to their end. */
function installSpeech({ isShy = false, reportsEnd = true }: Device) {
  const hands = new EventTarget()
  const heard: string[] = []
  let isGesture = false
  let isOpen = !isShy
  let queue: SpeechSynthesisUtterance[] = []
  const sayFirst = () => {
    const words = queue[0]
    // A timer for words that have since been cancelled must do nothing, so it acts only while
    // those words are still first in the queue.
    const during = (act: () => void) => () => words === queue[0] && act()
    const end = () => {
      if (words?.text) heard.push(words.text)
      // Without a reported end the words stay first, so `speaking` stays true and later words
      // don't begin until `cancel` empties the queue.
      if (!reportsEnd) return
      queue.shift()
      words?.onend?.({} as SpeechSynthesisEvent)
    }
    clock.setTimeout(
      during(() => words?.onstart?.({} as SpeechSynthesisEvent)),
      100,
    )
    // A single character ends at 300, and the phrase of twelve at 100 + 200 * 12 = 2500.
    clock.setTimeout(during(end), 100 + 200 * (words?.text.length ?? 0))
  }
  const speechSynthesis = {
    getVoices: vi.fn(() => [{ lang: 'zh-CN' }]),
    speak(words: SpeechSynthesisUtterance) {
      // Words spoken during a gesture open the device for good. Words before that are dropped
      // without an event.
      isOpen ||= isGesture
      if (isOpen && queue.push(words) === 1) sayFirst()
    },
    cancel() {
      queue = []
    },
    get speaking() {
      return queue.length > 0
    },
  }
  const touch = () => {
    isGesture = true
    // Listeners run inside `dispatchEvent`, so whatever they speak at once falls within the
    // gesture.
    hands.dispatchEvent(new Event('pointerup'))
    isGesture = false
  }
  class Utterance {
    constructor(readonly text: string) {}
  }
  vi.stubGlobal('speechSynthesis', speechSynthesis)
  vi.stubGlobal('SpeechSynthesisUtterance', Utterance)
  vi.stubGlobal('addEventListener', hands.addEventListener.bind(hands))
  vi.stubGlobal('removeEventListener', hands.removeEventListener.bind(hands))
  return { heard, touch, speechSynthesis }
}

const call = (say: string): SoundDef => ({ type: 'sound', say })
const [five, eight, ten] = [call('五'), call('八'), call('十')]
const long = '快'.repeat(12)
const phrase: SoundDef = { ...call(long), keepsPlace: true }

type Step = SoundDef | number | 'touch' | 'silence'

// A text can be in both lists: in the first row `say` returns false for the phrase, yet the device
// says it. 五 is in neither, because 八 takes its place while the phrase runs until 2500.
test.each<[string, Device, Step[], heard: string, replaced: string]>([
  ['the newest call waits until a phrase has been said', {}, [phrase, 500, five, 100, eight], `${long} 八`, long],
  ['a phrase that waits keeps its place', {}, [five, 100, phrase, 100, eight], `五 ${long}`, '五'],
  ['nothing more is said after the sound was switched off', {}, [phrase, 500, five, 'silence'], '', long],
  ['a device never reports an end', { reportsEnd: false }, [five, 100, eight], '五 八', '五'],
  ['a phone waits for a touch', { isShy: true }, [five, 500, 'touch', eight, 1000, ten], '八 十', '五 八'],
  ['a phone is never touched', { isShy: true }, [five, 500, eight, 2500, ten], '', '五 八 十'],
])('%s', async (_case, device, steps, expected, expectedReplaced) => {
  const hand = new HandClock()
  useClock(hand)
  const { heard, touch, speechSynthesis } = installSpeech(device)
  const speech = new PageSpeech()
  speech.silence()
  expect(speechSynthesis.getVoices).not.toHaveBeenCalled()
  speech.prepare()
  const replaced: string[] = []
  for (const step of steps) {
    if (typeof step === 'number') await hand.run(step)
    else if (step === 'touch') touch()
    else if (step === 'silence') speech.silence()
    else if (!speech.say(step, 1)) replaced.push(step.say!)
  }
  await hand.run(10_000)
  expect([heard.join(' '), replaced.join(' ')]).toEqual([expected, expectedReplaced])
})
