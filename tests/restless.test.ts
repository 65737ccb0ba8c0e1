import { expect, onTestFinished, test } from 'vitest'
import { Evening } from './restless'
import { report, seeds } from './seeds'

test.each(seeds(2))('a restless player breaks nothing, loses nothing and finds his way back: seed %i', async (seed) => {
  const evening = new Evening(seed)
  const { world, ledger, finger } = evening
  const hear = (reason: unknown) => world.errors.push(`unhandled: ${reason}`)
  process.on('unhandledRejection', hear)
  onTestFinished(() => void process.off('unhandledRejection', hear))

  await evening.spend()
  expect(evening.faults, world.describe()).toEqual([])
  const screens = Object.fromEntries([...finger.seen].map((name) => [name, 1]))
  report({ 'restless evenings': 1, ...evening.counts, ...ledger.counts, ...screens })
})
