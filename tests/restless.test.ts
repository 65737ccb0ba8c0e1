/*
 * Lets seeded random players loose on the whole app and expects no faults, then checks by hand how
 * it recovers from a hall that fails to load and from a lost line. The seed fixes the moves, so a
 * failing evening can be played again.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { Evening } from './support/restless'
import { report, seeds } from './support/seeds'
import { openWorld } from './support/world'

// Replaces the hash of the bank's passwords, which is slow on purpose and would take an eighth of every evening.
vi.mock('@noble/hashes/scrypt.js', () => ({ scrypt: (text: string) => new TextEncoder().encode(text) }))

test.each(seeds(2))('a restless player breaks nothing, loses nothing and finds his way back: seed %i', async (seed) => {
  const evening = new Evening(seed)
  const { world, ledger, finger } = evening
  const hear = (reason: unknown) => world.errors.push(`unhandled: ${reason instanceof Error ? reason.stack : reason}`)
  // A rejection that nobody awaits would miss the evening's checks; here it joins `world.errors`,
  // which the evening counts as faults.
  process.on('unhandledRejection', hear)
  onTestFinished(() => void process.off('unhandledRejection', hear))

  await evening.spend()
  expect(evening.faults, `${evening.circumstances}\n${world.describe()}`).toEqual([])
  const screens = Object.fromEntries([...finger.seen].map((name) => [name, 1]))
  report({ 'restless evenings': 1, ...evening.counts, ...ledger.counts, ...screens })
})

test('a hall whose code fails to load can be tried again, and shows coins that came during a lost line', async () => {
  const world = await openWorld()
  const { screens } = await import('../src/shell/common/screens')
  const load = screens.HallScene
  screens.HallScene = async () => {
    screens.HallScene = load
    throw new Error('offline')
  }
  // The first load fails and puts the real loader back, so a second try within this login can
  // succeed.
  await world.login()
  expect(world.player.trail).toContain('“大厅加载失败，请重试”')
  await world.run(5000)

  world.network.cut()
  world.user.change({ beans: 4321 })
  await world.run(5000)
  expect(world.screen.find('happybean')).toMatchObject({ title: '4321' })
})
