/*
 * Leads `next` through short stories of a player's way from one hand to the following one. The
 * standing that results from each step is the start of the next step, so one wrong transition can
 * upset the rest of its story. Steps that expect an unchanged standing are checks too: they show
 * which news has to be ignored at that point.
 */
import { expect, test } from 'vitest'
import { type News, next, type Standing } from './next-hand'

const stories: [what: string, begin: Standing, ...steps: [News, Standing][]][] = [
  [
    'he asks for another table at the result',
    'playing',
    ['asks', 'asked'],
    ['closesResult', 'asked'],
    ['standsUp', 'asked'],
    ['searches', 'searching'],
    ['sitsDown', 'playing'],
  ],
  [
    'he only closes the result',
    'playing',
    ['closesResult', 'offered'],
    ['searches', 'searching'],
    ['givesUp', 'withdrawn'],
    ['sitsDown', 'withdrawn'],
    ['standsUp', 'withdrawn'],
    ['pressesStart', 'offered'],
  ],
  ['his wish is lost', 'asked', ['sitsDown', 'asked'], ['getsNoAnswer', 'offered'], ['isReady', 'playing']],
  ['he comes back, and the room searches by itself', 'searching', ['comesBack', 'held'], ['searches', 'withdrawn']],
  ['he comes back and asks', 'held', ['sitsDown', 'held'], ['pressesStart', 'offered'], ['searches', 'searching']],
  ['there is no table for him', 'searching', ['isRefused', 'leaving'], ['standsUp', 'leaving']],
  ['a refusal comes when he plays already', 'searching', ['isDealt', 'playing'], ['isRefused', 'playing']],
  [
    'his team goes on',
    'playing',
    ['waitsForTeam', 'waiting'],
    ['searches', 'waiting'],
    ['agreesWithTeam', 'searching'],
    ['losesTeam', 'leaving'],
  ],
  ['his mate goes in the middle of a hand', 'playing', ['losesTeam', 'playing']],
]

test.each(stories)('%s', (_, begin, ...steps) => {
  let standing = begin
  for (const [news, expected] of steps) {
    standing = next(standing, news)
    // The news is passed as the failure message, because the test's name tells only the story and
    // not the step that broke.
    expect(standing, news).toBe(expected)
  }
})
