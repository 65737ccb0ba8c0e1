import type { CardTable } from '../../server/table/card-table'
import type { GameClient } from '../../src/game218/client/game-client'
import { GameShare } from '../../src/game218/client/global-def'
import type { HandEnd } from '../../src/game218/client/settlement'
import { logCards } from '../../src/game218/rules/card-def'
import { idToCards } from '../../src/game218/rules/card-rules'
import type { Point } from '../../src/platform/base/geometry'
import type { UiComponent } from '../../src/platform/ui/component'
import type { UiObject } from '../../src/platform/ui/object'
import type { App } from './app'

const { GAME_SCENE_FREE: FREE, GAME_SCENE_OUT_CARD: PLAY, INVALID_CHAIR_ID: NOBODY } = GameShare

/** Milliseconds until the player presses the same button again when nothing has come of it. */
const ANSWER_TIME = 3000

/** Buttons that the player presses whenever they show, the most urgent first. */
const PLAIN = ['btn_Again', 'btn_cancel', 'btn_ready', 'btn_start', 'btn_jingong', 'btn_huangong', 'btn_can_not_out']
/** The cards on offer as a tribute, one for each suit. */
const TRIBUTES = [1, 2, 3, 4, 5].map((suit) => `compCard_${suit}`)

const sorted = (cards: readonly number[]) => cards.toSorted((a, b) => a - b)
const nameOf = (card: number) => logCards(...idToCards(card))

/** The player at the table. He knows only what the screen shows, and presses what is there. */
export class Table {
  /** The ends of all hands, in order. */
  readonly ends: HandEnd[] = []
  /** The button that the player has pressed last, and when. */
  private last = { button: '', at: 0 }

  constructor(
    private readonly app: App,
    /** Gives the player's table on the server. */
    private readonly server: () => CardTable | undefined,
    private readonly chance: () => number,
    private readonly now: () => number,
  ) {
    app.mvc.on('GameEnd', (end) => this.ends.push(end))
  }

  get client(): GameClient | null {
    return this.app.roomCtrl.client as GameClient | null
  }

  // What the player sees

  /** All parts of the table that show, by their names. */
  private get parts(): Map<string, UiObject[]> {
    const parts = new Map<string, UiObject[]>()
    const walk = (part: UiObject) => {
      if (!part.visible) return
      if (part.name) parts.get(part.name)?.push(part) ?? parts.set(part.name, [part])
      for (const child of part.children) walk(child as UiObject)
    }
    const root = this.app.uiRoot()?.children.find((each) => each.constructor.name === 'GameRootComp')
    if (root) walk(root as UiObject)
    return parts
  }

  /** A part that shows, however deep it lies; "comp_player1.txt_hb" is one inside another. */
  find(path: string): UiObject | null {
    const [name = '', ...inside] = path.split('.')
    const outer = this.parts.get(name)?.at(-1) as UiComponent | undefined
    const part = inside.length > 0 ? outer?.getChild(inside.join('.')) : outer
    return part?.visible ? part : null
  }

  text = (path: string): string => this.find(path)?.text ?? ''

  /** The texts of all named parts that are shown. */
  get words(): string[] {
    return [...this.parts.values()].flat().map((part) => part.text)
  }

  /** The names of the player's cards, from left to right. */
  get hand(): string[] {
    return this.cards.map((card) => card.access?.name ?? '')
  }

  /** Where the player's cards lie on the screen. */
  get places(): Point[] {
    return this.cards.map((card) => card.localToGlobal(0, 0))
  }

  /**
   * Where the cards lie after the window has been resized and set back, which computes their places anew. The result
   * must equal `places`.
   */
  placesAnew(): Point[] {
    const { stage } = this.app
    const { width, height } = stage.windowSize
    stage.setWindow(width * 1.5, height)
    stage.setWindow(width, height)
    return this.places
  }

  private get cards(): UiObject[] {
    return this.parts.get('strip') ?? []
  }

  get isMyTurn(): boolean {
    const { parts } = this
    return parts.has('btn_out_card') || parts.has('btn_can_not_out')
  }

  // What the player does

  /** Fails when the part isn't there or something lies over it. */
  press(path: string): void {
    const part = this.find(path)
    if (!part) throw new Error(`There is no ${path} on the table`)
    this.app.driver.press(part)
  }

  /** Plays cards by their names, as in "♥5 ♠5". */
  play(names: string): void {
    const left = [...this.cards]
    for (const name of names.split(' ')) {
      const place = left.findIndex((card) => card.access?.name === name)
      if (place < 0) throw new Error(`He holds no ${name}`)
      this.app.driver.press(left.splice(place, 1)[0]!)
    }
    this.press('btn_out_card')
  }

