/*
 * Checks what happens to windows when the player turns back or leaves a screen: the back key
 * closes one layer at a time, a slow window does not appear on a later screen, and a failed entry
 * leaves no room number behind.
 */
import { expect, test, vi } from 'vitest'
import { ROOM } from './support/seated'
import { openWorld } from './support/world'

const LEAVE = '确定要退出游戏吗?'

test('the back key closes what lies on top, and asks about leaving only on the bare screen', async () => {
  const world = await openWorld()
  const { screen, app } = world
  const back = async () => {
    app.stage.emit('key', 'Escape')
    await world.run(500)
  }
  await world.login()

  app.AppEmbedModule.instance.showAlert('一个问题', { buttonMod: 2 })
  await world.run(500)
  await back()
  expect(screen.message).toBe('')
  // With the alert gone nothing lies on top, so this press asks about leaving. The press after it
  // closes that question again.
  await back()
  expect(screen.message).toBe(LEAVE)
  await back()

  await world.logout()
  await screen.press('btn_login')
  await screen.press('btn_agree')
  await world.run(500)
  expect(screen.shown.at(-1)).toMatch(/^Tovi/)
  await back()
  expect([screen.shown, screen.message]).toEqual([['LoadingComp'], ''])
})

test('at the table the back key closes the menu, and windows that have no button for that', async () => {
  const world = await openWorld()
  const { screen, app } = world
  await world.login()
  world.user.change({ beans: 15000 })
  await world.enterRoom(ROOM.plain)
  await world.run(5000)
  const bare = screen.shown
  const { ChatComp } = await import('../src/game218/table/menu/chat-comp')
  await screen.press('btn_menu')
  ChatComp.open()
  // The chat was opened over the menu. The first press closes the chat and the menu's rule button
  // is still there; the second closes the menu, and no press asks about leaving.
  for (const isMenuOpen of [true, false]) {
    await world.run(500)
    app.stage.emit('key', 'Escape')
    expect([screen.shown, screen.message, !!screen.find('rule')]).toEqual([bare, '', isMenuOpen])
  }
})

test('a window that is slow to load does not follow the player to the next screen', async () => {
  const world = await openWorld()
  await world.login()
  const { FuiPackageManager: packages } = await import('../src/framework/ui/fui-package-manager')
  const { UserInfoMainComp } = await import('../src/hall/services/profile/user-info-main-comp')
  // Taken before the spy replaces it, so the delayed call below reaches the real method. call
  // gives it back its this.
  const { ensurePackages } = packages
  vi.spyOn(packages, 'ensurePackages').mockImplementationOnce(async (packs) => {
    // Waits on the world's clock: the packages come after 3 seconds, when the player has logged
    // out. The 4 seconds run below reach past that.
    await new Promise<void>((resolve) => world.clock.setTimeout(resolve, 3000))
    return ensurePackages.call(packages, packs)
  })
  UserInfoMainComp.mountToRoot(false, { isModal: true })
  await world.logout()
  await world.run(4000)
  expect([world.screen.shown, world.screen.toast]).toEqual([['LoadingComp'], ''])
})

test('the app keeps no number of a room that the player has not entered', async () => {
  const world = await openWorld()
  const { plazaCtrl, roomCtrl } = world.app
  await world.clock.until(() => world.screen.shown.length > 0)
  // Nobody is logged in yet, so this entry cannot succeed and the number must not be kept.
  plazaCtrl.enterRoom(101, 218)
  expect(roomCtrl.roomId).toBe(0)

  await world.login()
  plazaCtrl.joinBox(123456)
  await world.settle()
  expect([world.screen.toast, roomCtrl.roomId, roomCtrl.boxId]).toEqual(['房间号错误', 0, 0])
})
