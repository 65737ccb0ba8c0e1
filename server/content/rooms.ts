import type { GameSeed, NodeSeed, RoomSeed } from '../lobby/game-tree'

export const GAME = 218
const NO_LIMIT = 2100000000
/** The room option `MATCHING` makes the server find a table for a player, instead of seating him at once. */
const MATCHING = 0x5000

const games: GameSeed[] = [{ id: GAME, name: '翻簇', key: 'tamblo', sort: 1 }]

/**
 * The variants of the game. In rooms above grade 1, the base score is multiplied by `stake`. The variant without
 * shuffling has a low `stake`, because its hands have many bombs, which raise the score.
 */
const methods = [
  { method: 1, name: '经典翻簇', stake: 1 },
  { method: 3, name: '不洗牌', stake: 0.4 },
  { method: 6, name: '八红桃', stake: 1 },
]

/**
 * The grades of the rooms.
 * - `grade`: also the room type by which the hall sorts the rooms.
 * - `baseScore`: from grade 2 on, a player can lose so much in one hand that the app offers him a rebate
 *   ("greatRebate").
 * - `maxBeans`: high enough in grade 1 for a newcomer who has received all his gifts, and in grade 2 for a player whose
 *   coins an item has topped up.
 */
const grades = [
  { grade: 1, name: '新手场', baseScore: 10, minBeans: 1000, maxBeans: 100000, population: 3268 },
  { grade: 2, name: '初级场', baseScore: 500, minBeans: 10000, maxBeans: 600000, population: 5120 },
  { grade: 3, name: '中级场', baseScore: 2000, minBeans: 200000, maxBeans: 3000000, population: 4406 },
  { grade: 4, name: '高级场', baseScore: 20000, minBeans: 2000000, maxBeans: NO_LIMIT, population: 1873 },
  { grade: 5, name: '大师场', baseScore: 50000, minBeans: 5000000, maxBeans: NO_LIMIT, population: 642 },
]

/** Tag of rooms whose base score can rise during a game. The hall writes "起" ("from") behind their base score. */
const FLOATING = 8

const stationId = (method: number) => 100 + method
const roomId = (method: number, grade: number) => 2180000 + method * 10 + grade

/** The rooms that the hall lists. Only the classic game has a room of grade 5, for masters. */
const places = methods.flatMap(({ method, stake }) =>
  grades
    .filter(({ grade }) => grade < 5 || method === 1)
    .map((room) => ({ method, ...room, baseScore: room.baseScore * (room.grade > 1 ? stake : 1) })),
)

/** The room for teams of two. No room list shows this room, because players enter it from the team screen. */
const TEAM = { id: roomId(4, 1), name: '组队2V2', properties: 'PlayMethod=4&RoomType=1&BlackList=all' }
/**
 * The room of all private tables. No room list shows this room. The room still has a node and a `RoomType`, because the
 * list of replays leaves out the hands of rooms that lack one of the two.
 */
const FRIENDS = { id: 2180100, name: '好友房', properties: 'PlayMethod=5&RoomType=1&BlackList=all' }

const nodes: NodeSeed[] = [
  { id: 1, parent: 0, type: 2, name: '翻簇', data: GAME, sort: 1, properties: '' },
  ...methods.map(({ method, name }, sort) => ({
    id: stationId(method),
    parent: 1,
    type: 3,
    name,
    data: 0,
    sort,
    properties: `PlayMethod=${method}`,
  })),
  ...places.map(({ method, grade, name }) => ({
    id: roomId(method, grade),
    parent: stationId(method),
    type: 4,
    name,
    data: roomId(method, grade),
    sort: grade,
    behave: grade,
    properties: `PlayMethod=${method}&RoomType=${grade}&RoomTag=${grade === 5 ? FLOATING : 0}`,
  })),
  { ...TEAM, parent: 1, type: 4, data: TEAM.id, sort: 9 },
  { ...FRIENDS, parent: 1, type: 4, data: FRIENDS.id, sort: 10 },
]

const rooms = (port: number): RoomSeed[] => {
  const common = { port, gameId: GAME, scoreType: 3, capacity: 10000 }
  return [
    ...places.map(({ method, grade, ...room }) => ({
      ...common,
      ...room,
      id: roomId(method, grade),
      sort: grade,
      // In the first grade, players get a seat at once, without a search for a table.
      options: grade === 1 ? 0 : MATCHING,
      roomMode: method * 10 + grade,
      fee: room.baseScore / 5,
      doubling: grade > 1,
      bombsCount: grade > 1,
      ...(room.maxBeans < NO_LIMIT && { promotion: { score: 0.8 * room.maxBeans, mode: method * 10 + grade + 1 } }),
    })),
    {
      ...common,
      id: FRIENDS.id,
      name: FRIENDS.name,
      sort: 9,
      population: 0,
      hasBoxes: true,
      baseScore: 1,
      minBeans: 0,
      maxBeans: NO_LIMIT,
      options: 0,
      roomMode: 11,
    },
    {
      ...common,
      id: TEAM.id,
      name: TEAM.name,
      sort: 10,
      population: 512,
      fee: 2,
      doubling: true,
      bombsCount: true,
      baseScore: 10,
      minBeans: 1000,
      maxBeans: NO_LIMIT,
      options: MATCHING,
      roomMode: 41,
    },
  ]
}

/**
 * The number of coins that the cheapest room requires. Players with fewer coins get relief, which is a gift of free
 * coins.
 */
export const BROKEN_LINE = Math.min(...grades.map(({ minBeans }) => minBeans))

/** The `minBeans` of the highest room that a player with this many coins can enter. */
export const highestMinimumUpTo = (coins: number): number =>
  Math.max(...grades.map(({ minBeans }) => minBeans).filter((minimum) => minimum <= coins))

export const gameTree = (port: number) => ({
  games,
  rooms: rooms(port),
  nodes,
  messages: [
    { content: '欢迎来到翻簇，文明游戏，快乐翻倍！', timeRange: '', priority: 1, repeatTimes: 1 },
    { content: '适度游戏益脑，沉迷游戏伤身，请合理安排时间。', timeRange: '', priority: 1, repeatTimes: 1 },
  ],
})
