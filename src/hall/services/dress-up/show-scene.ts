import { logger } from '../../../framework/core/logger'
import type { UiObject } from '../../../platform/ui/object'
import { builder } from '../../../platform/ui/packages'
import { CfgDressup } from './cfg-dressup'
import { DressupMgr } from './dressup-mgr'

/**
 * Shows a table scene in `holder`. If several scenes are loading, only the one that was requested last appears. `tag`
 * is the prefix of the log messages.
 */
export async function showScene(holder: UiObject, itemId: number, tag: string): Promise<void> {
  const item = DressupMgr.instance.getDressupItem(itemId)
  if (!item) return logger.warn(`${tag} 未找到装扮配置:`, itemId)
  if (item.classid !== CfgDressup.DressupClassid.Scene) return logger.warn(`${tag} 非场景装扮，无法预览:`, itemId)
  if (!item.url) return logger.warn(`${tag} 场景装扮缺少资源 URL:`, itemId)

  holder.data = itemId
  // The error isn't logged here, because `loadPrefab` has already logged it.
  const prefab = await DressupMgr.instance.loadPrefab(item).catch(() => null)
  if (!prefab || holder.isDisposed || holder.data !== itemId) return
  holder.removeChildren(true)
  const scene = holder.addChild(builder.build(prefab))
  scene.setSize(holder.width, holder.height)
  scene.addRelation(holder, 'width', 'height')
}
