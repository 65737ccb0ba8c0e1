import { configMgr } from '../../../framework/managers/config-mgr'
import { ActivityPositionType, getActivity } from '../../../framework/services/activity-service'
import { Utils } from '../../../shell/common/utils'

/** The operator's record of an activity's button in one of the `ROWS`, from the configuration "pluginlistEx". */
export interface SlotRecord {
  pluginName: string
  pluginId?: number
  /** Of the records with the same group, only the first whose activity is active gets a button. */
  groupId?: number
  /** Only players whose labels meet this condition get the button. */
  lables?: string
  /** The animation that replaces the button's icon. */
  spineRes?: string
  spineAniName?: string
  gameId?: number
}

interface Row {
  position: ActivityPositionType
  /** The row's name in the analytics. */
  scene: string
  /**
   * The group of a record. Only one record of each group gets a button. Without this function, records aren't grouped.
   */
  groupOf?(record: SlotRecord): number | undefined
  admits?(record: SlotRecord, gameId: number): boolean
  atMost?: number
}

const { Top, SecTop, Left, Bottom, InGame, GameEndResult } = ActivityPositionType

const groupOrPlugin = ({ groupId, pluginId }: SlotRecord) => groupId || pluginId
const groupOrRest = ({ groupId }: SlotRecord) => groupId ?? -1
const isForGame = (record: SlotRecord, gameId: number) => !record.gameId || !gameId || record.gameId === gameId

/** The rows of buttons that open activities. The keys are the rows' names in the configuration "pluginlistEx". */
export const ROWS = {
  top: { position: Top, scene: '大厅上方icon', groupOf: groupOrPlugin },
  room_top: { position: SecTop, scene: '二级房间', groupOf: groupOrPlugin, admits: isForGame },
  left: { position: Left, scene: '大厅左侧icon', groupOf: groupOrRest, atMost: 8 },
  bottom: { position: Bottom, scene: '大厅下方icon', groupOf: groupOrRest, admits: ({ groupId }) => !!groupId },
  inGame: { position: InGame, scene: '游戏内', admits: isForGame },
  result: { position: GameEndResult, scene: '结算界面', groupOf: groupOrRest, admits: isForGame },
} satisfies Record<string, Row>

export type SlotKind = keyof typeof ROWS

/** The records that get a button: the first of each group that `canShow` accepts. */
export function selectSlots(
  kind: SlotKind,
  records: readonly SlotRecord[],
  gameId: number,
  canShow: (record: SlotRecord) => boolean,
): SlotRecord[] {
  const row: Row = ROWS[kind]
  const groups = new Map<unknown, SlotRecord>()
  for (const record of records) {
    const group = row.groupOf?.(record) ?? record
    if (row.admits?.(record, gameId) !== false && !groups.has(group) && canShow(record)) groups.set(group, record)
  }
  return [...groups.values()].slice(0, row.atMost)
}

/** The records that get a button in this row for this player, as things are now. */
export function slotsOf(kind: SlotKind, gameId = 0): SlotRecord[] {
  const records = configMgr.getConfig<Partial<Record<SlotKind, SlotRecord[]>>>('pluginlistEx')?.[kind] ?? []
  return selectSlots(kind, records, gameId, ({ pluginName, lables }) => {
    const activity = getActivity(pluginName)
    return !!activity && Utils.checkActivityLables(lables) && activity.isActive()
  })
}
