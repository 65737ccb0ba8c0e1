import { expect, test } from 'vitest'
import { MemoryDevice } from '../../platform/host/memory'
import { accountWorld, record } from './test-world'

test('accounts come back whole after a restart, their tokens by the secure store only', async () => {
  const device = new MemoryDevice()
  const { users, clock } = await accountWorld({ device })
  for (const id of [30, 9, 20]) users.setUser(record(id))
  users.updateUser(9, { is_real_name: true, oauth_token: 'newer' })
  users.updateUser(5, { nick_name: 'nobody' })
  users.deleteUser(30)
  await clock.run(0)
  expect([...device.texts.values()].join()).not.toMatch(/access|newer|renew/)
  expect(await device.secrets.get('tovi_tokens_30')).toBeNull()

  const { users: again } = await accountWorld({ device })
  expect(again.getSortedUsers()).toEqual([record(20), record(9, { is_real_name: true, oauth_token: 'newer' })])
  expect([again.lastUserId, again.isRealName(), again.isRealName(9)]).toEqual(['20', false, true])

  again.deleteUser(20)
  expect([again.getLoginUser(), again.getSortedUsers().length]).toEqual([undefined, 1])
})

test('a page that is sent away leaves what a newer one on the same device has logged in', async () => {
  const device = new MemoryDevice()
  const old = await accountWorld({ device })
  old.users.setUser(record(7))
  const { users, clock } = await accountWorld({ device })
  await clock.run(1000)
  users.setUser(record(8))
  users.setUser(record(7, { refresh_token: 'next' }))
  await clock.run(0)
  old.users.endLogin()
  await old.users.loadUsers()
  expect([old.users.getLoginUser(), old.users.getUser(7)?.refresh_token]).toEqual([undefined, 'next'])
  const stored = async () => (await accountWorld({ device })).users.getSortedUsers().map(({ user_id }) => user_id)
  expect(await stored()).toEqual([7, 8])

  // Another device has the account now.
  users.endLogin()
  expect(await stored()).toEqual([8])
})

test('what can not be read is not there', async () => {
  const device = new MemoryDevice()
  device.texts.set('tovi_users_map', '{"7":{"user_id":7,"nick_name":"a"},"8":null')
  expect((await accountWorld({ device })).users.count).toBe(0)
  device.texts.set('tovi_users_map', '{"7":{"user_id":7,"nick_name":"a"},"8":null}')
  expect((await accountWorld({ device })).users.getAllUsers()).toEqual([{ user_id: 7, nick_name: 'a' }])
})
