import { mySelf } from '../../framework/managers/my-self'
import { FuiComp } from '../../framework/ui/fui-comp'
import { builtInHead, headUrl } from '../../hall/common/head-url'
import { UiLoader } from '../../platform/ui/loader'
import { UiObject } from '../../platform/ui/object'
import { UiText } from '../../platform/ui/text'
import type { View } from '../client/global-def'
import { FEW_CARDS } from '../table/seats/seat-rules'
import type { ReplayVoPlayer } from './replay-durable'

const BUILT_IN_HEADS = 12

/** A player with the number of his cards, or with his place once he has finished. */
export class ReplayPlayerComp extends FuiComp {
  private readonly ui = this.parts({
    txt_nickname: UiText,
    loader_head: UiLoader,
    txt_cards_num: UiText,
    group_cards_num: UiObject,
    blink: UiObject,
    loader_rank: UiLoader,
    loader_double: UiLoader,
  })
  private rank = 0

  /**
   * A recording contains no portraits. If the player of this app took part in the hand, his own portrait is loaded. All
   * others get the built-in pictures that follow his, so that no two players look the same.
   */
  setPlayer({ uId, name }: ReplayVoPlayer, view: View): void {
    this.ui.txt_nickname.text = name
    const others = (Math.max(mySelf.faceId, 0) + 1 + view) % BUILT_IN_HEADS
    this.ui.loader_head.url = uId === mySelf.UID ? headUrl(mySelf) : builtInHead(others)
  }

  setCardsNum(count: number): void {
    const { txt_cards_num, group_cards_num, blink } = this.ui
    txt_cards_num.text = String(count)
    group_cards_num.visible = count > 0
    const isLow = count > 0 && count <= FEW_CARDS
    if (isLow === blink.visible) return
    blink.visible = isLow
    if (isLow) this.play('blink')
    else this.getTransition('blink')?.stop()
  }

  setRank(rank: number): void {
    if (rank === this.rank) return
    this.rank = rank
    const { loader_rank } = this.ui
    loader_rank.visible = rank >= 1 && rank <= 4
    if (!loader_rank.visible) return
    loader_rank.url = `ui://gMain/rank_${rank}`
    this.play('pop')
  }

  setDoubleFlag(flag: number): void {
    this.ui.loader_double.url = flag === 1 || flag === 2 ? `ui://gMain/double_flag_${flag}` : ''
  }
}
