/*
 * Shows the hall for a new player, for a regular one and with changed switches. Scenes for the
 * regular player go through full first, and the others work on the hall as it stands.
 */
import { makeRegular } from '../../server/content/players'
import { BaseActivity } from '../../src/hall/common/base-activity'
import { gDef } from '../../src/net/defs/g-def'
import { PlazaMessageMgr } from '../../src/shell/overlays/plaza-message-mgr'
import type { World } from '../support/world'
import type { Scenes } from './scene'

async function full(world: World): Promise<void> {
  makeRegular(world.server.backend.accounts.get(world.user.id)!, world.clock.now())
  // The account is changed on the server, so the player logs in again to bring the change to the
  // client.
  await world.logout()
  await world.login()
  await world.run(2000)
}

export default {
  plain: () => {},
  full,
  async marquee(world) {
    await full(world)
    world.user.change({ nickname: '月下听竹又一年' })
    await world.run(1000)
    PlazaMessageMgr.instance.onGetFloatMsg({
      msgType: gDef.MessageType.MSG_TYPE_SYSTEM,
      flag: 0,
      strMsg: '系统消息：服务器将于今晚24:00开始维护',
    })
    world.app.mvc.send('hotupdate_progress', {
      bundleName: '',
      gameId: 218,
      progress: 0.4,
      downloadedBytes: 0,
      totalBytes: 0,
    })
    // Stops while the notice and the download at 40 percent are both on their way.
    await world.run(900)
    return 'now'
  },
  async rooms(world) {
    await full(world)
    await world.screen.press('btn_game_1')
  },
  async switched(world) {
    // The switches and the added activity come before show_hall_main, so the hall is shown with
    // them in place.
    Object.assign(world.app.configMgr.appSwitch, { race: true, eightwild: false })
    world.app.ServiceCenter.instance.getService('ActivityService')!.addActivity(new BaseActivity('JoyCenter'))
    world.app.mvc.send('show_hall_main')
  },
  more: ({ screen }) => screen.press('btn_game_12'),
} satisfies Scenes
