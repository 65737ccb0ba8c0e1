/*
 * Fills the hall's top bar and keeps it current. Once the UI has loaded, it draws the name, head,
 * VIP badge and activity buttons; after that, each event redraws only the part it concerns. One
 * list serves two rows of activity buttons: `row` and `roomGameId` decide what it holds, and `row`
 * also decides how clicks on the currencies are reported. Head frames arrive asynchronously, so
 * `frameId` remembers the latest request and lets an outdated frame be dropped.
 */
import { EVT } from '../../../framework/core/evt'
import { logger } from '../../../framework/core/logger'
import { mySelf } from '../../../framework/managers/my-self'
import { AppEmbedModule } from '../../../framework/ui/app-embed-module'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { UpdateDefine } from '../../../net/defs/update-define'
import { UiButton } from '../../../platform/ui/button'
import { UiComponent } from '../../../platform/ui/component'
import { UiGroup } from '../../../platform/ui/group'
import { UiList } from '../../../platform/ui/list'
import { UiLoader } from '../../../platform/ui/loader'
import { UiObject } from '../../../platform/ui/object'
import { UiText } from '../../../platform/ui/text'
import { SlotsId } from '../../../shell/common/app-constants'
import { AppEvent } from '../../../shell/common/app-event'
import { openScreen } from '../../../shell/common/screens'
import { UIEvents } from '../../../shell/common/ui-events'
import { type PlazaMessage, PlazaMessageMgr } from '../../../shell/overlays/plaza-message-mgr'
import { TrumpetComp } from '../../../shell/overlays/trumpet-comp'
import { Trace } from '../../../shell/report/trace'
import { type CurrencyKey, HallCurrencyComp } from '../../common/hall-currency-comp'
import { loadSelfHead } from '../../common/head-url'
import { GameClientLibUtils } from '../../rooms/game-client-lib-utils'
import { AristocratBtn } from '../../services/vip/aristocrat-btn'
import { AristocratModule } from '../../services/vip/aristocrat-module'
import { fillRow } from './fill-row'
import { ROWS } from './slots'

/**
 * The buttons' names in the click reports. The `Record` type makes the compiler demand a name here
 * for each `CurrencyKey`.
 */
const PLUS_NAMES: Record<CurrencyKey, string> = {
  hpbean: '银蛋加号',
  zb: 'z币加号',
  ticket: '奖券加号',
  wealth: '金蛋加号',
}

const { USER_FIELD_FACE_ID, USER_FIELD_CUSTOMFACE, USER_FIELD_NICKNAME } = UpdateDefine

/** The hall's top bar: the player, his currencies, the system's messages and the top row of activity buttons. */
export class HallTopComp extends FuiComp {
  protected readonly ui = this.parts({
    player: UiGroup,
    label_mask_head: UiButton,
    'label_mask_head.loader_head': UiLoader,
    'label_mask_head.head_frame': UiComponent,
    txt_name: UiText,
    txt_uid: UiText,
    list: UiList,
    loader_vip: AristocratBtn,
    img_redTips: UiObject,
    trumpet_comp: TrumpetComp,
    comp_resource: HallCurrencyComp,
  })

  /**
   * Changed together with `roomGameId` in `setInRoomState`, which then reloads the list.
   */
  private row: 'top' | 'room_top' = 'top'
  /**
   * The game whose room list was opened last. It is 0 before the first one, and `isForGame` admits
   * the records of all games for 0.
   */
  private roomGameId = 0
  /** The id of the head frame that is shown or still loading; null for none. */
  private frameId: number | null = null

  protected override bindUi(): void {
    const { label_mask_head, loader_vip, comp_resource } = this.ui
    label_mask_head.onClick(() => this.openProfile('头像'))
    loader_vip.logClick(ROWS.top.scene, () => Trace.logClickHallButton(ROWS.top.scene, '贵族标志'))
    // `row` is read at the time of the click, so the same buttons report to the hall's scene or to
    // the room list's scene, depending on the page that is open.
    comp_resource.logClick((key) => {
      const report = this.row === 'top' ? 'logClickHallButton' : 'logClickSecRoomButton'
      Trace[report](ROWS[this.row].scene, PLUS_NAMES[key])
    })
  }

