import { gDef } from '../../src/net/defs/g-def'
import { PlazaMessageMgr } from '../../src/shell/overlays/plaza-message-mgr'
import { makeUpActivities } from '../made-up-activities'
import type { World } from '../world'
import type { Scenes } from './scene'

async function full(world: World): Promise<void> {
  const { tips } = await makeUpActivities(world)
  tips.Activity.showRedPoint()
  tips.Task.showRedPoint()
  tips.AdWelfare.showNumTip(5)
  tips.Message.showNumTip(12)
  tips.PiggyBank.showTextTip('可领取')
}

export default {
  plain: () => {},
  full,
  async marquee(world) {
    await full(world)
    world.user.change({ nickname: '月下听竹又一年', beans: 1285000, gold: 1280 })
    world.user.changeVip({ level: 3, point: 1200, expiry: 2 ** 32 })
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
    await world.run(900)
    return 'now'
  },
  async rooms(world) {
    await full(world)
    await world.screen.press('btn_game_1')
  },
  more: ({ screen }) => screen.press('btn_game_12'),
} satisfies Scenes