  /** Does what the table waits for, if it waits for the player. He mostly plays by the hints. */
  act(): void {
    const { parts, chance } = this
    const touch = (name: string) => this.touch(parts.get(name)?.at(-1))
    const answer = (name: string) => {
      if (name === this.last.button && this.now() - this.last.at < ANSWER_TIME) return false
      if (!touch(name)) return false
      this.last = { button: name, at: this.now() }
      return true
    }
    if (!parts.has(this.last.button)) this.last.button = ''
    // The buttons of a tribute are off while no card is selected, for example after sorting. Select one again.
    if (parts.get('btn_jingong')?.[0]?.enabled === false) TRIBUTES.some(touch)
    if (parts.get('btn_huangong')?.[0]?.enabled === false) this.touch(this.smallCard)
    if (chance() < 0.005) touch('btn_onekey_sort')
    if (PLAIN.some(answer)) return
    if (parts.has('btn_no_double')) [chance() < 0.5 ? 'btn_double' : '', 'btn_no_double'].some(answer)
    else if (parts.has('btn_out_card') && !(chance() < 0.2 && touch('btn_no_out'))) {
      do touch('btn_tip_card')
      while (chance() < 0.3)
      touch('btn_out_card')
    }
  }

  /** Presses a part if it can be pressed. Returns whether it was. */
  tryTo = (path: string): boolean => this.touch(this.find(path) ?? undefined)

  /** A card that the player may give back for a tribute: a 10 or lower, and not of the level. */
  private get smallCard(): UiObject | undefined {
    const level = nameOf(0x10 + (this.client?.nowMainCard ?? 0)).at(-1)
    return this.cards.findLast(({ access }) => /[2-9T]$/.test(access?.name ?? '') && access?.name.at(-1) !== level)
  }

  /** Presses a part. False when it is off or something lies over it. */
  private touch(part: UiObject | undefined): boolean {
    if (!part?.enabled) return false
    try {
      this.app.driver.press(part)
      return true
    } catch {
      return false
    }
  }

  // What the app knows, and what the server knows

  /** The table as the app has it and shows it; null until the server has told it. */
  seen() {
    const { client } = this
    if (!client?.isInitComplete) return null
    const seats = client.playerList.map((player) => player.chairData)
    const scene = client.getGameScene()
    const common = {
      scene,
      levels: client.mainCardValue,
      beans: client.playerList.map((player) => player.wealth),
      purse: this.app.mySelf.happybean,
    }
    if (scene === FREE) return common
    const hand = this.app.CardViewManager.inst.getCurrentHandIds()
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
      onScreen: {
        hand: this.hand.sort(),
        isMyTurn: this.isMyTurn,
        counts: [1, 2, 3].map((view) => this.text(`comp_player${view}.txt_cards_num`)),
        places: [0, 1, 2, 3].map((view) => Number(this.find(`comp_player${view}.loader_rank`)?.icon.at(-1) ?? 0)),
      },
    }
  }

  /** The same fields as in `seen`, from the server. The two must be equal. */
  truth() {
    const table = this.server()!
    const { current, set } = table
    const chair = this.client!.myChairId
    const common = {
      scene: current?.scene ?? FREE,
      // The client hears the levels of a new set only with its first hand.
      levels: set.round > 0 ? set.levels : this.client!.mainCardValue,
      beans: [0, 1, 2, 3].map((other) => table.beans(other)),
      purse: table.beans(chair),
    }
    if (!current) return common
    const { hand, scene } = current
    const dealt = { ...common, rank: set.rank, hand: this.heldBy(table, chair) }
    if (scene !== PLAY) return dealt
    const toldFrom = table.host.rules.box ? this.client!.limitCardsTipCnt : 9
    const told = (cards: number) => (cards > 0 && cards <= toldFrom ? String(cards) : '')
    const chairs = [0, 1, 2, 3].map((view) => this.client!.getChairFromView(view))
    return {
      ...dealt,
      counts: hand.cards.map((cards) => cards.length),
      ranks: hand.ranks,
      auto: current.isAuto,
      plays: hand.latest,
      turn: hand.turn,
      toBeat: hand.standing?.chair ?? NOBODY,
      onScreen: {
        hand: dealt.hand.map(nameOf).sort(),
        isMyTurn: hand.turn === chair && !current.isAuto[chair],
        counts: chairs.slice(1).map((other) => told(hand.cards[other]!.length)),
        places: chairs.map((other) => hand.ranks[other]),
      },
    }
  }

  /**
   * The cards that the app of the player on `chair` must show: his own, or those of his partner when he has finished.
   * During a tribute a card that he has given is gone at once.
   */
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
