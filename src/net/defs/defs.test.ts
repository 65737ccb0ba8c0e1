/*
 * Pins down rules of the shared definitions at their edges: ranges of user types, the packing of a
 * card into one number, the copying of a record, and the moment at which a countdown ends.
 */
import { expect, test } from 'vitest'
import { CardDef } from './card-def'
import { TimeTracker } from './timer'
import { AristocratInfo, UserDefine } from './user-def'

test('a user type tells who is a member and who may become one', () => {
  const types = [-100, -50, 0, 1, 6, 7, 100, 256]
  expect(types.filter(UserDefine.IsMemberUser)).toEqual([1, 6])
  expect(types.filter(UserDefine.CanChangeToVip)).toEqual([0, 1, 6, 7, 100])
  expect([-1, 0, 1, 2].filter(UserDefine.isValidBoxPayMethod)).toEqual([0, 1])
})

test('a card is made of its suit and its rank and taken apart again', () => {
  const { MAKE_CARD, CARD_COLOR, CARD_VALUE } = CardDef
  expect(MAKE_CARD(CardDef.CARD_COLOR_JOKER, CardDef.CARD_VALUE_RJOKER)).toBe(CardDef.CARD_RJOKER)
  // Only 0x30 of the suit 0x130 gets into the card, so a suit that is too large can't spill over.
  expect(MAKE_CARD(0x130, 2)).toBe(0x32)
  expect([CARD_COLOR(0x4d), CARD_VALUE(0x4d)]).toEqual([CardDef.CARD_COLOR_HEI_TAO, CardDef.CARD_VALUE_K])
})

test('a copied aristocrat record has levels of its own', () => {
  const source = new AristocratInfo()
  source.levelDataMap.set(1, { level: 1, expirdate: 5 })
  const copy = new AristocratInfo()
  copy.assign(source)
  // The source changes after the copy. A shared map would show key 2 in the copy too.
  source.levelDataMap.set(2, { level: 2, expirdate: 9 })
  expect([...copy.levelDataMap.keys()]).toEqual([1])
})

test('a tracker has passed with the step that uses up its time', () => {
  const tracker = new TimeTracker(15000)
  let steps = 0
  for (; !tracker.passed(); steps++) tracker.update(16)
  // 937 steps use up 14992 and leave 8, so step 938 ends at -8. The rest isn't cut off at 0.
  expect([steps, tracker.getExpiry()]).toEqual([938, -8])
})
