/*
 * Checks what `mySelf` shows of the shared lobby user, the room and the platform's account. The
 * lobby user is one object for all tests, so it is reset and filled before each. `mySelf` keeps
 * its own copy of name and picture, which changes only through `init`, `updateUser` or an event,
 * while balances and items are read afresh.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { UpdateDefine } from '../../net/defs/update-define'
import { theMyself } from '../../net/lobby/model/plaza-user'
import { clock } from '../../platform/base/clock'
import { installMemoryHost } from '../../platform/host/memory'
import { TOVI } from '../../sdk/core/service'
import { EVT } from '../core/evt'
import { laterSingletons } from '../core/later-singletons'
import { configMgr } from './config-mgr'
import { mySelf } from './my-self'

beforeEach(async () => {
  await installMemoryHost()
  theMyself.reset()
  theMyself.setId(7)
  theMyself.setNickname('小明')
  laterSingletons.roomCtrl = { self: null } as typeof laterSingletons.roomCtrl
  // With this switch off, `head` would give the number of the built-in picture instead of the
  // address.
  configMgr.appSwitch = { webglCORS: true }
})

test('at the table the room knows the balance first', () => {
  theMyself.setHpBean(1000)
  laterSingletons.roomCtrl = { self: { getHpBean: () => 1200 } } as typeof laterSingletons.roomCtrl
  expect(mySelf.happybean).toBe(1200)
  laterSingletons.roomCtrl = { self: null } as typeof laterSingletons.roomCtrl
  expect(mySelf.happybean).toBe(1000)
})

test.each([
  ['never expires', 0, 50],
  ['expires in a minute', 60, 50],
  ['expired a second ago', -1, null],
])('a worn item that %s', (_, seconds, shown) => {
  // The `&&` keeps 0 as 0, which means no expiry; other values become a time in seconds relative
  // to now.
  theMyself.setItem(50, 1, seconds && Math.floor(clock.now() / 1000) + seconds)
  theMyself.setEquipSlotInfo(3, 50, true)
  expect(mySelf.getItemIdBySlot(3)).toBe(shown)
})

test.each([
  ['nobody', () => Promise.resolve(undefined), '小明', /^\/user\/customface\/\.\.%2Fa%3Fb\.png\?v=\d+$/],
  ['a failure', () => Promise.reject(new Error('no')), '小明', /customface/],
  ['an account', () => Promise.resolve({ nickName: 'Ming', avatarUrl: 'https://p/1' }), 'Ming', /^https:\/\/p\/1$/],
])('name and picture when the platform answers with %s', async (_, answer, name, head) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(TOVI.Service.instance(), 'getSystemUserInfo').mockImplementation(answer)
  const told = vi.fn()
  mvc.once(EVT.PlazaUserCreate, told)
  // The slash and the question mark must be escaped in the picture's address, or they would change
  // its path and query.
  theMyself.setCustomFace('../a?b')
  await mySelf.init()
  // `PlazaUserCreate` is sent in all three cases, as a platform that fails or knows nobody must
  // not stop the login.
  expect([mySelf.name, told.mock.calls.length]).toEqual([name, 1])
  expect(mySelf.head).toMatch(head)

  mvc.send(EVT.LoginOut)
  expect([mySelf.name, mySelf.head]).toEqual(['', ''])
})

test('follows a changed nickname', () => {
  theMyself.setNickname('小红小红小红小红')
  // The new name is eight characters long, so a limit of 5 cuts it and adds dots, while a limit of
  // 8 leaves it whole.
  mySelf.updateUser([UpdateDefine.USER_FIELD_NICKNAME])
  expect([mySelf.getDisplayName(5), mySelf.getDisplayName(8)]).toEqual(['小红小红小...', '小红小红小红小红'])
})
