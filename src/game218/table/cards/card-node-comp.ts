import { FuiComp } from '../../../framework/ui/fui-comp'
import { CardDef } from '../../../net/defs/card-def'
import type { Rect } from '../../../platform/base/geometry'
import type { AssetKinds } from '../../../platform/engine/assets'
import { keepPicturesOf } from '../../../platform/engine/pictures'
import { UiComponent } from '../../../platform/ui/component'
import { UiLoader } from '../../../platform/ui/loader'
import type { CardVO } from '../../rules/card-def'
import { idToCards } from '../../rules/card-rules'
import type { CARD_TAG } from './card-tag'

/** Which sides of a card glow. */
export enum CARD_ANIM {
  NONE = 0,
  TOP = 1,
  BOTTOM = 2,
  ALL = 3,
}

/** Where a card lies: in the hand or on the table. Jokers have different pictures in these two places. */
export enum CARD_NODE_CONTEXT {
  HAND = 0,
  OUT = 1,
}

/** The picture with which a player has replaced the face of his cards; null for the usual face. */
export type CardFrame = AssetKinds['picture'] | null

const RED_SUITS: readonly number[] = [CardDef.CARD_COLOR_FANG_KUAI, CardDef.CARD_COLOR_HONG_TAO]

const ANY_CARD = CardDef.CARD_COLOR_HEI_TAO + 1

const picture = (name: string | number) => `ui://gCard/${name}`

/**
 * A card on screen. The same component is later used for other cards and keeps its old settings. So each use must set
 * everything again.
 */
export abstract class CardNodeComp extends FuiComp {
  static PACKS = [{ bundle: 'game218', path: 'fui/gCard' }]
  static MAIN_PACK = 'gCard'

  protected abstract readonly context: CARD_NODE_CONTEXT
  /** The area of the card's face within the node. Around it is room for the shadow. */
  abstract readonly face: Rect

  private readonly ui = this.parts({
    loader_value: UiLoader,
    loader_flower_small: UiLoader,
    loader_flower_big: UiLoader,
    graph_frame: UiLoader,
    label_cardtag: UiComponent,
  })

  setCardVO(card: CardVO): void {
    const { loader_value, loader_flower_small, loader_flower_big } = this.ui
    const byte = Number(card.id)
    const suit = CardDef.CARD_COLOR(byte)
    const isJoker = suit === CardDef.CARD_COLOR_JOKER
    const ink = RED_SUITS.includes(suit) || byte === CardDef.CARD_RJOKER ? 'r' : 'b'
    const across = isJoker && this.context === CARD_NODE_CONTEXT.HAND ? '_01' : ''
    this.setPage('cBack', 0)
    this.setPage('cJoker', Number(isJoker))
    this.setWild(card.isWild)
    loader_value.url = picture(`${ink}${CardDef.CARD_VALUE(byte)}${across}`)
    loader_flower_big.url = picture(isJoker ? byte : suit)
    if (!isJoker) loader_flower_small.url = picture(suit)
  }

  /** Shows the card with this byte. For 0 the card lies face down. */
  showByte(byte: number, levelRank: number): void {
    const [card] = byte === CardDef.CARD_BACK ? [] : idToCards(byte)
    if (card) this.setCardVO(card)
    else this.setPage('cBack', 1)
    this.setMainCard(card?.value === levelRank)
  }

  /** Hides an unused node and gives it any card, so that the browser builds the node before the game needs it. */
  prepare(): void {
    this.visible = false
    this.showByte(ANY_CARD, 0)
    this.willMove()
  }

  /**
   * Loads the pictures of the back and the jokers in advance, because loading them would delay the frame in which they
   * first appear. Call this for a single node, before `prepare`.
   */
  prepareDrawings(): void {
    for (const byte of [CardDef.CARD_BACK, CardDef.CARD_BJOKER, CardDef.CARD_RJOKER]) {
      this.showByte(byte, 0)
      this.children.forEach(keepPicturesOf)
    }
  }

  setSelectedVisual(on: boolean): void {
    // Returns early if nothing changes, because this is called for every card in every frame while a finger slides over
    // the hand.
    if (on === this.isOn('cSelected')) return
    this.setPage('cSelected', Number(on))
    this.showSelectedWild()
  }

  setMainCard(on: boolean): void {
    this.setPage('cMain', Number(on))
  }

  setWild(on: boolean): void {
    this.setPage('cWild', Number(on))
    this.showSelectedWild()
  }

  private showSelectedWild(): void {
    this.setPage('cSelectedWild', Number(this.isOn('cSelected') && this.isOn('cWild')))
  }

  private isOn(controller: string): boolean {
    return this.getController(controller)?.selectedIndex === 1
  }

  setCardTag(tag: CARD_TAG): void {
    this.ui.label_cardtag.setPage('cCardTag', tag)
  }

  setAnimState(state: CARD_ANIM): void {
    this.setPage('cAnim', state)
  }

  applyCardFrame(frame: CardFrame = null): void {
    this.ui.graph_frame.url = frame?.src ?? ''
    this.ui.graph_frame.visible = frame !== null
  }

  getContentWidth(): number {
    return this.face.width
  }

  getContentHeight(): number {
    return this.face.height
  }
}
