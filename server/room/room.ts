import { i8, i16, i32, i64, u16 } from '../../src/net/core/byte-archive'
import { mfc } from '../../src/net/core/wire'
import { GameDefine } from '../../src/net/defs/game-define'
import { gs_opcodes as op } from '../../src/net/defs/gs-opcodes'
import { gs_opdata } from '../../src/net/defs/gs-opdata'
import { type ClientLine, unixTime } from '../line'
import type { RoomSeed } from '../lobby/game-tree'
import type { Profile, User } from '../users'
import type { Box } from './boxes'
import { CHAIR_COUNT } from './game-table'
import { FREE, Guest, READY, SIT } from './guest'
import { boxFields, guestRecord, guestUpdate, roomRecord, seatOf } from './records'
import { RoomTable } from './table'
import { Timers } from './timers'
import type { RoomWorld } from './world'

const TABLES = 60
const USERS_IN_A_PACKET = 200
/** Milliseconds after which a private table closes when none of its players is connected. */
const BOX_KEPT = 5 * 60 * 1000
/** Milliseconds for which a player without a connection keeps his chair at a private table whose game hasn't begun. */
const CHAIR_KEPT = 60 * 1000
/**
 * Milliseconds for which a player who has lost his connection keeps his chair at a table that isn't private, so that he
 * can come back and see the result of his hand.
 */
const RESULT_KEPT = 60 * 1000
/**
 * Milliseconds for which robots wait for a player who has stood up between two hands. If he asks for a table within
 * this time, he gets his old chair.
 */
const COMPANY_KEPT = 3000

