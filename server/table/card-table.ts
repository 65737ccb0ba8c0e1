import { GameShare, opcodes as op, PlayMode } from '../../src/game218/client/global-def'
import { createCardRules } from '../../src/game218/rules/card-rules'
import { type ByteArchive, u8, u16 } from '../../src/net/core/byte-archive'
import { gs_opcodes as frame } from '../../src/net/defs/gs-opcodes'
import type { GameTable, TableHost } from '../room/game-table'
import { GameSet } from './game-set'
import * as layout from './layouts'
import { four } from './layouts'
import type { HandRecording } from './recording'
import { Robot } from './robot'
import { Round } from './round'
import { groupsIn } from './saved-groups'
import { heldCoins } from './stake'

/** How long the table waits before it goes on, in milliseconds. The pauses give people time to follow the game. */
export const defaultTablePace = {
  /** Milliseconds for showing the level and dealing the cards. */
  deal: 3000,
  /** Milliseconds for showing how the players exchange the cards of a tribute. */
  exchange: 2000,
  /** The least time that a robot takes for a decision, in milliseconds. */
  think: 800,
  /** The most milliseconds that a robot adds to `think`, at random. */
  hesitate: 700,
}

export interface CardTableOptions {
  readonly pace?: Partial<typeof defaultTablePace>
  /** Called with every hand that was played to its end. */
  readonly onRecording?: (recording: HandRecording) => void
}

/**
 * The `PlayMode` of each variant of the game, by the variant's number. The number is the first digit of the room mode.
 * Variants that aren't in this list are classic.
 */
const MODES: { readonly [method: number]: PlayMode } = {
  2: PlayMode.TuantuanZhuan,
  3: PlayMode.BuXiPai,
  6: PlayMode.BaHongTao,
}

const ACE = 14

/** The card game at one table: plays hand after hand, and sends the state of the table to clients that come to it. */
export class CardTable implements GameTable {
  set: GameSet
  /** The hand that is being played; null between two hands. */
  current: Round | null = null
  readonly mode: PlayMode
  readonly cardRules = createCardRules()
  readonly robot = new Robot(this.cardRules)
  readonly pace: typeof defaultTablePace
  /**
   * The end of the last hand, for each chair whose player may not have seen it yet: the state of the table, and the
   * message with the result.
   */
  private readonly endings = new Map<number, { view: layout.TableView; end: unknown[] }>()
  /** The id of the user who last sat on each chair. */
  private readonly sitters = new Map<number, number | undefined>()

  constructor(
    readonly host: TableHost,
    private readonly options: CardTableOptions = {},
  ) {
    const { box, roomMode } = host.rules
    this.pace = { ...defaultTablePace, ...options.pace }
    this.mode = box ? box.gameMode : (MODES[Math.floor(roomMode / 10)] ?? PlayMode.JingDian)
    this.set = this.newSet()
  }

  get isPlaying(): boolean {
    return this.current !== null
  }

  get round(): number {
    return this.set.round
  }

  get totals(): readonly number[] {
    return this.set.totals
  }

  /**
   * The seconds that the players' clocks show for a turn. At a private table without a time limit, the turn may last
   * longer.
   */
  get turnSeconds(): number {
    return this.host.rules.box?.autoPlaySeconds || GameShare.DEFAULT_TIME_WAIT_OUTCARD
  }

  beans(chair: number): number {
    return this.host.seat(chair)?.user.profile.beans ?? 0
  }

  sit(chair: number): void {
    const [last, id] = [this.sitters.get(chair), this.host.seat(chair)?.user.id]
    this.sitters.set(chair, id)
    // Starts again at the lowest level when a new player sits down, because the levels belong to the four players who
    // have won them.
    if (last !== undefined && last !== id && !this.host.rules.box) this.set = this.newSet()
    // Drops the last result, because it lists the scores by chair: a new player would see the score of the player
    // before him as his own.
    if (last !== id && this.host.rules.box) this.endings.clear()
  }

