import { logger } from '../../../framework/core/logger'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { theObjectMgr } from '../../../net/lobby/model/object-mgr'
import { UiLoader } from '../../../platform/ui/loader'
import { SlotsId } from '../../../shell/common/app-constants'
import { CfgDressup } from './cfg-dressup'
import { DressupMgr } from './dressup-mgr'

/** A head frame around a player's picture. It scales itself to its parent, which must be as wide as the picture. */
export class HeadFrameComp extends FuiComp {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/common' }]
  static readonly MAIN_PACK = 'common'
  static readonly MAIN_NAME = 'HeadFrameComp'

  private readonly ui = this.parts({ loader_item: UiLoader })
  private itemId = 0

  /** Returns whether the head frame is shown. For an item that isn't a head frame, the component stays empty. */
  async showHeadFrame(itemId: number, scale: number): Promise<boolean> {
    const { loader_item } = this.ui
    this.itemId = itemId
    const prefab = await loadFrame(itemId)
    if (!this.isAlive || this.itemId !== itemId) return false
    loader_item.scale = scale
    if (prefab) loader_item.showComponent(prefab)
    else loader_item.url = ''
    return !!prefab
  }

  override entered(): void {
    super.entered()
    if (this.parent?.width) this.scale = this.parent.width / this.width
  }
}

async function loadFrame(itemId: number) {
  const item = DressupMgr.instance.getDressupItem(itemId)
  const slot = theObjectMgr.findItemPrototype(itemId)?.equipSlotId
  if (item?.classid !== CfgDressup.DressupClassid.HeadFrame || slot !== SlotsId.HEAD_SLOT || !item.url) return null
  return DressupMgr.instance
    .loadPrefab(item)
    .catch((error) => void logger.error('HeadFrameComp: 加载头像框资源失败', itemId, error))
}
