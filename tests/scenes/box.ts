/*
 * Sets up the window behind btn_game_22: its options, joining by number, and the history, which is
 * filled on the server before the window opens.
 */
import type { World } from '../support/world'
import type { Scenes } from './scene'

async function press(world: World, ...buttons: string[]): Promise<void> {
  for (const name of ['btn_game_22', ...buttons]) await world.screen.press(name)
  await world.run(500)
}

export default {
  options: (world) => press(world),
  unshuffled: (world) => press(world, 'btn_mode1', 'btn_Tips'),
  async join(world) {
    await press(world, 'btn_Join')
    for (const key of [2, 10, 6, 4]) await world.screen.pick('list_Num', key)
  },
  async history(world) {
    const me = world.user.id
    const names = ['月下听竹', '江上清风', '云深不知处的山间小满', '一叶知秋']
    for (const [set, score] of [3, -9, 6, -6, 12].entries()) {
      // Names move round the seats while scores alternate in sign and add up to zero. In set 1 the
      // player has faceId 3 and gets -(-9) = 9.
      const players = names.map((nickname, faceId) => ({
        userId: me + ((faceId + set) % 4),
        nickname,
        faceId,
        score: faceId % 2 ? -score : score,
      }))
      const begin = world.clock.now() - (5 - set) * 2777000
      world.server.backend.recordings.addBox({ gameId: 218, number: 307518 + set * 91733, begin, ownerId: me, players })
    }
    await press(world, 'btn_Record')
  },
  empty: (world) => press(world, 'btn_Record'),
} satisfies Scenes
