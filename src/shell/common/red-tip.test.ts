/*
 * Checks how a badge delays bursts of changes, ends subscriptions and combines with other badges.
 * Each test records the displayed states in order, beginning with the one that subscribing reports
 * at once.
 */
import { beforeEach, expect, test } from 'vitest'
import { installMemoryHost, type MemoryHost } from '../../platform/host/memory'
import { combineRedTips, createRedTip, type RedTip, RedTipType } from './red-tip'

let host: MemoryHost

beforeEach(async () => {
  host = await installMemoryHost()
})

/** Collects what the badge shows, one entry for each change. */
function watch(tip: RedTip, owner?: object): string[] {
  const shown: string[] = []
  tip.subscribe(({ type, text }) => shown.push(text || RedTipType[type]), owner)
  return shown
}

test('of a burst of changes the first one shows at once and the last one later', () => {
  const tip = createRedTip()
  const shown = watch(tip)
  tip.showRedPoint().showNumTip(3).showNumTip(5)
  host.clock.advance(999)
  // The 3 never shows: the 5 replaces it while the timer is waiting.
  expect(shown).toEqual(['None', 'RedPoint'])
  host.clock.advance(1)
  // This change falls into the new interval and waits; `dispose` then cancels it.
  tip.clear()
  expect(shown).toEqual(['None', 'RedPoint', '5'])
  tip.dispose()
  host.clock.advance(5000)
  tip.showRedPoint()
  expect([shown.length, tip.get().type]).toEqual([3, RedTipType.None])
})

test('who ends hears nothing more, not even while ending', () => {
  const tip = createRedTip(0)
  const owner = {
    unregistEvents() {
      // The wrapped method releases the subscription before this body runs, so the 1 isn't
      // recorded.
      tip.showNumTip(1)
    },
  }
  const shown = watch(tip, owner)
  owner.unregistEvents()
  owner.unregistEvents()
  expect(shown).toEqual(['None'])
})

test('a combined badge shows the most important one, and only what changes', () => {
  const [point, two, seven] = [createRedTip(0), createRedTip(0), createRedTip(0)]
  const all = combineRedTips(point, two, seven)
  const shown = watch(all)
  point.showRedPoint()
  seven.showNumTip(7)
  // Both numbers have the same type, so the earlier badge in the argument list wins: 2, not 7.
  // Clearing `seven` then changes nothing.
  two.showNumTip(2)
  seven.clear()
  point.showTextTip('新')
  all.showNumTip(9)
  point.dispose()
  two.clear()
  expect(shown).toEqual(['None', 'RedPoint', '7', '2', '新', '2', 'None'])
})
