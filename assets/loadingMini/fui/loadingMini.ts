/*
 * Reuses the loading screen with a shorter line of versions and two links in place of the login
 * panel. Its scenery still comes from the package loadingApp.
 */
import { link, uiPackage } from '../../kit'
import { loadingScreen } from '../../loadingApp/fui/loadingApp'

export default uiPackage('loadingMini', {
  Main: loadingScreen('版本 {AppVersion}  内容 {ConfigVersion}', [
    link('btn_age', '适龄提示', { x: 150, y: 22, by: 12 }),
    link('btn_repair', '修复游戏', { x: 274, y: 22, by: 12 }),
  ]),
})
