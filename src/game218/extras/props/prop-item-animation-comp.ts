import { getService } from '../../../framework/core/service-center'
import { FuiComp } from '../../../framework/ui/fui-comp'
import type { ComponentDef } from '../../../platform/ui/package'
import { skeletonAt } from '../../../platform/ui/skeleton'
import { TABLE_PACKS } from '../../table/packs'
import { gameItems, propOf } from './catalogue'

/**
 * Loads the effect that is shown when a thrown item hits a player. Null if loading fails. The next hit then tries
 * again.
 */
async function loadEffect(propName = ''): Promise<ComponentDef | null> {
  const resources = getService('ResService')
  if (!resources || !propName) return null
  return resources.load(`ani_prop/${propName}/${propName}`, 'skeleton', 'dressUp').catch(() => null)
}

/**
 * Shows the effect when a thrown item hits a player. The component keeps each effect that it has built, so that the
 * effect can be shown again at once.
 */
export class PropItemAnimationComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'PropItemAnimationComp'

  static async warmupOnGameLoad(): Promise<void> {
    for (const { propName } of gameItems('interactiveItem')) await loadEffect(propName)
  }

  /** Calls `done` when the effect is over, or at once if there is no effect. */
  async playAnimation(propId: number, done: () => void): Promise<void> {
    this.visible = false
    const effect = await loadEffect(propOf(propId)?.propName)
    if (!effect || !this.isAlive) return done()
    skeletonAt(this, effect).play('hit', false, done)
    this.visible = true
  }
}
