/*
 * Checks which component `enterGame` picks from a prefab, and that the game's node joins `place`
 * only if an entry was found. A sole component is taken whatever its name, while among several
 * only the name GameEntryComponent counts.
 */
import { expect, test, vi } from 'vitest'
import { Component } from '../../platform/engine/component'
import { Node } from '../../platform/engine/node'
import { registerComponent } from '../../platform/engine/prefab'
import { installMemoryHost } from '../../platform/host/memory'
import { enterGame } from './game-loader'

class Entry extends Component {
  readonly heard = vi.fn()
  setEntryMode(mode: string, replayCtx?: unknown): void {
    this.heard(mode, replayCtx)
  }
}
/**
 * Has no `setEntryMode`, so it can open a game but not a replay.
 */
class Plain extends Component {}

await installMemoryHost()
registerComponent('GameEntryComponent', Entry)
registerComponent('Plain', Plain)
registerComponent('Other', Plain)

test.each([
  ['the only component', ['Plain'], 'game', 'Plain'],
  ['the one of that name among several', ['Plain', 'GameEntryComponent'], 'replay', 'GameEntryComponent'],
  ['none when several have other names', ['Plain', 'Other'], 'game', undefined],
  ['none that can not show a recording', ['Plain'], 'replay', undefined],
] as const)('a game is entered by %s', (_what, components, mode, expected) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const place = new Node()
  const replay = { gameId: 218 } as never
  const game = enterGame(
    { type: 'component', w: 1, h: 1, children: [], components: [...components] },
    place,
    mode,
    replay,
  )
  // When `enterGame` returns null, the name is undefined and `place` must stay empty.
  expect([game?.entry.name, place.numChildren]).toEqual([expected, expected ? 1 : 0])
  // Only the second row reaches this check, since the other entries are `Plain` or missing.
  if (game?.entry instanceof Entry) expect(game.entry.heard).toHaveBeenCalledWith(mode, replay)
})
