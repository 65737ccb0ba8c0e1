/*
 * Checks which indexes `rising` keeps for typical reorderings.
 */
import { expect, test } from 'vitest'
import { rising } from './order'

// Equally long sequences keep the smallest end, so of 3, 2, 1 index 3 stays.
test.each([
  ['nothing moved', [0, 1, 2, 3], [0, 1, 2, 3]],
  ['the first one came to the front', [1, 2, 3, 4, 0], [0, 1, 2, 3]],
  ['the last one went to the back', [4, 0, 1, 2, 3], [1, 2, 3, 4]],
  ['new ones came in between', [0, -1, 1, -1, 2], [0, 2, 4]],
  ['two changed places', [0, 3, 2, 1, 4], [0, 3, 4]],
  ['none were there before', [-1, -1], []],
])('%s: the most that can stay do', (_, numbers, staying) => {
  // The set is filled from the last index backwards, hence the sort.
  expect([...rising(numbers)].sort()).toEqual(staying)
})
