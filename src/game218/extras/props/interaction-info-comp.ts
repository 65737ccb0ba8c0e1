import { Gender } from '../../../framework/core/enums'
import { FuiComp } from '../../../framework/ui/fui-comp'
import type { UiComponent } from '../../../platform/ui/component'
import { currentClient } from '../../client/current-client'
import type { View } from '../../client/global-def'
import { TABLE_PACKS } from '../../table/packs'
import { GameSoundManager } from '../../table/sound/game-sound-manager'
import { StringDef } from '../string-def'

const DISPLAY_DURATION = 1000

/** The `msgType` of a phrase is this number plus the number of the phrase, which counts from 1. */
const PHRASE_BASE = 100
/** The `msgType` of an emoji is this number plus the number of the emoji, which counts from 1. */
const EMOJI_BASE = 50
/** The highest number of an emoji that a message can contain. */
const EMOJI_KNOWN = 30
/**
 * This app has pictures for this many emojis. Other apps at the table have more. Emojis with higher numbers get the
 * same pictures again, beginning with the first.
 */
const EMOJI_DRAWN = 12

interface Chat {
  pos: View
  msgType: number
}

/** The speech bubble at a seat, with the phrase or the emoji that its player has sent. */
export class InteractionInfoComp extends FuiComp<Chat> {
  static PACKS = TABLE_PACKS
  static MAIN_PACK = 'gMain'
  static MAIN_NAME = 'InteractionInfoComp'

  protected override onUiAttached(): void {
    this.touchable = false
    this.scheduleOnce(DISPLAY_DURATION, () => this.dispose())
    this.showInteractionChat(this.createData)
  }

  showInteractionChat({ pos, msgType }: Chat): void {
    const player = currentClient()?.getPlayerWithPos(pos)
    if (!player) return
    const { man, woman } = StringDef.ChatString
    const phrase = (player.gender === Gender.Male ? man : woman)[msgType - PHRASE_BASE - 1]
    const emoji = msgType - EMOJI_BASE
    if (phrase) {
      this.open(`label_chat_text_${pos}`).title = phrase
      GameSoundManager.instance.playChatVoice(msgType - PHRASE_BASE, player.gender)
    } else if (emoji >= 1 && emoji <= EMOJI_KNOWN)
      this.open(`label_chat_emoji_${pos}`).icon = `ui://gMain/emoji_${((emoji - 1) % EMOJI_DRAWN) + 1}`
  }

  private open(name: string): UiComponent {
    const bubble = this.getChild<UiComponent>(name)!
    bubble.visible = true
    bubble.play('show')
    return bubble
  }
}
