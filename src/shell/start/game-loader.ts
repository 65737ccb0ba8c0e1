import { logger } from '../../framework/core/logger'
import { getService } from '../../framework/core/service-center'
import type { ReplayContext } from '../../framework/services/replay-service'
import type { Component } from '../../platform/engine/component'
import type { Node } from '../../platform/engine/node'
import { instantiate, type PrefabDef } from '../../platform/engine/prefab'

export type EntryMode = 'game' | 'replay'

/** Opens the game, or one of its recordings, when it starts. */
interface GameEntry extends Component {
  setEntryMode?(mode: EntryMode, replayCtx?: ReplayContext): void
}

export async function loadGamePrefab(gameId: number, mode: EntryMode = 'game'): Promise<PrefabDef> {
  const service = getService('ResService')
  if (!service) throw new Error('ResService 未注册')
  // Only on the way into a room has the game's script been loaded already.
  if (mode === 'replay') await service.loadBundle(`script${gameId}`)
  return service.load(`Game${gameId}`, 'prefab', `game${gameId}`)
}

/** Puts the game's node in its place, with its entry told what to open. Null when it can't open that. */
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
  // It looks at the mode when it starts.
  entry.setEntryMode?.(mode, replayCtx)
  place.addChild(node)
  return { node, entry }
}
