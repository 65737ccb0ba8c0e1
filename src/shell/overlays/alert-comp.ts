import { logger } from '../../framework/core/logger'
import type { AlertCallback, AlertOptions } from '../../framework/ui/app-embed-module'
import { FuiWinComp } from '../../framework/ui/fui-win-comp'
import { clock } from '../../platform/base/clock'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { UiList } from '../../platform/ui/list'
import { UiLoader } from '../../platform/ui/loader'
import { lineHeight } from '../../platform/ui/measure'
import type { UiObject } from '../../platform/ui/object'
import { ensureUiRoot } from '../../platform/ui/root'
import { UiText } from '../../platform/ui/text'
import { AppConstants } from '../common/app-constants'

interface AlertData extends AlertOptions {
  msg?: string
  actionCallback?: AlertCallback
  onGone?(): void
}

interface Question {
  data: AlertData
  /** Callbacks of later alerts with the same message. They get a refusal when this alert ends. */
  repeats: AlertCallback[]
  alert?: AlertComp
}

/** Pixels that stay free above and below an alert, however long its text is. */
const MARGIN = 40
/** Pixels between the buttons and a text that fills the window. */
const GAP = 16
/** Pixels below a scrolling text, for the arrow that shows that there is more. */
const HINT = 20

const mostHeight = () => ensureUiRoot().height - 2 * MARGIN

/** The app's message box. One alert is shown at a time. */
export class AlertComp extends FuiWinComp<AlertData> {
  static readonly PACKS = [{ bundle: 'hall', path: 'fui/common' }]
  static readonly MAIN_PACK = 'common'
  static readonly MAIN_NAME = 'AlertComp'

  private static current: Question | null = null
  private static waiting: Question[] = []

  /**
   * Shows an alert as soon as all earlier alerts are answered. If an unanswered alert has the same message, no second
   * one is shown, and `actionCallback` gets a refusal when the earlier alert ends. So a double tap can't buy twice.
   */
  static show(message: string, options: AlertOptions = {}, actionCallback?: AlertCallback): void {
    const same = [AlertComp.current, ...AlertComp.waiting].find((each) => each?.data.msg === message)
    if (same) {
      if (actionCallback) same.repeats.push(actionCallback)
      return
    }
    const question = { data: { buttonMod: 0, ...options, msg: message, actionCallback } as const, repeats: [] }
    if (AlertComp.current) AlertComp.waiting.push(question)
    else AlertComp.put(question)
  }

  /** Removes the alert with this message, whether it is on screen or waits. Its callback isn't called. */
  static hide(message = AlertComp.currentMsg): boolean {
    const { current, waiting } = AlertComp
    const question = [current, ...waiting].find((each) => each?.data.msg === message)
    if (!question) return false
    if (question.alert) question.alert.dispose()
    else AlertComp.end(question)
    return true
  }

  /** Called at the logout. Answers all waiting alerts with a refusal, so that the next player doesn't see them. */
  static refuseWaiting(): void {
    for (const question of AlertComp.waiting) AlertComp.giveUp(question)
  }

  /** The message of the alert that is on screen or is being opened. */
  static get currentMsg(): string | null {
    return AlertComp.current?.data.msg ?? null
  }

  private static async put(question: Question): Promise<void> {
    AlertComp.current = question
    try {
      const onGone = () => AlertComp.end(question)
      question.alert = await AlertComp.mountToRoot(false, { ...question.data, onGone, isModal: true })
      if (AlertComp.current !== question) question.alert.dispose()
    } catch (error) {
      logger.error('AlertComp: 挂载 AlertComp 失败', error)
      AlertComp.giveUp(question)
    }
  }

  private static giveUp(question: Question): void {
    if (question.data.actionCallback) question.repeats.push(question.data.actionCallback)
    AlertComp.end(question)
  }

  /**
   * Ends an alert. The next waiting alert opens a moment later. If the callback of the ended alert opens an alert too,
   * that alert comes first.
   */
  private static end(question: Question): void {
    AlertComp.waiting = AlertComp.waiting.filter((each) => each !== question)
    if (AlertComp.current === question) AlertComp.current = null
    for (const refuse of question.repeats.splice(0)) clock.setTimeout(() => refuse(null, false, false), 0)
    clock.setTimeout(() => {
      const next = AlertComp.current ? undefined : AlertComp.waiting.shift()
      if (next) AlertComp.put(next)
    }, 0)
  }

