/*
 * Checks which button the finger points at, and how typed counts are limited.
 */
import { expect, test } from 'vitest'
import { cardCount, Finger, fingerFor, type Seeker } from './offer'

/**
 * This player only just qualifies for the video finger, so each change below is enough to move it.
 */
const watcher: Seeker = { cards: 0, hasAds: true, videosLeft: 1, videosWatched: 3, maxPay: 1 }

test.each<[Partial<Seeker>, Finger]>([
  [{}, Finger.Video],
  [{ cards: 1, hasAds: false }, Finger.None],
  [{ hasAds: false }, Finger.BuyWithoutAds],
  [{ videosLeft: 0 }, Finger.Buy],
  [{ videosWatched: 2 }, Finger.Buy],
  [{ maxPay: 6 }, Finger.Buy],
])('the finger of a watcher with %o', (change, finger) => {
  expect(fingerFor({ ...watcher, ...change })).toBe(finger)
})

test('a count lies between 1 and 99', () => {
  // Text without a number counts as 1.
  expect([' ', '0', 'x', 0, '07', 99, '150'].map(cardCount)).toEqual([1, 1, 1, 1, 7, 99, 99])
})
