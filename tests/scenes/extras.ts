/*
 * Sets up moments at the table, in private rooms and in ordinary ones: votes, standings, player
 * cards, thrown items, chat and voice. Most scenes sit down, play to a turn or to the end of a
 * set, and then send in the event to be seen. Players are named by view, their place on the
 * screen, which chairAt turns into the chair that the server side uses.
 */
import { opcodes } from '../../src/game218/client/global-def'
import { VoiceMgr } from '../../src/game218/extras/voice/voice-mgr'
import { u8, u16 } from '../../src/net/core/byte-archive'
import { mvc } from '../../src/net/core/mvc'
import { chairAt, openPrivateRoom, roomTable } from '../support/private-table'
import { playUntil, sitDown } from '../support/seated'
import type { World } from '../support/world'
import type { Scenes } from './scene'

async function atMyTurn(world: World): Promise<void> {
  await playUntil(world, () => world.table.isMyTurn)
  await world.run(2500)
}

async function card(world: World, view: number): Promise<void> {
  world.user.give(1013, 12)
  // The last argument is in seconds, hence the division: 94000 ahead is a little over 26 hours.
  world.user.give(5, 1, Math.floor(world.clock.now() / 1000) + 94000)
  await sitDown(world)
  await atMyTurn(world)
  world.table.press(`comp_player${view}.loader_head`)
  await world.run(500)
}

/** Shows the standings after a set, in which the player and his partner have `total` points each. */
async function standings(world: World, total: number): Promise<void> {
  await openPrivateRoom(world, 1)
  await playUntil(world, () => world.table.ends.length)
  // The totals are overwritten before btn_Again leads on to the standings. With 36, players of a
  // truthy type get 36 and the others -36; 0 makes a draw.
  for (const player of world.table.ends[0]!.playerData) player.totalScore = player.type ? total : -total
  await world.run(2000)
  world.table.press('btn_Again')
  await world.run(1000)
}

async function bursts(world: World, props: number[]): Promise<'now'> {
  await sitDown(world)
  await atMyTurn(world)
  for (const [view, propId] of props.entries())
    mvc.send('UseInteractiveItem', { useViewId: (view + 1) % 4, targetViewId: view, propId, count: 1, isLocal: true })
  await world.run(700)
  mvc.send('UseInteractiveItem', { useViewId: 3, targetViewId: 1, propId: 1015, count: 10 })
  await world.run(450)
  return 'now'
}

export default {
  async waiting(world) {
    await openPrivateRoom(world)
    return 'now'
  },
  async record(world) {
    await openPrivateRoom(world)
    await playUntil(world, () => world.table.ends.length)
    await atMyTurn(world)
    world.table.press('round_info_comp')
  },
  async vote(world) {
    await openPrivateRoom(world)
    await atMyTurn(world)
    roomTable(world).askToDissolve(chairAt(world, 2), '')
    // Chair numbers come from views 2 and 3, so one opponent's request is already answered by
    // another player when the scene stops.
    roomTable(world).answerVote(chairAt(world, 3), true)
    await world.run(600)
    return 'now'
  },
  async points(world) {
    await openPrivateRoom(world)
    await playUntil(world, () => world.table.ends.length)
    await world.run(2400)
  },
  win: (world) => standings(world, 36),
  draw: (world) => standings(world, 0),
  loss: (world) => standings(world, -1280),
  own: (world) => card(world, 0),
  right: (world) => card(world, 1),
  left: (world) => card(world, 3),
  bursts: (world) => bursts(world, [1028, 1016, 1012, 1023]),
  async chat(world) {
    await sitDown(world)
    await atMyTurn(world)
    for (const [view, code] of [105, 108, 103, 53].entries())
      roomTable(world).sendAll(opcodes.SUB_S_SHORT_MSG, u16(chairAt(world, view)), u8(code))
    await world.run(600)
    return 'now'
  },
  async voice(world) {
    await openPrivateRoom(world, 8, 'RealTimeVoice=1')
    await atMyTurn(world)
    // All players share one openId, so the single entry in speakersSet marks everybody as
    // speaking. The state must be in place before the update is sent.
    for (const player of world.table.client!.playerList) player.openId = 'speaker'
    const muteState = { muteEarphone: false, muteMicrophone: true }
    Object.assign(VoiceMgr.instance, { isInVoiceRoom: true, muteState, speakersSet: new Set(['speaker']) })
    mvc.send('VoiceSpeakersUpdate')
  },
} satisfies Scenes
