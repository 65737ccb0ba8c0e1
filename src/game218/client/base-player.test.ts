/*
 * Checks the shortened name of a player, and that his balance is read from the room's object until
 * `reset` lets go of it.
 */
import '../../framework'
import { expect, test } from 'vitest'
import { GameUser } from '../../net/room/model/game-user'
import { BasePlayer } from './base-player'

test.each([
  ['', ''],
  ['六个字的名字', '六个字的名字'],
  ['七个字的长名字', '七个字的长名...'],
  ['六个字的名😀', '六个字的名😀'],
])('the name "%s" is shown as "%s"', (name, shown) => {
  // The limit of six counts whole characters: the name with the emoji has seven UTF-16 units but
  // stays uncut.
  const player = new BasePlayer()
  player.strName = name
  expect(player.strShowName).toBe(shown)
})

test('a balance follows the room until the chair is empty', () => {
  const user = Object.assign(new GameUser(), { happyBean: 20000 })
  const player = new BasePlayer(user)
  Object.assign(user, { happyBean: 30000 })
  expect([player.wealth, player.strShowHb]).toEqual([30000, '3万'])
  player.chairData.cardList = [1]
  // `reset` must also clear `dwWealth`, or `wealth` would fall back to the 20000 copied by the
  // constructor.
  player.reset()
  expect([player.wealth, player.chairData.cardList, player.chairData.doubleTimesGameTimes]).toEqual([0, [], 1])
})
