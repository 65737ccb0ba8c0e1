import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import type { ReplayContext } from '../../framework/services/replay-service'
import type { Component } from '../../platform/engine/component'
import type { Node } from '../../platform/engine/node'
import { instantiate, type PrefabDef } from '../../platform/engine/prefab'

export type EntryMode = 'game' | 'replay'

/**
 * The component that opens a game. Before the component starts, `setEntryMode` tells it whether to show a game or a
 * replay.
 */
interface GameEntry extends Component {
  setEntryMode?(mode: EntryMode, replayCtx?: ReplayContext): void
}

export async function loadGamePrefab(gameId: number, mode: EntryMode = 'game'): Promise<PrefabDef> {
  const service = getService('ResService')
  if (!service) throw new Error('ResService 未注册')
  // Only a replay needs to load the game's script here. For a game, the script was loaded before the player entered the
  // room.
  if (mode === 'replay') await service.loadBundle(`script${gameId}`)
  return service.load(`Game${gameId}`, 'prefab', `game${gameId}`)
}

/**
 * Creates the game's node and adds the node to `place`. Returns null if the game has no entry component for this mode.
 */
export function enterGame(
  prefab: PrefabDef,
  place: Node,
  mode: EntryMode,
  replayCtx?: ReplayContext,
): { node: Node; entry: Component } | null {
  const node = instantiate(prefab)
  const { components } = node
  const entry: GameEntry | undefined =
    components.length === 1 ? components[0] : components.find(({ name }) => name === 'GameEntryComponent')
  const canOpen = entry?.setEntryMode || (entry && mode === 'game')
  if (!entry || !canOpen) {
    logger.error(`[MainEntryComponent] ${entry ? '游戏入口不支持回放' : '预制体缺少入口组件'}`, node.name)
    node.dispose()
    return null
  }
  // The entry component reads the mode when its node is added.
  entry.setEntryMode?.(mode, replayCtx)
  place.addChild(node)
  return { node, entry }
}
