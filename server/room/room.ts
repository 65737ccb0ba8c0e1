import { i8, i16, i32, i64, u16 } from '../../src/net/core/byte-archive'
import { mfc } from '../../src/net/core/wire'
import { GameDefine } from '../../src/net/defs/game-define'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import { gs_opdata } from '../../src/net/defs/gs-opdata'
import type { Line } from '../line'
import type { RoomSeed } from '../lobby/game-tree'
import type { Profile, User } from '../users'
import type { Box } from './boxes'
import { CHAIRS } from './game-table'
import { FREE, Guest, READY, SIT } from './guest'
import { boxFields, guestRecord, guestUpdate, roomRecord, seatOf } from './records'
import { RoomTable } from './table'
import { Timers } from './timers'
import type { RoomWorld } from './world'

const TABLES = 60
const USERS_IN_A_PACKET = 200
/** How long a private table is kept for players whose lines are all lost. */
const BOX_KEPT = 5 * 60 * 1000
/** How long a guest's chair at a private table is kept for him while no set is on. */
const CHAIR_KEPT = 60 * 1000
/** How long any other chair is kept for who has lost the line and missed the end of his hand. */
const RESULT_KEPT = 60 * 1000
/** How long robots wait for their player to ask for a table, once he has stood up. */
const COMPANY_KEPT = 3000

/** A room: who is in it, and his way to a table and back. */
export class Room {
  readonly guests = new Map<number, Guest>()
  private readonly tables = new Map<number, RoomTable>()
  private readonly timers: Timers
  private waiting: Guest[] = []

  constructor(
    readonly seed: RoomSeed,
    readonly world: RoomWorld,
  ) {
    this.timers = new Timers(world.around)
  }

  get playerCount(): number {
    return [...this.guests.values()].filter((guest) => !guest.isRobot).length
  }

  close(): void {
    this.timers.clear()
    for (const table of this.tables.values()) table.close()
    for (const guest of this.guests.values()) guest.unwatch()
  }

  // Coming and going.

  /** Lets a user in, or back to the chair that was kept for him. */
  enter(user: User, line: Line, requestId: number): Guest {
    const known = this.guests.get(user.id)
    const guest = known ?? new Guest(user, this)
    if (!known) this.add(guest)
    guest.stopWaiting()
    guest.line = line
    guest.hasView = false

    const tell = (main: number, sub: number, ...body: unknown[]) => line.send(main, sub, body)
    const identity = [user.id, mfc(user.profile.account), i16(0), false]
    line.send(op.GR_MDM_USER, op.GR_SUB_R_USER_LOGIN, [i32(gs_opdata.LOGIN_ERR_SUCCESS), ...identity], requestId)
    tell(op.GR_MDM_SYSTEM, op.GR_SUB_R_SYS_SERVER, i64(Math.floor(this.world.around.clock.now() / 1000)))
    // No field is sent whose form the client doesn't know by itself.
    tell(op.GR_MDM_INFO, op.GR_SUB_R_INFO_UPDATE_FIELD_TYPE, u16(0), u16(0))
    tell(op.GR_MDM_INFO, op.GR_SUB_R_INFO_OPTION, ...roomRecord(this.seed, TABLES))
    const boxes = [...this.tables.values()].filter((table) => table.box)
    const boxRecords = boxes.flatMap((table) => [u16(table.id), 0, boxFields(table)])
    tell(op.GR_MDM_INFO, op.GR_SUB_R_INFO_TABLE_INFO_EX, u16(boxes.length), ...boxRecords)
    const all = [...this.guests.values()]
    for (let at = 0; at < all.length; at += USERS_IN_A_PACKET) {
      const some = all.slice(at, at + USERS_IN_A_PACKET)
      tell(op.GR_MDM_USER, op.GR_SUB_R_USER_COME_EX, u16(some.length), ...some.flatMap(guestRecord))
    }
    tell(op.GR_MDM_INFO, op.GR_SUB_R_INFO_INITFINISH)

    if (known) this.tell(op.GR_SUB_R_USER_STATUS, seatOf(guest), [guest])
    else this.tell(op.GR_SUB_R_USER_COME_EX, [u16(1), ...guestRecord(guest)], [guest])
    if (guest.isAbsent) {
      guest.isAbsent = false
      guest.table?.game.back(guest.chair)
    }
    return guest
  }