  leave(chair: number): void {
    this.endings.delete(chair)
  }

  ready(chair: number): void {
    this.endings.delete(chair)
    if (this.isPlaying || !four((each) => this.host.seat(each)?.isReady).every(Boolean)) return
    if (this.set.isOver) this.set = this.newSet()
    this.set.round++
    this.current = new Round(this, (results, recording) => {
      this.current = null
      this.options.onRecording?.(recording)
      this.host.endHand(results)
      if (this.host.rules.box && this.set.isOver) this.reopen()
    })
    this.current.begin()
  }

  absent(chair: number): void {
    this.current?.setAuto(chair, true)
  }

  back(chair: number): void {
    this.current?.setAuto(chair, false)
  }

  restore(chair: number): void {
    const { current, host } = this
    const { box } = host.rules
    const ending = this.endings.get(chair)
    const view = ending?.view ?? layout.viewOf(this, chair)
    host.sendFrame(chair, frame.GR_SUB_R_FRAME_GAMEINFO, u8(view.scene), this.round, ...(box ? [box.ownerId] : []))
    host.send(chair, op.SUB_S_SCENE_HEAD, ...view.header)
    host.sendFrame(chair, frame.GR_SUB_R_FRAME_SCENE, ...view.frame)
    const groups = current ? groupsIn(current.hand.cards[chair]!, current.savedGroups[chair]!) : []
    if (groups.length > 0) host.send(chair, op.SUB_S_SORTED_CARD_TYPES, ...groups)
    // Sent to all players, because they see the decorations of the player who has come.
    host.sendAll(op.SUB_S_ALL_USE_TOOL, ...layout.equipment(this))
    host.sendAll(op.SUB_S_ARISTOCRAT_INFO, ...layout.vipLevels(this))
    host.sendFrame(chair, frame.GR_SUB_R_FRAME_INITFINISH)
    current?.restored(chair)
    if (ending) host.send(chair, op.SUB_S_GAME_END, ...ending.end)
  }

  /**
   * Sends the result of a hand, and keeps it for players who may have missed it. `lastViews` is the state of the table
   * that each player saw before the result.
   */
  tellEnd(lastViews: readonly layout.TableView[], end: unknown[]): void {
    this.host.sendAll(op.SUB_S_GAME_END, ...end)
    for (const [chair, view] of lastViews.entries()) this.endings.set(chair, { view, end })
  }

  heldCoins(chair: number, isAtTable: boolean): number {
    return this.current ? heldCoins(this.host.rules, this.current, chair, isAtTable) : 0
  }

  owesResult(chair: number): boolean {
    return this.endings.has(chair)
  }

  heardResult(chair: number): void {
    this.endings.delete(chair)
  }

  receive(chair: number, sub: number, body: ByteArchive): void {
    if (sub === op.SUB_C_SHORT_MSG) this.host.sendAll(op.SUB_S_SHORT_MSG, u16(chair), u8(body.u8()))
    else this.current?.receive(chair, sub, body)
  }

  dissolve(): void {
    this.host.sendAll(op.SUB_S_GAME_END, ...layout.handEnd(this, layout.DISSOLVED, null))
    this.close()
  }

  close(): void {
    this.current?.stop()
    this.current = null
  }

  /**
   * Called when the game at a private table has ended. The table is then as before its first hand: friends may come, go
   * and change chairs.
   */
  private reopen(): void {
    this.set = this.newSet()
    this.host.sendFrameAll(frame.GR_SUB_R_FRAME_UPDATE_ROUND, this.round)
  }

  private newSet(): GameSet {
    const { box } = this.host.rules
    const rules = {
      goal: box ? box.goalLevel : ACE,
      hands: box?.hands ?? 0,
      promotion: box?.promotionLevel ?? 3,
      hasTeams: this.mode !== PlayMode.TuantuanZhuan,
      hasTribute: box?.tribute ?? true,
    }
    return new GameSet(rules, () => this.host.random())
  }
}
