import { expect, test } from 'vitest'
import { openWorld } from './world'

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
  expect(world.errors).toEqual([])
})

test('the hall keeps no number of a room that nobody entered', async () => {
  const world = await openWorld()
  const { plazaCtrl, roomCtrl } = world.app.late
  await world.clock.until(() => world.screen.shown.length > 0)
  plazaCtrl.enterRoom(101, 218)
  expect(roomCtrl.roomId).toBe(0)

  await world.login()
  plazaCtrl.joinBox(123456)
  await world.settle()
  expect([world.screen.toast, roomCtrl.roomId, roomCtrl.boxId]).toEqual(['房间号错误', 0, 0])
})
