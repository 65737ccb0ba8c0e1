/*
 * Puts the shell's adapter behind the framework's embed module on an in-memory host and checks
 * what the player would see. Both tests share that host and module. The first moves time with the
 * host's clock and looks for overlays under the UI root, while the second replaces the room
 * manager and follows one room choice.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import '../../framework'
import { AppEmbedModule } from '../../framework/ui/app-embed-module'
import { bundledAssets } from '../../platform/host/bundled-assets'
import { installMemoryHost } from '../../platform/host/memory'
import type { UiComponent } from '../../platform/ui/component'
import { press } from '../../platform/ui/driver'
import { ensureUiRoot } from '../../platform/ui/root'
import { screens } from '../common/screens'
import { AlertComp } from '../overlays/alert-comp'
import { ToastComp } from '../overlays/toast-comp'
import { WaitingComp } from '../overlays/waiting-comp'
import { AppEmbedAdapter } from './app-embed-adapter'

const { clock } = await installMemoryHost({ assets: bundledAssets })
const embed = AppEmbedModule.instance
embed.registAdapter(new AppEmbedAdapter(() => {}))

/**
 * Searches only the direct children of the UI root, so undefined means that no such overlay is on
 * screen.
 */
const shown = (type: typeof UiComponent) =>
  ensureUiRoot().children.find((child) => child instanceof type) as UiComponent | undefined

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {})
})

test('alerts, toasts and the waiting overlay come on screen and go as the framework asks', async () => {
  const answer = vi.fn()
  embed.showAlert('确定吗？', { buttonMod: 2 }, (_alert, agreed) => answer(agreed))
  await clock.run(1000)
  expect([embed.getAlertMsg(), embed.hideAlertByTxt('别的')]).toEqual(['确定吗？', false])
  press(shown(AlertComp)?.getChild('btn_agree') ?? null)
  expect(answer).toHaveBeenCalledWith(true)

  // An empty text shows neither an alert nor a toast, though `showToast` still returns true.
  embed.showToast('')
  embed.showToast('已保存')
  embed.showWaiting(0, '加载中...', 0, null, false, 0, 'pay')
  await clock.run(500)
  expect([shown(ToastComp), shown(WaitingComp)]).not.toContain(undefined)
  // The overlay was opened with the source 'pay', so hiding it for another source must leave it
  // up.
  embed.hideWaiting('loading')
  expect(shown(WaitingComp)).toBeDefined()
  embed.hideWaiting('pay')
  // Outlasts the 2 seconds that `showToast` uses by default.
  await clock.run(3000)
  expect([shown(ToastComp), shown(WaitingComp)]).toEqual([undefined, undefined])

  // The message for a player who has to leave his team is an alert, so that he doesn't miss it.
  embed.showToast('已被请离队伍')
  await clock.run(500)
  expect([shown(ToastComp), embed.getAlertMsg()]).toEqual([undefined, '已被请离队伍'])
  expect(embed.hideAlertByTxt()).toBe(true)
})

test('a room is exchanged for one of the same kind', async () => {
  const room = { getId: () => 42 }
  const calculateFastStartRoom = vi.fn(async () => ({}) as never)
  screens.roomMgr = async () => ({ calculateFastStartRoom, getRawRoomInfo: () => room as never }) as never
  // Mode 32 splits into play method 3 and room type 2, and the type serves as both last and
  // favourite type. The empty object counts as a found room, whose raw info then gives the id 42.
  expect(await embed.exchangeGameRoom(32, 218, 7)).toBe(42)
  const wanted = { lastPlayMethod: 3, lastRoomType: 2, favRoomType: 2, lastRoomId: 7, limitPlayMethod: true }
  expect(calculateFastStartRoom).toHaveBeenCalledWith(null, 218, expect.objectContaining(wanted))
})
