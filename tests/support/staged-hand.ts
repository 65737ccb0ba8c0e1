import type { CardTable } from '../../server/table/card-table'
import { cardList } from '../../server/table/layouts'
import { opcodes as op } from '../../src/game218/client/global-def'
import { bytesOf } from '../../src/game218/rules/cards-model-fixture'
import { ByteArchive, u8, u16 } from '../../src/net/core/byte-archive'
import { packetOf } from '../../src/net/core/wire'
import type { Node } from '../../src/platform/engine/node'
import type { UiComponent } from '../../src/platform/ui/component'
import { sitDown } from './seated'
import type { World } from './world'

/** Milliseconds that a robot thinks, so that it never plays by itself. */
const FOR_EVER = 1e9

/** The cards of all players. `leader`, `givers` and `receivers` are views. The level is 2, so ♥2 is a wild card. */
export interface Staging {
  hands: [me: string, right: string, partner: string, left: string]
  leader?: number
  tribute?: { givers: number[]; receivers: number[] }
}

/**
 * A hand at a real table with the cards that a test wants. The three other players do only what the test has them do.
 */
export class StagedHand {
  private constructor(
    private readonly world: World,
    private readonly server: CardTable,
  ) {}

  static async sitDown(world: World, roomId?: number, beans?: number): Promise<StagedHand> {
    await sitDown(world, roomId, beans)
    const server = () => world.tableOf(world.user.id)
    await world.clock.until(() => !!server()?.current)
    server()!.pace.think = FOR_EVER
    return new StagedHand(world, server()!)
  }

  /** Replaces the cards that the table has dealt. */
  deal({ hands, leader = 0, tribute }: Staging): void {
    const { hand } = this.server.current!
    for (const [view, names] of hands.entries()) hand.cards[this.chair(view)] = bytesOf(names)
    const chairs = (views: number[]) => views.map((view) => this.chair(view))
    Object.assign(hand, {
      turn: this.chair(leader),
      tribute: tribute ? { givers: chairs(tribute.givers), receivers: chairs(tribute.receivers) } : null,
    })
    this.server.host.send(this.chair(0), op.SUB_S_DIS_CARD, cardList(hand.cards[this.chair(0)]!))
  }

  /** Sits down, deals, and waits until the level has been shown and the first player is asked. */
  static async begin(world: World, staging: Staging): Promise<StagedHand> {
    const staged = await StagedHand.sitDown(world)
    staged.deal(staging)
    await world.run(3000)
    return staged
  }

  // What the player at a view does. It is sent to the server, and the table shows it a moment later.

  play(view: number, names: string): void {
    const places = this.placesOf(view, names)
    this.ask(view, op.SUB_C_OUT_CARD, u16(0), u16(places.length), Uint8Array.from(places))
  }

  pass(...views: number[]): void {
    for (const view of views) this.ask(view, op.SUB_C_PASS)
  }

  declineDoubling(...views: number[]): void {
    for (const view of views) this.ask(view, op.SUB_C_DOUBLE_TIMES, u16(0))
  }

  give(view: number, name: string): void {
    const isTribute = this.server.current!.hand.phase === 'tribute'
    this.ask(view, isTribute ? op.SUB_C_JINGONG : op.SUB_C_HUANGONG, u8(this.placesOf(view, name)[0]!))
  }

  /** Makes the next play raise the multiplier. */
  announceBomb(): void {
    this.server.host.sendAll(op.SUB_S_UPDATE_BOMB_TIMES, 1, 1)
  }

  takeOverFor(view: number): void {
    this.server.current!.setAuto(this.chair(view), true)
  }

  // The player's own hand on screen

  private get nodes(): Node[] {
    return this.world.screen.find('comp_hand_cards')!.children.filter((node) => node.visible && node.getChild('strip'))
  }

  /** The visible strip of a card. If the player holds two of this name, the first. */
  card(name: string): Node {
    const strip = this.nodes.map((node) => node.getChild('strip')!).find(({ access }) => access?.name === name)
    if (!strip) throw new Error(`There is no ${name} in the hand`)
    return strip
  }

  /** Taps cards one after the other, too slowly for a double tap. */
  async tap(names: string): Promise<void> {
    for (const name of names.split(' ')) {
      this.world.app.driver.press(this.card(name))
      await this.world.run(350)
    }
  }

  get hand(): string {
    return namesOf(this.nodes)
  }

  get selected(): string {
    const isSelected = (node: Node) => pageOf(node, 'cSelected') === 1
    return namesOf(this.nodes.filter(isSelected))
  }

  private chair(view: number): number {
    const mine = [0, 1, 2, 3].findIndex((chair) => this.server.host.seat(chair)?.user === this.world.user)
    return (mine + view) % 4
  }

  private placesOf(view: number, names: string): number[] {
    const held: (number | null)[] = [...this.server.current!.hand.cards[this.chair(view)]!]
    return bytesOf(names).map((card) => {
      const place = held.indexOf(card)
      held[place] = null
      return place
    })
  }

  private ask(view: number, sub: number, ...body: unknown[]): void {
    this.server.receive(this.chair(view), sub, new ByteArchive(packetOf(0, 0, sub, body)))
  }
}

const namesOf = (nodes: readonly Node[]) => nodes.map((node) => node.getChild('strip')!.access!.name).join(' ')

export const pageOf = (node: Node | null, controller: string) =>
  (node as UiComponent | null)?.getController(controller)?.selectedIndex