  /**
   * The line is lost, or the player logs out. His chair is kept through a hand; when he may return, also at a
   * private table, and for a result that he has missed.
   */
  depart(guest: Guest, mayReturn: boolean): void {
    const { table } = guest
    guest.line = null
    guest.mayReturn = mayReturn
    guest.stopWaiting()
    guest.hasView = false
    if (table?.game.isPlaying) {
      this.tellSeat(guest)
      this.leaveGame(guest)
    } else if (table?.box && mayReturn) {
      guest.state = SIT
      this.tellSeat(guest)
      this.keepChair(guest, table)
      this.closeWhenLeft(table)
    } else if (table && mayReturn && table.game.owesResult(guest.chair)) {
      this.tellSeat(guest)
      guest.stopWaiting = table.after(RESULT_KEPT, () => this.depart(guest, false))
    } else {
      this.standUp(guest)
      this.remove(guest)
      if (table) this.tidy(table)
    }
  }

  /** A set waits for its players, and a new table for its owner, who may be away to invite friends. */
  private keepChair(guest: Guest, table: RoomTable): void {
    if (table.game.round > 0 || (guest.user.id === table.box?.ownerId && !table.hasPlayed)) return
    guest.stopWaiting = table.after(CHAIR_KEPT, () => this.depart(guest, false))
  }

  private closeWhenLeft(table: RoomTable): void {
    const isLeft = () => table.guests.every((guest) => !guest.line)
    table.stopClosing()
    if (isLeft()) table.stopClosing = table.after(BOX_KEPT, () => isLeft() && this.dismiss(table))
  }

  /** The game plays for who leaves it during a hand. */
  leaveGame(guest: Guest): void {
    if (guest.isAbsent) return
    guest.isAbsent = true
    guest.table?.game.absent(guest.chair)
  }

  // Tables.

  openTable(box: Box | null = null): RoomTable | null {
    let id = 0
    while (this.tables.has(id)) id++
    if (id >= TABLES) return null
    const table = new RoomTable(this, id, box)
    this.tables.set(id, table)
    return table
  }

  /** Takes a player from wherever he is to a free chair, or to that of a robot. */
  sitDown(guest: Guest, table: RoomTable, chair: number): void {
    guest.stopWaiting()
    const previous = table.chairs[chair]
    if (previous?.isRobot) this.dropRobot(previous)
    if (guest.table) {
      // He goes straight to the new chair; the others first see the old one empty.
      const old = guest.table
      old.chairs[guest.chair] = null
      old.game.leave(guest.chair)
      this.tell(op.GR_SUB_R_USER_STATUS, [guest.user.id, u16(65535), u16(65535), FREE], [guest])
    }
    this.place(guest, table, chair)
    // The clients look for the owner's chair when they draw who has come.
    if (table.box?.ownerId === guest.user.id) this.tellBox(table)
    this.tellSeat(guest)
  }

  standUp(guest: Guest): void {
    const { table, chair } = guest
    guest.stopWaiting()
    if (!table) return
    this.free(guest)
    table.game.leave(chair)
    this.tellSeat(guest)
    if (table.box?.ownerId === guest.user.id) this.tellBox(table)
  }

  /**
   * The app goes on after a hand by asking for another table, in the same words as for a real change. Levels and
   * tribute would never come that way, so who has played with robots alone finds his chair again: see `rejoin`.
   */
  stepAway(guest: Guest): void {
    const { table, chair } = guest
    if (!table) return
    const isKept = table.awaitsNextHandOf(guest)
    this.standUp(guest)
    guest.keptSeat = isKept ? { table, chair } : null
    table.after(isKept ? COMPANY_KEPT : 0, () => this.tidy(table))
  }

  /** Whether he sits with his robots again. */
  rejoin(guest: Guest): boolean {
    const { keptSeat } = guest
    guest.keptSeat = null
    if (!keptSeat || guest.table || this.tables.get(keptSeat.table.id) !== keptSeat.table) return false
    this.sitDown(guest, keptSeat.table, keptSeat.chair)
    return true
  }

  /** Looks after a table that somebody has left. */
  tidy(table: RoomTable): void {
    if (this.tables.get(table.id) !== table) return
    if (table.hasPlayers) table.countVotes()
    else this.closeTable(table)
    if (this.tables.get(table.id) !== table) return
    if (table.box) this.closeWhenLeft(table)
    this.fillLater(table)
  }

  /** Has robots take the empty chairs. */
  fill(table: RoomTable): void {
    if (table.game.isPlaying || !table.hasPlayers) return
    const robots = [...table.chairs.keys()]
      .filter((chair) => !table.chairs[chair])
      .map((chair) => {
        const taken = table.guests.map((guest) => guest.user.profile.nickname)
        const robot = new Guest(this.world.robots.make(this.seed, taken), this, true)
        this.add(robot)
        this.place(robot, table, chair)
        robot.state = READY
        return robot
      })
    if (robots.length === 0) return
    this.tell(op.GR_SUB_R_USER_COME_EX, [u16(robots.length), ...robots.flatMap(guestRecord)])
    for (const robot of robots) table.game.ready(robot.chair)
  }