/** A room with its players, robots and tables. */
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

  /** Lets a user into the room. If a chair was kept for the user, he is on this chair again. */
  enter(user: User, line: ClientLine, requestId: number): Guest {
    const known = this.guests.get(user.id)
    const guest = known ?? new Guest(user, this)
    if (!known) this.add(guest)
    guest.stopWaiting()
    guest.line = line
    guest.hasView = false

    const tell = (main: number, sub: number, ...body: unknown[]) => line.send(main, sub, body)
    const identity = [user.id, mfc(user.profile.account), i16(0), false]
    line.send(op.GR_MDM_USER, op.GR_SUB_R_USER_LOGIN, [i32(gs_opdata.LOGIN_ERR_SUCCESS), ...identity], requestId)
    tell(op.GR_MDM_SYSTEM, op.GR_SUB_R_SYS_SERVER, i64(unixTime(this.world.around.clock)))
    // Both lists of field types are empty: the client knows the types of all fields that this server sends.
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
   * Called when a player has lost his connection (`mayReturn` is true), has logged out, or is no longer waited for. He
   * keeps his chair until the hand is over. After a lost connection he keeps the chair longer, so that he can return to
   * a private table, or see the result of his hand at any other table.
   */
  depart(guest: Guest, mayReturn: boolean): void {
    const { table } = guest
    this.world.teams.of(guest.user.id)?.readyToPlay.delete(guest.user.id)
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

  /**
   * Frees the chair of a player who has lost his connection at a private table, after `CHAIR_KEPT` milliseconds. If the
   * table's game has begun, the player keeps his chair. The owner of a new table also keeps his chair, because he may
   * have left the app to invite friends.
   */
  private keepChair(guest: Guest, table: RoomTable): void {
    if (table.game.round > 0 || (guest.user.id === table.box?.ownerId && !table.hasPlayed)) return
    guest.stopWaiting = table.after(CHAIR_KEPT, () => this.depart(guest, false))
  }

  /** Closes a private table if none of its players is connected, neither now nor `BOX_KEPT` milliseconds later. */
  private closeWhenLeft(table: RoomTable): void {
    const isLeft = () => table.guests.every((guest) => !guest.line)
    table.stopClosing()
    if (isLeft()) table.stopClosing = table.after(BOX_KEPT, () => isLeft() && this.dismiss(table))
  }

  /** Lets the table play for a player who leaves in the middle of a hand. */
  leaveGame(guest: Guest): void {
    if (guest.isAbsent) return
    guest.isAbsent = true
    guest.table?.game.absent(guest.chair)
  }

  /** Sets up an empty table. Returns null when the room has no space for another table. */
  openTable(box: Box | null = null): RoomTable | null {
    let id = 0
    while (this.tables.has(id)) id++
    if (id >= TABLES) return null
    const table = new RoomTable(this, id, box)
    this.tables.set(id, table)
    return table
  }

  /** Moves a player from wherever he is to a chair that is free or has a robot on it. */
  sitDown(guest: Guest, table: RoomTable, chair: number): void {
    guest.stopWaiting()
    const previous = table.chairs[chair]
    if (previous?.isRobot) this.dropRobot(previous)
    if (guest.table) {
      // Shows the others first that the old chair is empty. The player's own client is told only of his new chair.
      const old = guest.table
      old.chairs[guest.chair] = null
      old.game.leave(guest.chair)
      this.tell(op.GR_SUB_R_USER_STATUS, [guest.user.id, u16(65535), u16(65535), FREE], [guest])
    }
    this.place(guest, table, chair)
    // Tells the clients first on which chair the table's owner sits, because they need the owner's chair when they draw
    // the player who has sat down.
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
   * Lets a player stand up between two hands. If he has played with robots alone, the robots wait for him, and `rejoin`
   * gives him his old chair again. When a player wants to go on after a hand, the app asks for another table, just as
   * if he wanted to change tables. At a new table he would lose the levels and the tribute of the hands before.
   */
  stepAway(guest: Guest): void {
    const { table, chair } = guest
    if (!table) return
    const isKept = table.awaitsNextHandOf(guest)
    this.standUp(guest)
    guest.keptSeat = isKept ? { table, chair } : null
    table.after(isKept ? COMPANY_KEPT : 0, () => this.tidy(table))
  }

  /** Takes the player back to the chair that `stepAway` has kept for him. Returns false when no chair is kept. */
  rejoin(guest: Guest): boolean {
    const { keptSeat } = guest
    guest.keptSeat = null
    if (!keptSeat || guest.table || this.tables.get(keptSeat.table.id) !== keptSeat.table) return false
    this.sitDown(guest, keptSeat.table, keptSeat.chair)
    return true
  }

  /**
   * Looks after a table that somebody has left. If only robots are left, closes it. Otherwise counts the votes again
   * and finds robots for the empty chairs.
   */
  tidy(table: RoomTable): void {
    if (this.tables.get(table.id) !== table) return
    if (table.hasPlayers) table.countVotes()
    else this.closeTable(table)
    if (this.tables.get(table.id) !== table) return
    if (table.box) this.closeWhenLeft(table)
    this.fillLater(table)
  }

  /** Puts robots on the empty chairs, unless one of them is for the mate of a player who sits at the table. */
  fill(table: RoomTable): void {
    if (table.game.isPlaying || !table.hasPlayers || table.awaitsMate) return
    const robots = [...table.chairs.keys()]
      .filter((chair) => !table.chairs[chair])
      .map((chair) => {
        const company = table.guests.map((guest) => guest.user.profile)
        const robot = new Guest(this.world.robots.make(this.seed, company), this, true)
        this.add(robot)
        this.place(robot, table, chair)
        robot.state = READY
        return robot
      })
    if (robots.length === 0) return
    this.tell(op.GR_SUB_R_USER_COME_EX, [u16(robots.length), ...robots.flatMap(guestRecord)])
    for (const robot of robots) table.game.ready(robot.chair)
  }

  /**
   * Puts robots on the empty chairs after a while. At a private table the chairs are kept for friends, so robots come
   * only if all players who sit there are ready.
   */
  fillLater(table: RoomTable): void {
    const { pace } = this.world
    const isWanted = () => !table.box || table.guests.every(({ isRobot, state }) => isRobot || state === READY)
    table.stopFilling()
    table.stopFilling = table.after(table.box ? pace.friends : pace.robot, () => isWanted() && this.fill(table))
  }

  /**
   * Finds a table for the player after a while. Players who look for a table at the same time are seated together. Only
   * a player with a mate is seated alone: the robots wait for his mate, and would keep the others from their hand.
   * `answer` is called for each player of the table, with `isSeated` false if the room has no free table.
   */
  match(guest: Guest, answer: (guest: Guest, isSeated: boolean) => void): void {
    guest.stopWaiting()
    this.waiting.push(guest)
    const hasMate = ({ user }: Guest) => (this.world.teams.of(user.id)?.members.size ?? 0) > 1
    const stop = this.timers.after(this.world.pace.match, () => {
      const together = hasMate(guest) ? [guest] : this.waiting.filter((other) => !hasMate(other)).slice(0, CHAIR_COUNT)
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

  /**
   * Called right after a hand. Players who have left during the hand lose their chairs, except at private tables. The
   * robots get ready for the next hand.
   */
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

  /**
   * Closes a private table. Tells its players only that the table has closed, because their clients free the chairs by
   * themselves.
   */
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

  // Messages to everybody in the room.

  tellSeat(guest: Guest): void {
    this.tell(op.GR_SUB_R_USER_STATUS, seatOf(guest))
  }

  /** Tells everybody in the room where the owner of a private table sits, and how he has set it up. */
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
    // Takes the robot off its chair before it leaves the room. Otherwise clients would still show the robot on the
    // chair.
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
