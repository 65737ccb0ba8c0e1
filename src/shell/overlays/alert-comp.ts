import type { AlertCallback, AlertOptions } from '../../framework/ui/app-embed-module'
import type { CreateOptions } from '../../framework/ui/fui-comp'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { clock } from '../../platform/base/clock'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import type { UiObject } from '../../platform/ui/object'
import { ensureUiRoot } from '../../platform/ui/root'
import { UiText } from '../../platform/ui/text'
import { AppConstants } from '../start/app-constants'

interface AlertData extends AlertOptions {
  msg?: string
  actionCallback?: AlertCallback
}

/** Kept free above and below the largest window. */
const MARGIN = 40
/** Between a text that fills the window and the buttons. */
const GAP = 16

/** The app's one message box. */
export class AlertComp extends FuiWinComp<AlertData> {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/common' }]
  static readonly MAIN_PACK = 'common'
  static readonly MAIN_NAME = 'AlertComp'

  private static shown: AlertComp | null = null
  private static coming: { message: string; alert: Promise<AlertComp>; isCancelled: boolean } | null = null

  /**
   * With `onlyOne` an alert that stands already stays as it is, and the new question counts as refused when that one
   * has gone: whoever asked may be waiting for the answer.
   */
  static async show(
    message: string,
    { onlyOne, ...options }: AlertOptions & CreateOptions = {},
    actionCallback?: AlertCallback,
  ): Promise<AlertComp> {
    const standing = AlertComp.shown ?? AlertComp.coming?.alert
    if (onlyOne && standing) return (await standing).refuse(actionCallback)

    const data = { buttonMod: 0, ...options, msg: message, actionCallback, isModal: true } as const
    const own = { message, alert: AlertComp.mountToRoot(false, data), isCancelled: false }
    AlertComp.coming = own
    try {
      const alert = await own.alert
      if (own.isCancelled) alert.dispose()
      else if (alert.isAlive) AlertComp.shown = alert
      return alert
    } finally {
      if (AlertComp.coming === own) AlertComp.coming = null
    }
  }

  /** Closes the alert without an answer, also one that is still loading. */
  static hide(): void {
    const { shown, coming } = AlertComp
    if (shown) shown.dispose()
    else if (coming) {
      coming.isCancelled = true
      AlertComp.coming = null
    }
  }

  /** Of the alert that stands or is about to. */
  static get currentMsg(): string | null {
    const { shown, coming } = AlertComp
    return shown ? (shown.createData.msg ?? null) : (coming?.message ?? null)
  }

  private readonly ui = this.parts({
    'bg.btn_close': UiButton,
    'comp_title.list_title': UiList,
    'comp_title.list_title.page': UiComponent,
    'comp_title.list_title.page.title': UiText,
    'comp_title.title_center': UiText,
    btn_refuse: UiButton,
    btn_agree: UiButton,
    'comp_remember.btn_remember': UiButton,
  })
  private readonly refused: AlertCallback[] = []

  get btnAgree(): UiButton {
    return this.ui.btn_agree
  }

  protected override bindUi(): void {
    const page = this.ui['comp_title.list_title.page']
    page.addRelation(this.ui['comp_title.list_title'], 'width')
    page.addRelation(this.ui['comp_title.list_title.page.title'], 'height')
  }

  protected override registEvents(): void {
    this.ui['bg.btn_close'].onClick(() => this.answer(false))
    this.ui.btn_refuse.onClick(() => this.answer(false))
    this.ui.btn_agree.onClick(() => this.answer(true))
  }

  protected override onUiLoad(data: this['createData']): void {
    const { buttonMod = 1, showCloseBtn = true, refuseButtonText, confirmButtonText, askDisturb } = data
    this.sortingOrder = AppConstants.MESSAGE_BOX_SORTING_ORDER
    this.setPage('c_state', buttonMod)
    this.setPage('c_disturb', askDisturb ? 1 : 0)
    this.ui['bg.btn_close'].visible = showCloseBtn
    if (refuseButtonText) this.ui.btn_refuse.title = refuseButtonText
    if (confirmButtonText) this.ui.btn_agree.title = confirmButtonText
    this.say(data.msg ?? '', data.textAlignMod ?? (buttonMod === 0 ? 0 : 1))
  }

  /** The question stays until it is answered. */
  protected override onMaskClick(): void {}

  protected override onDispose(): void {
    if (AlertComp.shown === this) AlertComp.shown = null
    for (const callback of this.refused) this.refuse(callback)
  }

  private say(message: string, align: 0 | 1): void {
    const { 'comp_title.list_title': list, 'comp_title.title_center': centred } = this.ui
    const running = this.ui['comp_title.list_title.page.title']
    this.getChild<UiComponent>('comp_title')?.setPage('cCenter', align)
    running.text = align === 0 ? message : ''
    centred.text = align === 0 ? '' : message
    // A single line would look lost at the left.
    if (!message.includes('\n') && running.measure(message) <= running.width)
      running.style = { ...running.style, align: 'center' }
    if (align === 0) this.makeRoom(running, list)
    else this.makeRoom(centred, centred)
  }

  /** A long text gets a larger window. Running text that doesn't fit even there scrolls. */
  private makeRoom(text: UiText, place: UiObject): void {
    const missing = () => text.textHeight - place.height
    if (missing() > this.height / 2) this.setSize(this.width * 1.5, this.height)
    const most = ensureUiRoot().height - 2 * MARGIN
    if (missing() > 0) this.setSize(this.width, Math.min(most, this.height + missing() + GAP))
  }

  private answer(agreed: boolean): void {
    const { actionCallback, autoClose = true } = this.createData
    const remember = this.ui['comp_remember.btn_remember'].selected
    // Gone first, so that the answer can lead to the next question.
    if (autoClose) this.dispose()
    actionCallback?.(this, agreed, remember)
  }

  private refuse(callback?: AlertCallback): this {
    if (!callback) return this
    if (this.isAlive) this.refused.push(callback)
    else clock.setTimeout(() => callback(this, false, false), 0)
    return this
  }
}
