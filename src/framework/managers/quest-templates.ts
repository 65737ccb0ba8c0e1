/*
 * Turns a quest record of the operator's content into the prototype that `theObjectMgr` holds.
 * Plain fields are copied by the table `FIELDS`, while the reward package and the numbered
 * objective fields are converted to the shapes that the prototype needs.
 */
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import type { GivePackage, QuestPrototype } from '../../net/lobby/model/prototypes'
import { define } from '../core/define'
import type { QuestRecord } from '../services/app-content-types'
import type { GiveItem } from '../services/give-items'

/**
 * The compiler checks the names on the right, but not the record's fields on the left.
 */
const FIELDS: Record<string, keyof QuestPrototype> = {
  logo: 'logo',
  min_level: 'minLevel',
  level: 'level',
  quest_type: 'questType',
  prev_quest_id: 'prevQuestId',
  next_quest_id: 'nextQuestId',
  time_limit_type: 'timeLimitType',
  time_limit_value: 'timeLimitValue',
  display_title: 'title',
  display_desc: 'details',
  quest_flags: 'questFlags',
  max_repeat_times: 'maxRepeatTimes',
  jump_url: 'doQuestUrl',
  sort: 'sort',
  category: 'category',
  time_range: 'timeRange',
}

const OBJECTIVES = [1, 2, 3, 4, 5, 6]

/** Copies a quest of the operator's content into `theObjectMgr`, which keeps the descriptions of all quests. */
export function fillQuestTemplate(record: QuestRecord): void {
  const template = theObjectMgr.createQuestPrototype(record.quest_id)
  // Values are copied unconverted, and a field that the record lacks sets `undefined`.
  for (const [field, name] of Object.entries(FIELDS)) Object.assign(template, { [name]: record[field] })
  template.gameId = define.GameId
  template.givePkg = record.givepkg ? { givePkgId: 0, givePkgItem: transPkg(record.givepkg) } : {}
  // Field numbers start at 1 but indexes at 0: `req_event_count1: 3` alone gives [3, 0, 0, 0, 0,
  // 0].
  template.reqEventCount = OBJECTIVES.map((k) => Number(record[`req_event_count${k}`] || 0))
  template.objectiveText = OBJECTIVES.map((k) => String(record[`object_text${k}`] || ''))
}

const transPkg = (items: GiveItem[]): GivePackage['givePkgItem'] =>
  items.map((item) => ({ giveItemType: item.item_type, param1: item.item_param1 ?? 0, param2: item.item_param2 ?? 0 }))
