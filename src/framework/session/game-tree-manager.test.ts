/*
 * Builds small trees of games, stations and rooms in the shared `theObjectMgr` and checks which
 * room `gameTreeManager` picks from them. A room's node carries only the room's id as its data;
 * scores and population are on the room object. Each test that needs a tree adds its nodes first
 * and then calls `buildTree`.
 */
import { beforeEach, expect, test } from 'vitest'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { define } from '../core/define'
import { laterSingletons } from '../core/later-singletons'
import { gameTreeManager } from './game-tree-manager'

const GAME = 2
const STATION = 3
const ROOM = 4
/**
 * Goes on counting through all tests. It serves as both id and sort value, so siblings are
 * numbered in the order in which they were added.
 */
let lastNode = 0

function node(parent: number, type: number, data: number, properties = ''): number {
  const added = theObjectMgr.createGameTreeNode(++lastNode)
  added.setParentId(parent)
  added.setType(type)
  added.setData(data)
  added.setSort(lastNode)
  added.setExtendProperties(properties)
  return lastNode
}

/**
 * Adds a station with a room for each number in `occupied`, the percentage of its places that are taken. The rooms of
 * station 2 have the ids 20, 21 and so on.
 */
function station(game: number, id: number, minScore: number, ...occupied: number[]): void {
  const parent = node(game, STATION, 0)
  occupied.forEach((population, index) => {
    const room = theObjectMgr.createRoom(id * 10 + index)
    Object.assign(room, { minScore, maxScore: 100000, population, maxCapacity: 100 })
    node(parent, ROOM, room.getId())
  })
}

// The object manager and `laterSingletons` outlive a test, so nodes and a chosen station would
// otherwise leak into the next one.
beforeEach(() => {
  theObjectMgr.clear()
  define.GameId = 218
  laterSingletons.roomCtrl = { hallNode: null } as never
})

// A score of 8000 reaches station 2 (5000) but not station 3 (20000). There 70 wins over 50 and
// 90, and of two equal rooms the first wins. 900 is below every minimum and 200000 above every
// maximum, which gives 0.
test.each([
  [[50, 70, 90], 8000, 21],
  [[85, 95], 8000, 20],
  [[90, 60, 75], 8000, 22],
  [[70, 70], 8000, 20],
  [[50], 900, 0],
  [[50], 200000, 0],
])('recommends the dearest station, and there among rooms that are %j full', (occupied, score, roomId) => {
  const game = node(0, GAME, 218)
  station(game, 1, 1000, 50)
  station(game, 2, 5000, ...occupied)
  station(game, 3, 20000, 50)
  theObjectMgr.buildTree()
  expect(gameTreeManager.getRecommendRoomId('x', score)).toBe(roomId)
})

test('a room is replaced by one of the chosen station, else by one as dear beside it', () => {
  const game = node(0, GAME, 218)
  station(game, 1, 1000, 10, 20, 30)
  station(game, 2, 5000, 10, 20)
  // Rooms 20 and 21 now differ in price, so 21 can replace 20 only because their station is the
  // chosen one.
  theObjectMgr.getRoom(21)!.minScore = 6000
  theObjectMgr.buildTree()
  expect([gameTreeManager.getBrotherId(10, []), gameTreeManager.getBrotherId(10, [11])]).toEqual([11, 12])
  expect([gameTreeManager.getBrotherId(10, [11, 12]), gameTreeManager.getBrotherId(99, [])]).toEqual([-1, -1])
  laterSingletons.roomCtrl.hallNode = gameTreeManager.findRoomNode(gameTreeManager.root, 20)!.getParent()
  expect(gameTreeManager.getBrotherId(20, [])).toBe(21)
  // The player has moved on to a room of another station than the chosen one.
  expect(gameTreeManager.getBrotherId(10, [])).toBe(11)
  theObjectMgr.getRoom(10)!.maintaining = true
  expect(gameTreeManager.getBrotherId(10, [])).toBe(-1)
})

// An escaped value is decoded, while an empty value and a key without `=` are left out, so the
// last `url` doesn't overwrite the first.
test('reads the properties of a node', () => {
  expect({ ...gameTreeManager.parseExtendProperties('a=1&url=x%3Dy&b=&url') }).toEqual({ a: '1', url: 'x=y' })
})
