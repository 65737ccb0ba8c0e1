/*
 * Checks the choice of popups after a login and on both sides of the limit: 179999 ms away gives
 * none, 180000 ms gives a chain.
 */
import { expect, test } from 'vitest'
import { popupOccasion } from './popup-occasion'

test.each([
  ['', 0, { scene: 'signInPlaza', fromScene: '登录大厅' }],
  ['game', 179999, null],
  ['game', 180000, { scene: 'backPlaza', fromScene: '结算页面返回二级房间' }],
  ['replay', 180000, { scene: 'backPlaza', fromScene: '回放返回二级房间' }],
] as const)('who left for "%s" and is back after %i ms meets %o', (reason, timeAway, occasion) => {
  expect(popupOccasion(reason, timeAway)).toEqual(occasion)
})
