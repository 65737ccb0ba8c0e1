/*
 * Checks the pure rules behind the team's page with tables of cases: who may start a game, how
 * long names are cut, and which button lies at a point of the canvas.
 */
import { expect, test } from 'vitest'
import { TeamUser } from '../../net/lobby/model/team'
import { canvasButtonAt, fitNickname, startRefusal } from './team-rules'

/**
 * By default a member is ready and has exactly the 1000 coins that `room` demands, so each case
 * names only what differs.
 */
const member = (id: number, more: Partial<TeamUser> = {}) =>
  Object.assign(new TeamUser(id), { nickname: `玩家${id}`, teamStatus: 0, happyBean: 1000, wealth: 0, ...more })
const room = { min: 1000, max: 5000, countsCoins: true }

// Player 1 is the one who looks at the page. Both limits are inclusive: 1000 and 5000 pass, 999
// and 5001 don't. If one member has too few coins and another too many, the shortage is reported.
test.each([
  [[member(1), member(2, { happyBean: 5000 })], room, null],
  [[member(1)], room, '邀请队友后才可开始游戏'],
  [[member(1), member(2, { teamStatus: 1 })], null, '有队员未准备'],
  [[member(1), member(2)], null, '暂无组队房间'],
  [[member(1, { happyBean: 5001 }), member(2, { happyBean: 999 })], room, '玩家2金币不足'],
  [[member(1), member(2)], { ...room, countsCoins: false }, '玩家1金币不足'],
  [[member(1, { happyBean: 5001 }), member(2)], room, '您的金币超过房间上限，无法进入'],
  [[member(1), member(2, { happyBean: 5001 })], room, '队友的金币超过房间上限，无法进入'],
])('why a team cannot start, case %#', (members, limits, refusal) => {
  expect(startRefusal(members, 1, limits)).toBe(refusal)
})

// A cut name keeps four Chinese characters or nine Latin letters, and an emoji is never split.
test.each([
  ['月下听竹风', '月下听竹风'],
  ['一二三四五六七八九十', '一二三四…'],
  ['abcdefghijkl', 'abcdefghi…'],
  ['a😀😀😀😀😀😀', 'a😀😀😀😀…'],
])('%s is shown as %s', (name, shown) => {
  expect(fitNickname(name)).toBe(shown)
})

test.each([
  [93, 279, false, 'authorize'],
  [300, 40, false, null],
  [417, 421, true, 'invite'],
  [300, 90, true, null],
  [0, 436, true, 'others'],
])('the canvas at %d, %d (authorised: %s) has %s', (x, y, isAuthorized, button) => {
  expect(canvasButtonAt({ x, y }, isAuthorized)).toBe(button)
})
