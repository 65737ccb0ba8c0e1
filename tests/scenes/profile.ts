/*
 * Shows the profile, the backpack and the VIP pages, for a player who owns much and for one who
 * owns nothing. `dress` fills the user and logs in again, `at` then follows a link inside the app
 * and presses buttons in order, and `profile` is `at` with the link of the profile window. Scenes
 * for a newcomer skip `dress` and jump at once.
 */
import { dressUpPictures } from '../../assets/dressUp/drawn'
import { giveItem, SLOT } from '../../server/content/items'
import { gDef } from '../../src/net/defs/g-def'
import { UiBox } from '../../src/platform/ui/box'
import { UiLoader } from '../../src/platform/ui/loader'
import { ensureUiRoot } from '../../src/platform/ui/root'
import { PlazaMessageMgr } from '../../src/shell/overlays/plaza-message-mgr'
import { UrlJumper } from '../../src/shell/start/url-jumper'
import { ROOM } from '../support/seated'
import type { World } from '../support/world'
import type { Scenes } from './scene'

const FRAMES = [2243, 2201, 2229, 3206, 20201104, 2214, 2618, 21851, 2235, 2617]

/** Turns the player into one of long standing, who wears something of each kind. */
async function dress(world: World): Promise<void> {
  const { user } = world
  // The items are given before the slots below refer to some of them, as with 2243, 2106 and 2701.
  for (const id of [...FRAMES, 2503, 2106, 20201101, 2701, 2902, 2904, 34, 2012, 5])
    giveItem(user, id, 1, Math.floor(world.clock.now() / 1000))
  Object.assign(user.profile, {
    nickname: '月下听竹',
    faceId: 3,
    beans: 301285000,
    gold: 1280,
    tickets: 15,
    charm: 286,
  })
  Object.assign(user.record, { score: 230, win: 544, lost: 480 })
  // An expiry of 2 ** 32 lies far ahead; `frozen` sets it to 1 to end the membership.
  Object.assign(user.vip, { level: 11, point: 262300, expiry: 2 ** 32 })
  user.slots.set(SLOT.headFrame, 2243).set(SLOT.scene, 2106).set(SLOT.cardFace, 2701)
  // The profile, record, VIP and slots were written directly, so a new login lets the app start
  // from them.
  await world.logout()
  await world.login()
}

/** Follows a link inside the app, and then presses buttons. */
const at =
  (link: string, ...buttons: string[]) =>
  async (world: World) => {
    await dress(world)
    // The five seconds after the jump come before the first button, and each press gets half a
    // second, because a later button may lie in what the earlier one opened.
    UrlJumper.jump(`qzgame://${link}`)
    await world.run(5000)
    for (const name of buttons) {
      await world.screen.press(name)
      await world.run(500)
    }
  }

const profile = (...buttons: string[]) => at('goto_userInfo', ...buttons)

export default {
  window: profile(),
  // `void` drops what the jump returns, so the scene itself returns nothing.
  newcomer: () => void UrlJumper.jump('qzgame://goto_userInfo'),
  heads: profile('btn_change'),
  title: profile('btn_honorary'),
  items: profile('btn_backpack'),
  frames: profile('btn_backpack', 'btn_head'),
  tables: profile('btn_backpack', 'btn_scene'),
  async nothing({ screen, run }) {
    // The player is not dressed here, so the backpack shows only what a new player has.
    UrlJumper.jump('qzgame://goto_userInfo?infoType=package')
    await run(1000)
    await screen.press('btn_card')
  },
  bank: profile('btn_assetbank', 'btn_cut', 'btn_cut'),
  vip: at('goto_aristocrat'),
  noVip: () => void UrlJumper.jump('qzgame://goto_aristocrat'),
  async frozen(world) {
    await at('goto_aristocrat')(world)
    // The membership ends while the page is already open, so the picture shows how the page takes
    // the change.
    world.user.changeVip({ expiry: 1 })
    await world.run(5000)
  },
  framePreview: at('goto_aristocrat', 'btn_icon'),
  async scenePreview(world) {
    await at('goto_aristocrat')(world)
    await world.screen.pick('list_switch', 9)
    await world.screen.press('btn_icon')
  },
  async overlays(world) {
    await dress(world)
    await world.run(5000)
    // The message carries its content as JSON text inside a field, not as an object.
    const strMsg = JSON.stringify({ userId: 1, level: 15, nickname: '山间小满' })
    const msgType = gDef.MessageType.MSG_TYPE_ARISTOCRAT_LOGIN
    PlazaMessageMgr.instance.insertPlazaMsg({ msgType, flag: gDef.MSG_FLAG_SHOW_SCROLLER, strMsg })
    await world.run(600)
  },
  async banner(world) {
    await dress(world)
    // Lets what the login brings up pass, so that the level change below is seen alone.
    await world.run(5000)
    world.user.changeVip({ level: 12, point: 400000 })
    await world.run(1500)
  },
  async table(world) {
    await dress(world)
    world.user.change({ beans: 15000 })
    await world.enterRoom(ROOM.plain)
    await world.run(6000)
  },
  catalogue() {
    const sheet = ensureUiRoot().addChild(new UiBox({ fill: '#0F2A2B' }))
    sheet.setSize(1364, 768)
    // Several entries may share one picture; the set keeps each source once, in the order of first
    // use.
    for (const [i, src] of [...new Set(Object.values(dressUpPictures).map(({ src }) => src))].entries()) {
      const picture = sheet.addChild(new UiLoader())
      picture.setSize(104, 104)
      // Thirteen to a row: picture 14 stands in column 1 of row 1, at x 110 and y 114. A full row
      // ends at 1358, inside the sheet's 1364.
      picture.setPosition(6 + (i % 13) * 104, 6 + Math.floor(i / 13) * 108)
      picture.url = src
    }
  },
} satisfies Scenes