  protected override registEvents(): void {
    // `fields` holds the ids of the changed fields. Changes to fields other than these three don't
    // redraw anything here.
    this.listen(EVT.UpdatePlazaUser, (fields: number[]) => {
      if (fields.includes(USER_FIELD_FACE_ID) || fields.includes(USER_FIELD_CUSTOMFACE)) this.showHead()
      if (fields.includes(USER_FIELD_NICKNAME)) this.showName()
    })
    this.listen(EVT.EquipSlotUpdate, this.showHead)
    // The event can be about another picture, so the head is redrawn only if the id is that of the
    // player's own custom picture.
    this.listen(EVT.SetPlayerAvatar, (faceId: string) => faceId === mySelf.customFaceId && this.showHead())
    this.listen(EVT.UpdateAristocratInfo, this.showVip)
    // Updates the VIP badge when the mall's counters arrive, because they tell whether a free VIP gift is left for the
    // player.
    this.listen(AppEvent.MallDynDataReady, this.showVip)
    this.listen(UIEvents.REDTIP_STATUS_UPDATE, (names: string[]) => names.includes('Aristocrat') && this.showVip())
    this.listen(UIEvents.EVENT_PLAZA_MESSAGE, this.onPlazaMessage)
    this.listen(UIEvents.ACTIVITY_ENTRY_REFRESH, this.loadActivities)
  }

  protected override onUiLoad(): void {
    this.showName()
    this.showHead()
    this.showVip()
    this.loadActivities()
  }

  /**
   * Switches the list between the two rows. Without `gameId` the last game is kept. For example,
   * (true, 218) in the hall loads `room_top`, the same call again does nothing, (true, 232) loads
   * the row again because its records are filtered by game, and (false) goes back to `top` while
   * 232 stays stored.
   */
  setInRoomState(inRoom: boolean, gameId = this.roomGameId): void {
    const row = inRoom ? 'room_top' : 'top'
    if (row === this.row && (!inRoom || gameId === this.roomGameId)) return
    this.row = row
    this.roomGameId = gameId
    this.loadActivities()
  }

  /**
   * Shows or hides the player's picture and name. The hall's other pages hide them, because the back button of these
   * pages is in the same corner.
   */
  showPlayer(isShown: boolean): void {
    this.ui.player.visible = isShown
  }

  refreshCurrency(): void {
    logger.info('[HallTopComp] refreshCurrency 被调用, _hallCurrencyComp存在=', true)
    this.ui.comp_resource.refreshAll()
  }

  loadActivities(): void {
    // The game matters only to `room_top`, because the row `top` has no `admits` rule.
    fillRow(this.ui.list, this.row, { gameId: this.roomGameId })
  }

  protected openProfile(buttonName: string): void {
    openScreen('UserInfoMainComp', (profile) => profile.showInfoType('userCenter'), false, { isModal: true })
    Trace.logClickHallButton(ROWS.top.scene, buttonName)
  }

  private showName(): void {
    this.ui.txt_name.text = GameClientLibUtils.shortText(mySelf.name)
    this.ui.txt_uid.text = `账号:${mySelf.UID}`
  }

  /**
   * Loads the picture on every call, but the frame only if its id has changed. The id is stored
   * before the wait, so a second call for the same frame doesn't load it twice.
   */
  private async showHead(): Promise<void> {
    loadSelfHead(this.ui['label_mask_head.loader_head'])
    const id = mySelf.getItemIdBySlot(SlotsId.HEAD_SLOT)
    if (id === this.frameId) return
    this.frameId = id
    const holder = this.ui['label_mask_head.head_frame']
    const frame = id ? await AppEmbedModule.instance.getHeadFrameComp(id, 1) : null
    // The bar may be gone or another frame may be wanted by now. If frame 5 is still loading when
    // 7 is equipped, `frameId` is 7, so 5 is disposed when it arrives. The old frame stays in the
    // holder until this check has passed, so there is no gap while loading.
    if (!this.isAlive || id !== this.frameId) return frame?.dispose()
    holder.removeChildren(true)
    if (frame) holder.addChild(frame).center()
  }

  private showVip(): void {
    const { loader_vip, img_redTips } = this.ui
    const vip = AristocratModule.instance
    // A player without aristocrat data counts as not frozen.
    const isFrozen = vip.getMyAristocratInfo()?.isFrozen ?? false
    loader_vip.grayed = img_redTips.grayed = isFrozen
    // While the status is frozen, the red dot is only grayed and keeps the visibility it had
    // before.
    if (!isFrozen) img_redTips.visible = vip.hasClaimableFreeGift()
  }

  private onPlazaMessage(message: PlazaMessage): void {
    if (!PlazaMessageMgr.instance.isSystemMessage(message)) return
    // Page 1 has to be left again when the message is over, so the trumpet gets a callback that
    // returns to page 0.
    this.setPage('message', 1)
    this.ui.trumpet_comp.addTrumpet(message.strMsg, () => this.setPage('message', 0))
  }
}
