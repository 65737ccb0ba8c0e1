/*
 * Checks the module's fallback values without an adapter, then its calls to an adapter that has
 * only `showAlert`.
 */
import { expect, test, vi } from 'vitest'
import { AppEmbedModule, type EmbedAdapter } from './app-embed-module'

test('answers with nothing until the shell is there, then hands on', async () => {
  const shell = new AppEmbedModule()
  shell.showToast('')
  shell.showRules('')
  expect(shell.openShop('zb')).toBe(false)
  expect(shell.convertGivepkgToRewards([{ item_type: 1 }])).toEqual([])
  expect(await shell.getHeadFrameComp(5, 1)).toBe(null)
  expect(await shell.exchangeGameRoom(61, 218, 9)).toBe(0)

  const showAlert = vi.fn()
  shell.registAdapter({ showAlert } as Partial<EmbedAdapter> as EmbedAdapter)
  shell.showRules('rules')
  const options = { title: '规则', buttonMod: 0, showCloseBtn: true, textAlignMod: 0 }
  // `showRules` passes no callback, hence the undefined.
  expect(showAlert).toHaveBeenCalledWith('rules', options, undefined)
  // `hideAlert` and `getAlertMsg` are optional in an adapter, so the fallbacks still apply after
  // registering.
  expect([shell.hideAlertByTxt(), shell.hasAlertMsgChannel, shell.getAlertMsg()]).toEqual([false, false, null])
})
