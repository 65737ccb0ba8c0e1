/*
 * Shows the player's recent private rooms as rows of a list, each with the room's number, the
 * starting time and up to four players. Once the window's parts exist, it requests the log from
 * the server. The answer goes to `show`, which has the list build a row per room through
 * `fillRow`, and that hands each player to `fillSlot`. A failed request ends in `show` too, with
 * no rooms, so the window then looks as it does for a player without records.
 */
import { ask } from '../../framework/core/ask'
import { EVT } from '../../framework/core/evt'
import { avatarCacheManager } from '../../framework/managers/avatar-cache-manager'
import { mySelf } from '../../framework/managers/my-self'
import { EllipsisTextField } from '../../framework/ui/ellipsis-text-field'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { toast } from '../../framework/ui/tell'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { urlExists } from '../../platform/ui/factory'
import { UiList } from '../../platform/ui/list'
import type { UiText } from '../../platform/ui/text'
import { getRoomLog } from '../../sdk/http/endpoints'
import { builtInHead } from '../common/head-url'
import { MAIN_GAME_ID } from '../rooms/node-props'
import { JoinBoxComp } from './join-box-comp'

interface LoggedPlayer {
  user_id: number | string
  nick_name?: string
  face_id?: number | string
  score_diff: number | string
}

interface RoomLog {
  box_code: number | string
  /** Such as "2026-01-31 20:15:00". */
  begin_time?: string
  creator_id: number | string
  players?: LoggedPlayer[]
}

const SLOTS = 4

/**
 * The URL of a player's picture. An id without a built-in picture belongs to an uploaded picture. Until the uploaded
 * picture has been fetched, the first built-in picture is shown.
 */
function headOf(faceId: number | string = 0): string {
  // `Number` turns a textual id into an index for the built-in pictures. The lookup of uploaded
  // pictures uses the same id as text.
  const builtIn = builtInHead(Number(faceId))
  if (urlExists(builtIn)) return builtIn
  const uploaded = avatarCacheManager.getUrl(String(faceId))
  if (!uploaded) avatarCacheManager.cache(String(faceId))
  return uploaded ?? builtInHead(0)
}

function fillSlot(slot: UiComponent, player: LoggedPlayer, log: RoomLog): void {
  // The log may hold ids as numbers or as text. Without this conversion, '42' and 42 would count
  // as different users in the strict comparisons below.
  const userId = Number(player.user_id)
  // A difference of 0 gets the same page as a gain.
  slot.setPage('result', Number(player.score_diff) >= 0 ? 1 : 0)
  slot.setPage('owner', userId === Number(log.creator_id) ? 1 : 0)
  slot.setPage('user', userId === mySelf.UID ? 1 : 0)
  slot.setText('text_Score', player.score_diff)
  new EllipsisTextField(slot.getChild<UiText>('text_Name')!).text = player.nick_name ?? ''
  slot.getChild('label_Head')!.icon = headOf(player.face_id)
}

function fillRow(row: UiComponent, log: RoomLog): void {
  const begin = log.begin_time ?? ''
  row.setText('dateText1', `对局号:${log.box_code}`)
  // Keeps what follows the first space: in "2026-01-31 20:15:00" the space is at index 10, so the
  // slice from 11 gives "20:15:00". Without a space, `indexOf` returns -1 and the slice from 0
  // keeps the whole text.
  row.setText('dateText2', begin.slice(begin.indexOf(' ') + 1))
  for (let place = 0; place < SLOTS; place++) {
    const slot = row.getChild<UiComponent>(`comp_Player${place}`)!
    const player = log.players?.[place]
    // Set in both directions, so that a slot hidden for one room reappears if the row is filled
    // for a room with more players.
    slot.visible = !!player
    if (player) fillSlot(slot, player, log)
  }
}

/** The window that lists the private rooms in which the player has played. */
export class BoxHistoryComp extends FuiWinComp {
  static readonly PACKS = JoinBoxComp.PACKS
  static readonly MAIN_PACK = 'hallMini'
  static readonly MAIN_NAME = 'BoxHistoryComp'

  private readonly ui = this.parts({
    recordList: UiList,
    noneRecord: UiComponent,
    tabList: UiList,
    'frame.btn_close': UiButton,
  })

  protected override registEvents(): void {
    this.ui['frame.btn_close'].onClick(this.closeWin, this)
    // A picture that arrives after its row was drawn needs this refresh: `headOf` then finds the
    // URL in the cache instead of falling back to the first built-in picture.
    this.listen(EVT.SetPlayerAvatar, () => this.ui.recordList.refresh())
  }

  protected override onUiLoad(): void {
    this.ui.tabList.selectedIndex = 0
    ask<{ logs?: RoomLog[] } | null>((hear) => getRoomLog({ game_id: MAIN_GAME_ID }, hear)).then(
      (data) => this.show(data?.logs ?? []),
      () => {
        // The request can fail after the player has closed the window, and then he gets no
        // message.
        if (this.isAlive) toast('网络异常，请稍后重试')
        this.show([])
      },
    )
  }

  private show(logs: RoomLog[]): void {
    // The answer can arrive after the window was closed, when its parts must no longer be touched.
    if (!this.isAlive) return
    const list = this.ui.recordList
    list.fill(logs, fillRow)
    this.setPage('state', logs.length > 0 ? 'records' : 'empty')
    this.ui.noneRecord.play('show')
  }
}
