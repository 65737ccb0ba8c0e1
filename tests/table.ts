import type { CardTable } from '../server/table/card-table'
import type { GameClient } from '../src/game218/client/game-client'
import { GameShare } from '../src/game218/client/global-def'
import type { HandEnd } from '../src/game218/client/settlement'
import { logCards } from '../src/game218/rules/card-def'
import type { CardViewManager, Selection } from '../src/game218/rules/card-view-manager'
import { bytesOf } from '../src/game218/rules/cards-model-fixture'
import type { HandCardVO } from '../src/game218/rules/out-card-type'
import { SVR_DEF } from '../src/game218/rules/svr-def'
import type { App } from './app'

const { GAME_SCENE_FREE: FREE, GAME_SCENE_DOUBLE_TIMES: DOUBLING, GAME_SCENE_JIN_GONG: TRIBUTE } = GameShare
const { GAME_SCENE_FAN_GONG: RETURN, GAME_SCENE_OUT_CARD: PLAY, INVALID_CHAIR_ID: NOBODY } = GameShare

const PATIENCE = 3000

const sorted = (cards: readonly number[]) => cards.toSorted((a, b) => a - b)

/** The player at his table. He acts through the client's own operations and knows nothing but what it tells. */
export class Table {
  /** How the hands ended. */
  readonly ends: HandEnd[] = []
  private selection: Selection | null = null
  /** Until when he waits for others before he asks for the next hand again. */
  private patience = 0

  constructor(
    private readonly app: App,
    /** The same table on the server. */
    private readonly server: () => CardTable | undefined,
    private readonly chance: () => number,
    private readonly now: () => number,
  ) {
    app.mvc.on('GameEnd', (end: HandEnd) => this.ends.push(end))
    app.mvc.on('HandCardSelected', (selection: Selection) => {
      this.selection = selection
    })
  }

  get client(): GameClient | null {
    return this.app.late.roomCtrl.client as GameClient | null
  }

  private get cards(): CardViewManager {
    return this.app.CardViewManager.inst
  }

  // What he does.

  /** Plays cards by their names, as in "♥5 ♠5". */
  play(names: string): void {
    const { client, cards } = this
    cards.setSelectionByCard(bytesOf(names), true)
    const { cardType, keyCard, bombLine, indexs } = this.selection!
    cards.recordSelectedCards()
    client?.sendOutCard(cardType, keyCard, bombLine, indexs)
  }

  pass(): void {
    this.client?.sendPass()
  }

  /** Does what the table waits for, if it waits for him: by the hints, with a will of his own now and then. */
  act(): void {
    const { client, cards } = this
    const me = client?.getSelfPlayer()?.chairData
    const scene = client?.getGameScene() ?? FREE
    if (!client || !me || scene === FREE) {
      if (this.now() < this.patience) return
      this.patience = this.now() + PATIENCE
      this.app.late.roomCtrl.autoStart()
    } else if (scene === DOUBLING) {
      if (me.doubleTimesFlag === 0) client.sendDoubleTimes(this.chance() < 0.5 ? 1 : 0, 0, 0)
    } else if (scene === TRIBUTE) {
      const best = cards.getJinGongCards().find((each) => each !== null)
      if (me.canJinGong && !me.gongCard) client.sendJinGong(this.placeOf(best![0]!))
    } else if (scene === RETURN) {
      if (me.canHuanGong && !me.gongCard) client.sendHuanGong(this.placeOf(this.smallCard()))
    } else if (scene === PLAY && client.curChairId === client.myChairId && me.rank === 0) {
      const tips = cards.getTips()
      const isLeading = client.maxChairId === NOBODY
      const tip = tips[Math.floor(this.chance() ** 3 * tips.length)]
      if (!tip || (!isLeading && this.chance() < 0.2)) this.pass()
      else this.play(tip.map(({ cardVO }) => logCards(cardVO)).join(' '))
    }
  }

  private smallCard(): HandCardVO {
    const row = this.cards.getSortHandCards().flat()
    return row.find(({ cardVO }) => cardVO.value <= SVR_DEF.CARD_VALUE_10 && cardVO.power < 15) ?? row.at(-1)!
  }

  private placeOf(card: HandCardVO): number {
    this.cards.setSelection([card], true)
    return this.selection!.indexs[0]!
  }

  // What he knows, and what is so.

  /** The table as the client has it; null before it has been told. */
  seen() {
    const { client } = this
    if (!client?.mainCardValue.length) return null
    const seats = client.playerList.map((player) => player.chairData)
    const scene = client.getGameScene()
    const common = {
      scene,
      levels: client.mainCardValue,
      beans: client.playerList.map((player) => player.wealth),
      purse: this.app.late.mySelf.happybean,
    }
    if (scene === FREE) return common
    const hand = this.cards.getCurrentHandIds()
    const dealt = { ...common, rank: client.nowMainCard, hand: scene === PLAY ? hand : sorted(hand) }
    if (scene !== PLAY) return dealt
    return {
      ...dealt,
      counts: seats.map((seat) => seat.dwCardNum),
      ranks: seats.map((seat) => seat.rank),
      auto: seats.map((seat) => seat.bTuoGuan),
      plays: seats.map((seat) => seat.curOutCardList),
      turn: client.curChairId,
      toBeat: client.maxChairId,
    }
  }

  /** The same as the server has it. */
  truth() {
    const table = this.server()!
    const { current, set } = table
    const chair = this.client!.myChairId
    const common = {
      scene: current?.scene ?? FREE,
      levels: set.levels,
      beans: [0, 1, 2, 3].map((other) => table.beans(other)),
      purse: table.beans(chair),
    }
    if (!current) return common
    const { hand, scene } = current
    const dealt = { ...common, rank: set.rank, hand: this.heldBy(table, chair) }
    if (scene !== PLAY) return dealt
    return {
      ...dealt,
      counts: hand.cards.map((cards) => cards.length),
      ranks: hand.ranks,
      auto: current.isAuto,
      plays: hand.latest,
      turn: hand.turn,
      toBeat: hand.standing?.chair ?? NOBODY,
    }
  }

  /** Who has finished sees his partner's cards; what was given in the tribute has left the hand at once. */
  private heldBy({ current }: CardTable, chair: number): number[] {
    const { hand, scene } = current!
    if (scene === PLAY) return hand.cards[hand.ranks[chair] ? hand.partner(chair) : chair]!
    const cards = [...hand.cards[chair]!]
    if (hand.gifts[chair]) cards.splice(cards.indexOf(hand.gifts[chair]), 1)
    if (hand.phase === 'exchange') {
      const { giver, receiver } = hand.exchanges.find((each) => each.giver === chair || each.receiver === chair) ?? {}
      if (giver !== undefined) cards.push(hand.gifts[giver === chair ? receiver! : giver]!)
    }
    return sorted(cards)
  }
}