  /** A private table keeps its chairs for friends, until all who sit there have been ready for a while. */
  fillLater(table: RoomTable): void {
    const { pace } = this.world
    const isWanted = () => !table.box || table.guests.every(({ isRobot, state }) => isRobot || state === READY)
    table.stopFilling()
    table.stopFilling = table.after(table.box ? pace.friends : pace.robot, () => isWanted() && this.fill(table))
  }

  /** Looks for a table; who looks at the same time gets the same one. Answers whether there was one. */
  match(guest: Guest, answer: (guest: Guest, isSeated: boolean) => void): void {
    guest.stopWaiting()
    this.waiting.push(guest)
    const stop = this.timers.after(this.world.pace.match, () => {
      const together = this.waiting.slice(0, CHAIRS)
      for (const other of together) other.stopWaiting()
      const table = this.openTable()
      if (table) {
        for (const [chair, other] of together.entries()) this.sitDown(other, table, chair)
        this.fill(table)
      }
      for (const other of together) answer(other, table !== null)
    })
    guest.stopWaiting = () => {
      stop()
      this.waiting = this.waiting.filter((other) => other !== guest)
      guest.stopWaiting = () => {}
    }
  }

  /** Right after a hand: who has left it goes now, and the robots get ready for the next one. */
  handOver(table: RoomTable): void {
    for (const guest of table.guests) {
      if (guest.isRobot) this.world.robots.supply(guest.user, this.seed)
      if (!guest.isAbsent) continue
      guest.isAbsent = false
      if (table.box) {
        if (!guest.line) this.keepChair(guest, table)
      } else if (guest.line) this.standUp(guest)
      else this.depart(guest, guest.mayReturn)
    }
    this.tidy(table)
    if (this.tables.get(table.id) === table) table.readyRobots()
  }

  /** Ends a private table. The players' clients free themselves. */
  dismiss(table: RoomTable): void {
    const players = table.guests.filter((guest) => !guest.isRobot)
    for (const guest of players) {
      guest.tell(op.GR_MDM_USER, op.GR_SUB_R_USER_DISMISS_BOX, i8(gs_opdata.GAMEBOX_ERR_SUCCESS))
      this.free(guest)
      this.tell(op.GR_SUB_R_USER_STATUS, seatOf(guest), players)
      if (!guest.line) this.remove(guest)
    }
    this.closeTable(table)
  }

  // What everybody in the room hears.

  tellSeat(guest: Guest): void {
    this.tell(op.GR_SUB_R_USER_STATUS, seatOf(guest))
  }

  /** Where the owner of a private table sits, and how he set it up. */
  tellBox(table: RoomTable): void {
    this.tell(op.GR_SUB_R_INFO_TABLE_INFO_UPDATE, [u16(1), u16(table.id), boxFields(table)], [], op.GR_MDM_INFO)
  }

  tellRecords(guests: readonly Guest[]): void {
    this.tell(op.GR_SUB_R_USER_UPDATE, [u16(guests.length), ...guests.flatMap(({ user }) => guestUpdate(user) ?? [])])
  }

  private tell(sub: number, body: unknown[], except: readonly Guest[] = [], main = op.GR_MDM_USER): void {
    for (const guest of this.guests.values()) if (!except.includes(guest)) guest.line?.send(main, sub, body)
  }

  private add(guest: Guest): void {
    this.guests.set(guest.user.id, guest)
    guest.user.cashVouchers()
    guest.unwatch = guest.user.watch({
      profile: (changed: (keyof Profile)[]) => {
        const update = guestUpdate(guest.user, changed)
        if (update) this.tell(op.GR_SUB_R_USER_UPDATE, [u16(1), ...update])
      },
    })
  }

  private remove(guest: Guest): void {
    this.guests.delete(guest.user.id)
    guest.user.cashVouchers()
    this.world.teams.of(guest.user.id)?.readyToPlay.delete(guest.user.id)
    guest.unwatch()
    this.tell(op.GR_SUB_R_USER_LEFT, [guest.user.id])
  }

  private place(guest: Guest, table: RoomTable, chair: number): void {
    Object.assign(guest, { table, chair, state: SIT, hasView: false, isAbsent: false })
    table.chairs[chair] = guest
    table.game.sit(chair)
  }

  private free(guest: Guest): void {
    if (guest.table) guest.table.chairs[guest.chair] = null
    const chair = GameDefine.INVALID_CHAIR_ID
    Object.assign(guest, { table: null, chair, state: FREE, hasView: false, isAbsent: false })
  }

  private dropRobot(robot: Guest): void {
    // A user who only leaves stays on his chair in the clients' eyes.
    this.standUp(robot)
    this.remove(robot)
  }

  private closeTable(table: RoomTable): void {
    for (const guest of table.guests) this.dropRobot(guest)
    table.close()
    this.tables.delete(table.id)
    if (table.box) this.world.boxes.close(table.box)
  }
}
