import { getService } from '../../../framework/core/service-center'
import { mySelf } from '../../../framework/managers/my-self'
import { plazaCtrl } from '../../../framework/session/plaza-ctrl'
import { askThen } from '../../../framework/ui/tell'
import { theObjectMgr } from '../../../net/lobby/model/object-mgr'
import type { PrefabDef } from '../../../platform/engine/prefab'
import { escapeMarkup } from '../../../platform/ui/markup'
import { AppConfigMgr } from '../../../shell/common/app-config-mgr'
import type { DressupItem } from '../../../shell/common/app-config-types'
import { DRESS_UP_BUNDLE, preloadDressUp } from './preload'

/** Manages the dress-ups: head frames, card frames and table scenes. The player wears one of each kind. */
export class DressupMgr {
  static readonly instance = new DressupMgr()

  getDressupItem(itemId: number): DressupItem | null {
    return AppConfigMgr.instance.getDressupConfig()[itemId] ?? null
  }

  /** Loads the prefab of a head frame or of a table scene. Card frames have none. */
  async loadPrefab({ url }: DressupItem): Promise<PrefabDef | undefined> {
    return getService('ResService')?.load(url, 'prefab', DRESS_UP_BUNDLE)
  }

  /** Asks the player for each dress-up among his new rewards whether he wants to wear it. */
  promptWearDressups(rewards: readonly { itemId: number }[]): void {
    const player = mySelf.UID
    for (const itemId of new Set(rewards.map((reward) => reward.itemId))) {
      const template = this.getDressupItem(itemId) && theObjectMgr.findItemPrototype(itemId)
      if (!template?.equipSlotId || mySelf.itemEquiped(itemId, template.equipSlotId)) continue
      const question = escapeMarkup(`是否立即穿戴[${template.name}]？`)
      askThen(question, () => mySelf.UID === player && plazaCtrl.equip(template.equipSlotId, itemId))
    }
  }

  preload(): void {
    preloadDressUp()
  }
}
