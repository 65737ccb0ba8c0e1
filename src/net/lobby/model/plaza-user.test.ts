/*
 * Checks how a `PlazaUser` takes in updates, items, quests and a new login. Item templates come
 * from the shared `theObjectMgr` and the time from a clock set by hand, so both outlast a single
 * test unless they are replaced.
 */
import { afterEach, expect, test } from 'vitest'
import { machineClock, useClock } from '../../../platform/base/clock'
import { HandClock } from '../../../platform/base/hand-clock'
import { ClientPacket } from '../../core/client-packet'
import { UpdateDefine } from '../../defs/update-define'
import { theObjectMgr } from './object-mgr'
import { PlazaUser } from './plaza-user'
import { ItemCountType, ItemPrototype, QuestPrototype } from './prototypes'
import { Quest } from './quest'
import { UserItem } from './user-item'

// The clock is shared, so a test that sets it would otherwise leave its time to the next one.
afterEach(() => useClock(machineClock()))

test('an update names the changed fields that screens show', () => {
  const user = new PlazaUser()
  const update = new ClientPacket()
  // The update sets the wealth to 1000 and changes the avatar's address. No screen waits for a new address, so
  // `updateField` returns only the id of the wealth.
  update.str(Uint8Array.of(2, 0, 0, 0x20, 0, 0, 0, 0x80, 0, 0, 4, 0, 0xe8, 3, 0, 0, 5, 0, 1, 0, 0, 0, 0x61))
  expect(user.updateField(update)).toEqual([UpdateDefine.USER_FIELD_WEALTH])
  expect([user.getWealth(), user.getRawAvatarUrl(), update.isEOF()]).toEqual([1000, 'a', true])
  expect(user.isFieldUpdate(UpdateDefine.USER_FIELD_RAW_AVATAR_URL)).toBe(true)
})

test.each([
  // Each row: the count type, the expiry, the count in the last message and the current time. Then the expected result:
  // whether the player has the item, the count and the expiry.
  [ItemCountType.DAILY, 400, 3, 160, [true, 5, 400]],
  [ItemCountType.DAILY, 400, 3, 300, [true, 3, 400]],
  [ItemCountType.DAILY, 400, 3, 500, [false, 0, null]],
  [ItemCountType.SUM_DAY, 400, 3, 399, [true, 1, 400]],
  [ItemCountType.SUM_DAY, 400, 3, 400, [false, 1, 400]],
  [ItemCountType.COUNT, 400, 3, 500, [true, 3, null]],
])('an item of count type %i is held as its type says', (countType, expiry, count, now, held) => {
  theObjectMgr.setItemPrototype(new ItemPrototype({ itemId: 30, countType }))
  // The extra 999 ms check that time is rounded down to seconds: at 399.999 s, an item that
  // expires at 400 is still held.
  useClock(new HandClock(now * 1000 + 999))
  const user = new PlazaUser()
  user.setItem(30, 2, 200, 7, 100)
  user.setItem(30, 9, expiry, 7, 150)
  // Has the same bundle, start and expiry as the call before, so it replaces the count 9 instead
  // of adding a third batch.
  user.setItem(30, count, expiry, 7, 150)
  // For DAILY, the batches valid now are summed: at 160 both are, 2 + 3 = 5; at 300 the one that
  // expired at 200 is out, which leaves 3; at 500 none is left.
  expect(user.getItemByID(30)!.isHold()).toEqual(held)
  expect(user.getItemByID(30)!.data).toHaveLength(2)
})

test('an item without a template is judged by what it has', () => {
  const batch = { count: 1, timeExpired: 9, bundleId: 1, availableTime: 1 }
  const items = [new UserItem(1, 0, 0), new UserItem(1, 0, 9), new UserItem(1, 0, 9, [batch])]
  expect(items.map((item) => item.getItemProp())).toEqual([0, 1, 2])
})

test('a quest keeps to its own template, whose gaps read as empty', () => {
  const quest = new Quest(5)
  expect([quest.getTitle(), quest.getReqEventCount(0), quest.getPackage()]).toEqual(['', 0, {}])
  const template = Object.assign(new QuestPrototype(5), { title: '对局10次', reqEventCount: [10], givePkg: null })
  quest.reset(template)
  // Ignored, because its id is 6 and the quest's is 5.
  quest.reset(new QuestPrototype(6))
  expect([quest.getTitle(), quest.getReqEventCount(0), quest.getPackage()]).toEqual(['对局10次', 10, {}])
})

test('the next login finds an empty user, still in the team', () => {
  const user = new PlazaUser()
  user.setId(5001)
  user.setLastLoginTime(77)
  user.setWealth(1000)
  user.setItem(30, 1, 0)
  user.setEquipSlotInfo(1, 30, true)
  user.addQuest(new Quest(5))
  // A scheme without stored data gives another empty record at each call, so writing to such a
  // record would not change the user.
  expect(user.getAristocratInfoById(2)).not.toBe(user.getAristocratInfoById(2))
  user.setAristocratLevelData(2, { level: 3, expirdate: 9 })
  expect(user.getAristocratInfoById(2).levelDataMap.size).toBe(1)
  const member = user.createTeam('t1', 5001, 4, 12, 123456).getTeamUser(42)
  expect(user.getNumber()).toBe(5001)

  user.reset()
  // The grade 1 is what a fresh profile starts with; only the login time is carried over.
  expect([user.getNumber(), user.getWealth(), user.getVipGrade(), user.getLastLoginTime()]).toEqual([0, 0, 1, 77])
  expect([user.getItemByID(30), user.findEquipSlot(1), user.findQuest(5)]).toEqual([null, null, null])
  expect(user.getAristocratInfoById(2).levelDataMap.size).toBe(0)
  expect(user.isFieldUpdate(UpdateDefine.USER_FIELD_WEALTH)).toBe(false)
  // `toBe` compares identity: the team must be kept as it is, not built again with equal values.
  expect(user.getTeam()!.getTeamUser(42)).toBe(member)
})
