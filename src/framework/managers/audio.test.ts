/*
 * Runs `Audio` on a memory host with two sound packages and a fake sound output. The output writes
 * each start and volume change to `heard` and keeps the names of unfinished sounds in `voices`, so
 * the tests can tell what was begun from what still plays. Each test gets a new `Audio`, after the
 * previous one has been reset.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { type SoundOptions, useSoundOutput } from '../../platform/engine/audio'
import { installMemoryHost, type MemoryHost } from '../../platform/host/memory'
import type { PackageDef, SoundDef } from '../../platform/ui/package'
import { addPackage, removePackage } from '../../platform/ui/packages'
import { playSound, sounds } from '../../platform/ui/sounds'
import { BRIDGE_EVENT_PLATFORM_AUDIO_INTERRUPTION_END } from '../../sdk/core/bridge-events'
import { AudioType } from '../core/define'
import { Audio } from './audio'

const sound = (say: string): SoundDef => ({ type: 'sound', say })
const common: PackageDef = { name: 'common', items: { bgm: sound('bgm'), tap: sound('tap') } }
const game: PackageDef = { name: 'gSound', items: { card: sound('card'), clock: sound('clock') } }

let host: MemoryHost
let audio: Audio
/** The sounds that were begun or whose volume was changed, each with its volume. */
let heard: [name: string, volume: number][]
/** The names of the sounds that are playing. */
let voices: Set<string>

async function start(): Promise<Audio> {
  // The package set last is searched first, so 'gSound' comes before 'common'. Neither is loaded
  // until a sound is played or preloaded.
  const next = new Audio()
  await next.init()
  next.setAudioPackage('common', { bundle: 'hall', path: 'fui/common' })
  next.setAudioPackage('gSound', { bundle: 'game', path: 'fui/gSound' })
  return next
}

beforeEach(async () => {
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  host = await installMemoryHost({ assets: { 'hall/fui/common.ts': common, 'game/fui/gSound.ts': game } })
  heard = []
  voices = new Set()
  useSoundOutput((clip: SoundDef, { volume }: SoundOptions) => {
    const name = clip.say!
    heard.push([name, volume])
    voices.add(name)
    return { setVolume: (next) => heard.push([name, next]), stop: () => voices.delete(name) }
  })
  // Takes the previous test's listeners off the bus and releases its packages. In the first test
  // there is nothing to reset.
  audio?.reset()
  audio = await start()
})

test('plays from whatever package has the sound', async () => {
  await audio.playMusic('bgm')
  // Adds nothing to `heard`, because this music is already playing. After `stopMusic`, the same
  // request starts it again.
  await audio.playMusic('bgm')
  await audio.playEffect('card')
  await audio.playEffect('nothing')
  expect(heard).toEqual([
    ['bgm', 0.4],
    ['card', 1],
  ])
  audio.stopMusic()
  await audio.playMusic('bgm')
  expect(heard.length).toBe(3)
})

test('a press clicks once, also when its screen asks for the click too', () => {
  addPackage({ name: 'base', items: { fui_click: sound('click') } })
  playSound(sounds.buttonSound)
  // This is the same address that `init` gave to `sounds.buttonSound`. Two requests at the same
  // moment give one click; 200 ms later the sound is heard again.
  playSound('ui://base/fui_click')
  host.clock.advance(200)
  playSound(sounds.buttonSound)
  expect(heard.map(([name]) => name)).toEqual(['click', 'click'])
})

test('only the last wish for music holds', async () => {
  // Both calls wait for their clip. The second raises `musicCalls`, so the first finds a different
  // count when its clip arrives and plays nothing. `stopMusic` below cancels a load in the same
  // way.
  const loads = [audio.playMusic('bgm'), audio.playMusic('card')]
  await Promise.all(loads)
  expect([...voices]).toEqual(['card'])
  const load = audio.playMusic('bgm')
  audio.stopMusic()
  await load
  expect([...voices]).toEqual([])
})

test('music that is off plays when it is switched on, at the volume set meanwhile', async () => {
  await audio.setAudioOpts(AudioType.Music, false)
  // Nothing is loaded, but the name is kept in `lastMusic`, from which switching music on starts
  // it.
  await audio.playMusic('bgm')
  await audio.setMusicVolume(0.8)
  expect([heard, await audio.isAudioEnabled(AudioType.Music), await audio.isAudioEnabled()]).toEqual([[], false, true])
  await audio.setAudioOpts(AudioType.Music, true)
  expect(heard).toEqual([['bgm', 0.8]])
})

test('effects that are off are silent everywhere, repeating ones for good', async () => {
  await audio.playEffect('clock', true)
  await audio.setAudioOpts(AudioType.Effect, false)
  expect([...voices]).toEqual([])
  heard = []
  await audio.playEffect('card')
  playSound('ui://common/tap')
  expect(heard).toEqual([])
  // Switching effects on restores only the volume. The repeating 'clock' was destroyed and isn't
  // started again, so 'tap' is the only sound.
  await audio.setAudioOpts(AudioType.Effect, true)
  playSound('ui://common/tap')
  expect(heard).toEqual([['tap', 1]])
})

test('the settings outlive the app, and a new start after a logout makes nothing quieter', async () => {
  // Sets both volumes at the same time, as two sliders would.
  await Promise.all([audio.setEffectVolume(0.5), audio.setMusicVolume(0.7)])
  audio.reset()
  audio = await start()
  expect(await audio.getAudioOpt()).toEqual({ music: true, effect: true, musicVolume: 0.7, effectVolume: 0.5 })
  await audio.playEffect('card')
  const [, volume] = heard.pop()!
  host.clock.advance(200)
  // `init` wraps the `playOneShot` that it remembered the first time, not its own wrapper.
  // Otherwise the effect volume of 0.5 would be applied once more after each logout.
  await audio.init()
  audio.setAudioPackage('gSound', { bundle: 'game', path: 'fui/gSound' })
  await audio.playEffect('card')
  expect(heard.at(-1)).toEqual(['card', volume])
})

test('brings the music back after a call', async () => {
  await audio.playMusic('bgm')
  heard = []
  mvc.send(BRIDGE_EVENT_PLATFORM_AUDIO_INTERRUPTION_END)
  // Recovery waits 300 ms, so the clock must run past that before the music is begun again.
  await host.clock.run(1000)
  expect([heard, [...voices]]).toEqual([[['bgm', 0.4]], ['bgm']])
})

test('a package that was cleared is nobody else’s loss', async () => {
  await audio.playEffect('tap')
  audio.clearAudioPackages('common', { bundle: 'hall', path: 'fui/common' })
  removePackage('common')
  await audio.playEffect('card')
  expect(heard.map(([name]) => name)).toEqual(['tap', 'card'])
})