  private readonly ui = this.parts({
    'bg.btn_close': UiButton,
    'comp_title.list_title': UiList,
    'comp_title.list_title.page': UiComponent,
    'comp_title.list_title.page.title': UiText,
    'comp_title.title_center': UiText,
    'comp_title.img_more': UiLoader,
    btn_refuse: UiButton,
    btn_agree: UiButton,
    'comp_remember.btn_remember': UiButton,
  })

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
    this.ui['comp_title.list_title'].on('scroll', this.hintAtMore, this)
  }

  protected override onUiLoad(data: this['createData']): void {
    const { buttonMod = 1, showCloseBtn = true, refuseButtonText, confirmButtonText, askDisturb } = data
    this.sortingOrder = AppConstants.MESSAGE_BOX_SORTING_ORDER
    this.setPage('c_state', buttonMod)
    this.setPage('c_disturb', askDisturb ? 1 : 0)
    this.ui['bg.btn_close'].visible = showCloseBtn
    if (data.title) this.setText('bg.title', data.title)
    if (refuseButtonText) this.ui.btn_refuse.title = refuseButtonText
    if (confirmButtonText) this.ui.btn_agree.title = confirmButtonText
    this.say(data.msg ?? '', data.textAlignMod ?? (buttonMod === 0 ? 0 : 1))
  }

  /**
   * When the phone is turned, makes a window that has grown for a long text lower again. Otherwise its buttons could be
   * out of sight.
   */
  protected override onWinSizeChanged(): void {
    this.setSize(this.width, Math.min(this.height, mostHeight()))
    this.center()
    this.endWithLine()
  }

  /** Does nothing, so that a tap beside the window doesn't close the alert. The player must press a button. */
  protected override onMaskClick(): void {}

  protected override onDispose(): void {
    this.createData.onGone?.()
  }

  private say(message: string, align: 0 | 1): void {
    const { 'comp_title.list_title': list, 'comp_title.title_center': centred } = this.ui
    const running = this.ui['comp_title.list_title.page.title']
    this.getChild<UiComponent>('comp_title')?.setPage('cCenter', align)
    running.text = align === 0 ? message : ''
    centred.text = align === 0 ? '' : message
    // Centres a single line, which would look lost at the left.
    if (!message.includes('\n') && running.measure(message) <= running.width)
      running.style = { ...running.style, align: 'center' }
    if (align === 0) this.makeRoom(running, list)
    else this.makeRoom(centred, centred)
  }

  /**
   * Makes the window larger for a long text, and lower for a short text without buttons. If the text is too long even
   * for the largest window, the text scrolls.
   */
  private makeRoom(text: UiText, place: UiObject): void {
    const missing = () => text.textHeight - place.height
    if (missing() > this.height / 2) this.setSize(this.width * 1.5, this.height)
    if (missing() > 0 || !this.createData.buttonMod)
      this.setSize(this.width, Math.min(mostHeight(), this.height + missing() + GAP))
    this.endWithLine()
  }

  /** Shortens the visible part of a scrolling text, so that it ends with a whole line. */
  private endWithLine(): void {
    const { 'comp_title.list_title': list, 'comp_title.list_title.page.title': text } = this.ui
    const room = list.parent!.height
    const line = lineHeight(text.style)
    list.height = text.height > room ? Math.floor((room - HINT) / line) * line : room
    this.hintAtMore()
  }

  private hintAtMore(): void {
    const {
      'comp_title.list_title': list,
      'comp_title.list_title.page.title': text,
      'comp_title.img_more': hint,
    } = this.ui
    hint.visible = text.height - list.height - list.scrollY > 1
  }

  private answer(agreed: boolean): void {
    const { actionCallback, autoClose = true } = this.createData
    const remember = this.ui['comp_remember.btn_remember'].selected
    // Closes the alert before the callback runs, so that the callback can open the next alert.
    if (autoClose) this.dispose()
    actionCallback?.(this, agreed, remember)
  }
}
