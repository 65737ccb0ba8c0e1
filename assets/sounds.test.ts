import { expect, test } from 'vitest'
import { RATE, synthesise } from '../src/platform/host/synthesiser'
import type { SoundDef } from '../src/platform/ui/package'

/** How loud each kind of sound is meant to be, in LUFS. What is 10 higher sounds twice as loud. */
const LEVELS: [kind: string, level: number, names: RegExp][] = [
  ['music at the table', -35, /^game_bg$/],
  ['music in the hall', -32, /^bgm$/],
  ['a touch', -31, /^(fui_click|select)$/],
  ['a pass without a voice', -27.5, /^[mf]_buyao_/],
  ['cards and coins', -26.5, /^(outcard|sendcards|shuffle|straight|jiefeng|come|addCurrency|vip_add)$/],
  ['a call or a phrase without a voice', -25, /^[mf]_(\d+|p\d+|\w*jiabei|guanshang_\d|littlecard)$/],
  ['runs and the like', -24.5, /^[mf]_(shunzi|liandui|sandaier|gangban)$/],
  ['events, rewards, the clock', -24, /^(clock|suijilaizi|scroe_add|rankmark|rewardPop|vip_lvup)$/],
  ['what players throw', -23.5, /^effect_/],
  ['the beginning and the result', -21.5, /^(ready|win|lost)$/],
  ['bombs', -18.5, /^(bomb_\d|[mf]_(zhadan|tonghuashun|tianwang).*)$/],
]
/** How far a sound may be from the level of its kind. */
const SPREAD = 3
/** A phone plays little below 500 Hz. What is left there of any sound must be louder than this. */
const ON_A_PHONE = -42

/** The volume of music, unless the player's settings name another. */
const MUSIC_VOLUME = 0.4
/** The limiter of the page makes every sound louder by this. */
const LIMITER = 2.85

/** Filters for `RATE`. Their numbers weigh the last three samples and the last two results. */
type Filter = [number, number, number, number, number]
/** Weighs low and high sounds as the ear does, by ITU-R BS.1770. */
const EAR: Filter[] = [
  [1.4879, -2.246205, 0.904909, 1.390235, -0.536838],
  [1, -2, 1, 1.980144, -0.980243],
]
const PHONE: Filter = [0.911587, -1.823173, 0.911587, 1.815341, -0.831006]

function filtered(wave: Float64Array, [a, b, c, d, e]: Filter): Float64Array {
  const result = new Float64Array(wave.length)
  for (let at = 2; at < wave.length; at++)
    result[at] = a * wave[at]! + b * wave[at - 1]! + c * wave[at - 2]! + d * result[at - 1]! + e * result[at - 2]!
  return result
}

/** The power of the loudest part with this many samples. */
function power(wave: Float64Array, span: number): number {
  let now = 0
  let most = 0
  for (let at = 0; at < wave.length; at++) {
    now += wave[at]! ** 2 - (at < span ? 0 : wave[at - span]! ** 2)
    most = Math.max(most, now)
  }
  return most / span
}

/** The loudness of a sound's loudest 0.4 seconds, or of all music, for the ear and on a phone. */
function levels({ notes, unsaid, loops }: SoundDef): number[] {
  const tracks = loops ?? [{ notes: notes ?? unsaid!, length: undefined }]
  const heard = tracks.map((track) => EAR.reduce(filtered, Float64Array.from(synthesise(track.notes, track.length))))
  const gain = LIMITER - 0.691 + (loops ? 20 * Math.log10(MUSIC_VOLUME) : 0)
  return [heard, heard.map((wave) => filtered(wave, PHONE))].map((waves) => {
    const all = waves.reduce((sum, wave) => sum + power(wave, loops ? wave.length : 0.4 * RATE), 0)
    return gain + 10 * Math.log10(all)
  })
}

const tables = import.meta.glob<Record<string, SoundDef>>('/assets/*/sounds.json', { import: 'default', eager: true })

test('every sound is as loud as its kind is meant to be, also on a phone', () => {
  const sounds = Object.values(tables).flatMap((table) => Object.entries(table))
  const faults = sounds.flatMap(([name, sound]) => {
    const [kind = 'of no kind', meant = 0] = LEVELS.find(([, , names]) => names.test(name)) ?? []
    const [level = 0, onPhone = 0] = levels(sound)
    const isRight = Math.abs(level - meant) <= SPREAD && onPhone > ON_A_PHONE
    return isRight ? [] : `${name} (${kind}): ${level.toFixed(1)}, on a phone ${onPhone.toFixed(1)}`
  })
  expect(faults).toEqual([])
}, 30_000)
