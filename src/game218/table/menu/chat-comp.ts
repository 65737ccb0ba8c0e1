import { Gender } from '../../../framework/core/enums'
import { mySelf } from '../../../framework/managers/my-self'
import { FuiComp } from '../../../framework/ui/fui-comp'
import { toast } from '../../../framework/ui/tell'
import { contains } from '../../../platform/base/geometry'
import { UiList } from '../../../platform/ui/list'
import { UiObject } from '../../../platform/ui/object'
import type { UiTouch } from '../../../platform/ui/touch'
import { currentClient } from '../../client/current-client'
import { GameClientEvent } from '../../client/game-client-interface'
import { GameCustomDataManager } from '../../client/game-custom-data-manager'
import { ChatType } from '../../client/global-def'
import { StringDef } from '../../extras/string-def'
import { TABLE_PACKS } from '../packs'
import { isHandEnding } from '../start/starting'

/** The codes of the first ready-made phrase and of the first emoji. */
const FIRST = { phrase: 1, emoji: 51 }

/** Whether the player may send a chat message now. If his last message was too recent, tells him so. */
function maySpeak(): boolean {
  const isTooEarly = GameCustomDataManager.instance.isChatTimeCD()
  if (isTooEarly) toast('发言太频繁了, 喝杯茶休息一下吧')
  return !isTooEarly
}

/** The chat panel, from which the player sends ready-made phrases and emojis to the table. */
export class ChatComp extends FuiComp {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'ChatComp'

  static open(): void {
    if (maySpeak()) ChatComp.mountOrTell(true, { onlyOne: true })
  }

  private readonly ui = this.parts({ list_text: UiList, list_emoji: UiList, bg: UiObject })

  protected override registEvents(): void {
    const { list_text, list_emoji, bg } = this.ui
    list_text.on('itemClick', (_item: UiObject, index: number) => this.send(ChatType.Text, FIRST.phrase + index))
    list_emoji.on('itemClick', (_item: UiObject, index: number) => this.send(ChatType.Emoji, FIRST.emoji + index))
    this.onClick(({ x, y }: UiTouch) => contains(bg, this.globalToLocal(x, y)) || this.dispose())
    this.listen(GameClientEvent.GameEnd, this.dispose)
  }

  override onBackKey(): void {
    this.dispose()
  }

  protected override onUiAttached(): void {
    // Closes the panel if the result of a hand is open, because the panel would cover the result.
    if (isHandEnding()) {
      this.dispose()
      return
    }
    const { man, woman } = StringDef.ChatString
    for (const phrase of mySelf.gender === Gender.Male ? man : woman) this.ui.list_text.addItem().title = phrase
    this.play('show')
  }

  send(type: ChatType, value: number): void {
    const client = currentClient()
    if (!maySpeak() || !client) return
    client.sendShortMsg(type, value)
    GameCustomDataManager.instance.setChatSendTime()
    this.dispose()
  }
}
