/*
 * Feeds node lists, rooms and packed records to an `ObjectMgr` and checks the resulting tree,
 * player counts and room fields. The helper `lobby` plays the part of an arriving list: it fills
 * in the pending nodes and then calls `buildTree`. Passing it an existing store shows what a
 * second list does to the first.
 */
import { expect, test } from 'vitest'
import { ByteArchive, i32, u8, u16 } from '../../core/byte-archive'
import { ClientPacket } from '../../core/client-packet'
import { CustomSerializer } from '../../core/custom-serializer'
import { writeLengthForm } from '../../core/length-update'
import { GameDefine } from '../../defs/game-define'
import { UpdateDefine } from '../../defs/update-define'
import { ObjectMgr } from './object-mgr'
import { roomInfoFields } from './room-info'

const { GTI_GAME, GTI_ROOM, GTI_STATION } = GameDefine

/** A lobby whose node list has arrived: [id, parent, sort, type, data]. */
function lobby(nodes: number[][], store = new ObjectMgr()): ObjectMgr {
  for (const [id, parent, sort, type, data] of nodes) {
    const node = store.createGameTreeNode(id!)
    node.setParentId(parent!)
    node.setSort(sort!)
    node.setType(type ?? GTI_STATION)
    node.setData(data ?? 0)
  }
  store.buildTree()
  return store
}

const childIds = (store: ObjectMgr, id = 0) =>
  store
    .getGameTreeRoot()!
    .findNode(id)!
    .map((child) => child.getId())

test('children stand by their sort keys, then by their ids; what no parent leads to is left out', () => {
  const store = lobby([
    [5, 0, 2],
    [3, 0, 2],
    [9, 0, 1],
    [4, 3, 0],
    [6, 77, 0],
    [7, 8, 0],
    [8, 7, 0],
    [0, 0, 0],
  ])
  // Node 9 has sort key 1. Nodes 3 and 5 share key 2, so the lower id goes first although 5
  // arrived earlier.
  expect(childIds(store)).toEqual([9, 3, 5])
  expect(childIds(store, 3)).toEqual([4])
  // Parent 77 doesn't exist, and 7 and 8 name only each other as parent, so the walk from the root
  // reaches none of them.
  expect([6, 7].map((id) => store.getGameTreeRoot()!.findNode(id))).toEqual([null, null])

  expect(childIds(lobby([[2, 0, 0]], store)), 'the next list takes its place').toEqual([2])
})

test('a game is known by the first node that the building of the tree reaches', () => {
  const store = lobby([
    [7, 0, 0],
    [40, 7, 0, GTI_GAME, 301],
    [8, 0, 0, GTI_GAME, 301],
  ])
  // Nodes 7 and 8 have equal keys, so 7 comes first, and its child 40 is linked before the walk
  // gets to 8.
  expect(store.getGameTreeNodeByGameId(301)!.getId()).toBe(40)
  // No game 301 was created in this store, so the node has no item.
  expect(store.getGameTreeNodeByGameId(301)!.getItemPtr()).toBeNull()
})

test('the players of a room count in all nodes above it, those of the latest list', () => {
  const store = new ObjectMgr()
  const room = store.createRoom(12)
  room.setPopulation(30)
  lobby(
    [
      [8, 0, 0, GTI_GAME, 301],
      [9, 8, 0, GTI_ROOM, 12],
    ],
    store,
  )
  lobby(
    [
      [1, 0, 0, GTI_GAME, 301],
      [2, 1, 0, GTI_ROOM, 12],
      [3, 1, 0, GTI_ROOM, 99],
    ],
    store,
  )
  const counts = () => [0, 1, 2, 3].map((id) => store.getGameTreeRoot()!.findNode(id)!.getOnlineCount())
  // The root would show 60 if the first list still counted. Node 3 stands for room 99, which the
  // store doesn't know, and adds nothing.
  expect(counts()).toEqual([30, 30, 30, 0])
  expect(room.getNode()!.getItemPtr()).toBe(room)
  expect([store.getGameTreeNodeByGameId(301)!.getId(), room.getNode()!.getId()]).toEqual([1, 2])

  const update = new ClientPacket()
  const { GAMEROOM_FIELD_POPULATION, GAMEROOM_FIELD_STATUS } = UpdateDefine
  writeLengthForm(new ByteArchive(update), roomInfoFields, {
    [GAMEROOM_FIELD_POPULATION]: 50,
    [GAMEROOM_FIELD_STATUS]: 1,
  })
  room.updateField(update)
  // The room's update alone must reach the tree, without another `buildTree`: the change of 20
  // goes from node 2 to nodes 1 and 0.
  expect(counts()).toEqual([50, 50, 50, 0])
  expect(room.isFieldUpdate(GAMEROOM_FIELD_STATUS)).toBe(true)
})

test('a shorter room record leaves alone what it does not carry', () => {
  const packet = new ClientPacket()
  const record = new ByteArchive(packet)
  const write = (capacity: number, ...more: unknown[]) => {
    packet.clear()
    record.clear()
    CustomSerializer.MfcSaveString(record, '初级场')
    CustomSerializer.MfcSaveString(record, '10.0.0.1;10.0.0.2;')
    record.push([u16(8001), 301, u8(GameDefine.ST_HAPPYBEAN), u16(capacity), ...more])
  }
  const room = new ObjectMgr().createRoom(12)
  write(200, 1, 2, 3, i32(-4), '甲', '乙', i32(1000), i32(-1))
  room.loadFromServer(packet)
  // This record ends after the capacity, so the values after it must remain from the first one.
  write(300)
  room.loadFromServer(packet)

  expect(room).toMatchObject({ name: '初级场', serverPort: 8001, gameId: 301, scoreType: 3, maxCapacity: 300 })
  expect(room).toMatchObject({ merchantId: 3, sort: -4, displayField2: '乙', minScore: 1000, maxScore: -1 })
  expect([0, 1, 2, 5].map((i) => room.getServerAddr(i))).toEqual(['10.0.0.1', '10.0.0.2', '', ''])
  // The text ends with a separator, which makes a third, empty address.
  expect(room.getServerAddrCount()).toBe(3)
})
