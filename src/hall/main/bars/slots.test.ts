/*
 * Checks `selectSlots` with a table of cases, comparing the names of the chosen plug-ins and their
 * order. A list of inactive names takes the place of the real activity check, so no service is
 * needed. Two cases read the shipped configuration, so an edit of that file can change their
 * result.
 */
import { expect, test } from 'vitest'
import shipped from '../../../../assets/config/pluginlistEx.json'
import { type SlotKind, type SlotRecord, selectSlots } from './slots'

const named = (pluginName: string, more: Omit<SlotRecord, 'pluginName'> = {}) => ({ pluginName, ...more })
/**
 * The groups run from 0 to 8. Group 0 counts as a group of its own in the row `left`, so only the
 * limit of eight drops "i".
 */
const nine = [...'abcdefghi'].map((name, groupId) => named(name, { groupId }))
/**
 * The test asks for game 218: "b" belongs to 232 and drops out, while "c" names no game and fits
 * all.
 */
const games = [named('a', { gameId: 218, groupId: 1 }), named('b', { gameId: 232, groupId: 2 }), named('c')]

const cases: [what: string, kind: SlotKind, records: SlotRecord[], inactive: string[], shown: string][] = [
  ['the first of a group', 'room_top', shipped.room_top, [], 'MonthCard ComerWelfare SuperSaverHpBean'],
  [
    'the next one where the first ones are inactive',
    'room_top',
    shipped.room_top,
    ['MonthCard', 'SuperSaverHpBean', 'NewFirstRecharge'],
    'ComerWelfare PiggyBank',
  ],
  ['eight at most', 'left', nine, [], 'a b c d e f g h'],
  ['one of those without a group', 'left', [named('a'), named('b')], [], 'a'],
  ['each plug-in without a group', 'top', [named('a', { pluginId: 1 }), named('b', { pluginId: 2 })], [], 'a b'],
  ['none without a group', 'bottom', [named('a'), named('b', { groupId: 1 })], [], 'b'],
  ['none of another game', 'result', games, [], 'a c'],
  ['all of a group', 'inGame', [named('a', { groupId: 1 }), named('b', { groupId: 1 })], [], 'a b'],
]

test.each(cases)('%s shows in the row %s', (_, kind, records, inactive, shown) => {
  const slots = selectSlots(kind, records, 218, ({ pluginName }) => !inactive.includes(pluginName))
  expect(slots.map(({ pluginName }) => pluginName).join(' ')).toBe(shown)
})
