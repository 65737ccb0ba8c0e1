/*
 * Plays sounds through the real manager and audio code, with the clips caught at the output, and
 * compares their names with a pattern. A last test checks the configuration against the sound
 * package.
 */
import { expect, test, vi } from 'vitest'
import config from '../../../../assets/config/sound.json'
import gSound from '../../../../assets/game218/fui/gSound'
import { Gender } from '../../../framework/core/enums'
import { audio } from '../../../framework/managers/audio'
import { configMgr } from '../../../framework/managers/config-mgr'
import { useSoundOutput } from '../../../platform/engine/audio'
import { installMemoryHost } from '../../../platform/host/memory'
import { DoubleType } from '../panels/doubling'
import { GameSoundManager } from './game-sound-manager'

for (const method of ['debug', 'info'] as const) vi.spyOn(console, method).mockImplementation(() => {})
// Must be in place before a test first asks for the manager, which takes its entries from this
// configuration in `init`.
vi.spyOn(configMgr, 'getConfig').mockReturnValue(config.game218)
const { clock } = await installMemoryHost({ assets: { 'game218/fui/gSound.ts': gSound } })
await audio.init()

// A gender other than male gets the female voice. Values 16 and 14 lead to the keys
// `voice_card116` and `voice_card314`, which have no entry, so nothing plays. The manager passes
// on both calls of the repeated event, so it is the audio code below it that makes them one.
test.each<[string, (sounds: GameSoundManager) => unknown, RegExp]>([
  ['a pair of kings', (sounds) => sounds.playPairsCard(Gender.Male, 13), /^m_213$/],
  ['a pass of unknown gender', (sounds) => sounds.playPass(0), /^f_buyao_[1-4]$/],
  ['the super double', (sounds) => sounds.playDouble(DoubleType.SuperDouble, Gender.Male), /^m_chaojijiabei$/],
  ['phrases', (sounds) => [3, 12].map((phrase) => sounds.playChatVoice(phrase, Gender.Male)), /^m_p3,m_p12$/],
  ['cards that there are not', (sounds) => [sounds.playSingleCard(1, 16), sounds.playThreeCard(1, 14)], /^$/],
  ['one event told twice', (sounds) => [sounds.playAddCurrency(), sounds.playAddCurrency()], /^addCurrency$/],
])('%s', async (_, play, clips) => {
  const heard: (string | undefined)[] = []
  useSoundOutput((clip) => {
    heard.push(Object.keys(gSound.items).find((name) => gSound.items[name] === clip))
    return { setVolume() {}, stop() {} }
  })
  play(GameSoundManager.instance)
  // Clips may reach the output only after the call has returned, so the clock runs on before the
  // comparison.
  await clock.run(500)
  expect(heard.join()).toMatch(clips)
})

test('every clip that the configuration names is in the package', () => {
  const clips = Object.values(config.game218).flatMap((entry) =>
    'sound' in entry ? entry.sound : [...entry.male, ...entry.female],
  )
  expect(clips.filter((clip) => !gSound.items[clip])).toEqual([])
})
