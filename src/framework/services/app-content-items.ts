import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { type ItemOptions, ItemPrototype } from '../../net/lobby/model/prototypes'
import { guarded } from '../../platform/base/errors'
import { logger } from '../core/logger'
import { contentPath } from './app-content-loader'
import type { ItemRecord } from './app-content-types'

const FIELDS: [option: keyof ItemOptions, field: keyof ItemRecord][] = [
  ['itemId', 'id'],
  ['type', 'mainclass'],
  ['classId', 'mainclass'],
  ['subclassId', 'subclass'],
  ['countType', 'count_type'],
  ['equipSlotId', 'equipslot_id'],
  ['intro', 'display_desc'],
  ['validity', 'validity'],
  ['itemLevel', 'item_level'],
  ['effect1Id', 'effect1_id'],
  ['effect1Limit', 'effect1_limit'],
  ['effect1Value', 'effect1_value'],
  ['effect2Id', 'effect2_id'],
  ['effect2Limit', 'effect2_limit'],
  ['effect2Value', 'effect2_value'],
  ['effect3Id', 'effect3_id'],
  ['effect3Limit', 'effect3_limit'],
  ['effect3Value', 'effect3_value'],
  ['maxEffectTimes', 'max_effect_times'],
  ['effectPeriodType', 'effect_period_type'],
  ['effectPeriodValue', 'effect_period_value'],
  ['status', 'status'],
  ['scheme', 'jump_url'],
]

/**
 * Copies the items of the operator's content into `theObjectMgr`, which keeps the descriptions of all items. An item
 * that can't be read is skipped.
 */
export function registerItems(records: readonly ItemRecord[]): void {
  for (const record of records) {
    if (typeof record.id !== 'number' || record.id <= 0) logger.warn('[App-AppContent] 无效的物品ID:', record.id)
    else guarded(`item ${record.id}`, () => theObjectMgr.setItemPrototype(itemTemplate(record)))
  }
}

function itemTemplate(record: ItemRecord): ItemPrototype {
  const given = FIELDS.map(([option, field]) => [option, record[field]]).filter(([, value]) => value)
  return new ItemPrototype({
    ...Object.fromEntries(given),
    name: record.display_name || record.name || '',
    imagePath: imageOf(record),
  })
}

/**
 * The address of an item's picture. `image_path` is a full address or the name of a file in the content folder. If
 * `image_path` is missing, the picture is taken from the package "items", where its name is the item's number.
 */
function imageOf({ id, raw_item_id, image_path }: ItemRecord): string {
  if (!image_path) return `ui://items/${String(raw_item_id || id).padStart(3, '0')}`
  return image_path.includes('://') ? image_path : contentPath(image_path)
}
