/*
 * Shows the player's recorded hands and leads from there to a replay, to the window for typed
 * codes or to a new game. When the window loads, the records are fetched, joined with the
 * description of their rooms and turned into rows by `rowOf`; hands that it rejects don't appear.
 * Each row's buttons then call `watch` or `quickStart` with the data of that row.
 */
import { define } from '../../framework/core/define'
import { logger } from '../../framework/core/logger'
import { mySelf } from '../../framework/managers/my-self'
import type { ReplayService } from '../../framework/services/replay-service'
import { FuiComp } from '../../framework/ui/fui-comp'
import { toast } from '../../framework/ui/tell'
import { PLAY_METHOD_NAMES, PlayMethod, playMethodOf, roomTypeOf } from '../../hall/rooms/node-props'
import { QueryRoomErrorCode, roomMgr } from '../../hall/rooms/room-mgr'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { loadBundle } from '../../platform/engine/assets'
import { UiButton } from '../../platform/ui/button'
import type { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { Trace } from '../../shell/report/trace'
import { type RecordRow, type ReplayRecord, type RoomKind, rowOf } from './records'
import { ReplaySeachWin } from './replay-seach-win'
import { REPLAY_PACKS, replayService, watch } from './watching'

const SCENE = '回放'
const QUICK_START = '回放列表快速开始'

/** The player's latest hands. He can watch each hand again, or start a new game of the same variant (play method). */
export class ReplayListWin extends FuiComp {
  static PACKS = REPLAY_PACKS
  static MAIN_PACK = 'actReplay'
  static MAIN_NAME = 'ReplayListWin'

  private readonly ui = this.parts({
    list_Record: UiList,
    btn_Close: UiButton,
    btn_Input: UiButton,
    btn_fastStart: UiButton,
  })

  protected override bindUi(): void {
    const { btn_Close, btn_Input, btn_fastStart } = this.ui
    btn_Close.onClick(() => this.dispose())
    btn_Input.onClick(() => {
      Trace.logClickHallButton(SCENE, '输入对局号')
      Trace.logClickRecordButton('输入对局号')
      ReplaySeachWin.mountOrTell(false, { isModal: true, onlyOne: true })
    })
    btn_fastStart.onClick(() => quickStart('快速开始'))
  }

  protected override async onUiLoad(): Promise<void> {
    Trace.logShowRecord('大厅icon')
    const service = replayService()
    const rows = service ? await this.fetchRows(service) : []
    // The window may have been closed during the request, and its parts must not be touched after
    // that.
    if (!this.isAlive) return
    const list = this.ui.list_Record
    // A failed request also ends here with no rows, so it shows the same empty page as a player
    // without recordings.
    this.setPage('isHaveRecord', rows.length > 0 ? 'has' : 'empty')
    list.fill(rows, (item, each) => this.fill(item, each))
  }

  protected override onWinSizeChanged(): void {
    // Rows take their width from the list in `fill`, so they have to be laid out again when the
    // list's size changes.
    this.ui.list_Record.refresh()
  }

  private async fetchRows(service: ReplayService): Promise<RecordRow[]> {
    const { GameId } = define
    try {
      // Loads the game's own script too, because the script contains the names of the rooms.
      const [records] = await Promise.all([service.getReplayList<ReplayRecord>(GameId), loadBundle(`replay${GameId}`)])
      // `rowOf` gives null for a hand that isn't listed; `?? []` makes `flatMap` drop it.
      return (records ?? []).flatMap((each) => rowOf(each, mySelf.UID, roomKind(service, each.game_room_id)) ?? [])
    } catch (error) {
      // This also catches a failure to load the game's script, so the list stays empty even if the
      // records themselves arrived.
      logger.warn('[ReplayListWin] 获取录像列表失败', error)
      if (this.isAlive) toast('获取录像列表失败')
      return []
    }
  }

  private fill(item: UiComponent, { uuid, playMethod, ...row }: RecordRow): void {
    // The app's own name for the play method wins over the service's. If both are empty, as can
    // happen for private rooms, the label is hidden.
    const method = PLAY_METHOD_NAMES[define.GameId]?.[playMethod] || row.modeName
    item.width = this.ui.list_Record.width
    item.setText('text_roomName', row.roomName)
    item.setText('text_playMode', method)
    item.getChild('text_playMode')!.visible = method !== ''
    item.setText('text_time', row.time)
    item.setText('text_Score', row.score)
    item.setPage('resultType', row.isWin ? 'win' : 'lose')
    // The pages count from 0 and the ranks from 1, so rank 1 shows page 0 and rank 4 page 3. Rank
    // 0, which means no rank, shows 'none'.
    item.setPage('rankType', row.rank >= 1 && row.rank <= 4 ? row.rank - 1 : 'none')
    item.getChild('btn_toGame')!.setClick(() => quickStart('再来一局', playMethod))
    item.getChild('btn_toReplay')!.setClick(() => {
      // `rowOf` turns a missing recording key into '', and such a hand can't be watched.
      if (!uuid) return
      Trace.logClickHallButton(SCENE, '录像')
      Trace.logClickRecordButton('回放')
      watch(this, { gameId: define.GameId, uuid, mainUid: mySelf.UID })
    })
  }
}

function roomKind(service: ReplayService, roomId: number): RoomKind | null {
  const node = theObjectMgr.getRoom(roomId)?.getNode()
  // Without a node the room's kind is unknown, and `rowOf` then leaves the hand out.
  if (!node) return null
  const playMethod = playMethodOf(node)
  return { playMethod, ...service.getPlayModeDesc(define.GameId, playMethod, roomTypeOf(node)) }
}

async function quickStart(button: string, playMethod = 0): Promise<void> {
  Trace.logClickRecordButton(button)
  Trace.logClickHallButton(SCENE, '快速开始')
  // 0, the default for the general quick start button, selects `ClassicTamblo`; a row's button
  // passes the play method of its hand.
  const options = { favPlayMethod: playMethod || PlayMethod.ClassicTamblo, ignoreCurrency: false }
  const root = theObjectMgr.getGameTreeRoot()
  const answer = await roomMgr.queryFastStartGame(root, null, define.GameId, options, { fromScene: QUICK_START })
  // Only the answer that no room was found leads to the fallback.
  if (answer === QueryRoomErrorCode.QUERY_PASS_GAME_NOROOM) await roomMgr.fastStartFallback(QUICK_START)
}
