import { room } from '../src/hall/rooms/test-tree'
import { theObjectMgr } from '../src/net/lobby/model/object-mgr'
import { hallOnPage } from './world-page'

const world = await hallOnPage()
const classic = theObjectMgr.getGameTreeNodeByGameId(218)!.getChild(0)!
const wanted = Number(location.search.slice(1))
// The back end has five rooms, so only the others are added.
for (let count = 5; count < wanted; count++)
  classic.addChild(room(100 + count, { minScore: count * 300, displayField1: '500' }))

Object.assign(window, {
  /** Taps the button for the room list and waits until the frame after it is drawn. */
  async openRooms(): Promise<void> {
    await new Promise(requestAnimationFrame)
    world.app.driver.press(world.screen.find('btn_game_1'))
    world.clock.advance(16)
    await new Promise((done) => setTimeout(done))
  },
})
