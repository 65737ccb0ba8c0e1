/*
 * Checks the movement of the loading bar tick by tick, from the first step to the full bar.
 */
import { expect, test } from 'vitest'
import { LoadingProgress, LoadingStep } from './loading-progress'

const ticks = (progress: LoadingProgress, count: number) =>
  Array.from({ length: count }, () => {
    progress.tick()
    return progress.current
  })

test('the bar creeps while it waits, follows the download and runs at the end', () => {
  const progress = new LoadingProgress()
  progress.enter(LoadingStep.Check)
  progress.enter(LoadingStep.ContentUpdate)
  expect(ticks(progress, 3)).toEqual([6, 7, 8])
  // The bar waits at 30 however long the step takes.
  expect(ticks(progress, 40).at(-1)).toBe(30)

  progress.enter(LoadingStep.Hotupdate)
  // Below 1024 bytes the tip names no size. A share of 0.5 puts the bar at 30 + 60 * 0.5 = 60.
  const tips = [800, 3 * 1024 * 1024].map((total) => {
    progress.hotUpdate(0.5, total / 2, total)
    return [...ticks(progress, 2), progress.tip]
  })
  expect(tips).toEqual([
    [60, 60, '正在检测更新...'],
    [60, 60, '正在热更新... 1.50MB/3.00MB'],
  ])

  // This puts the bar at 120, but it counts as full only in `LoadRes`.
  progress.hotUpdate(1.5, 3, 2)
  expect(progress.isFull, 'before the update has ended').toBe(false)

  progress.enter(LoadingStep.LoadRes)
  expect(ticks(progress, 5)).toEqual([92, 94, 96, 98, 100])
  expect([progress.isFull, progress.tip]).toEqual([true, '正在加载资源...'])
})
