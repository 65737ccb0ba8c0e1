import type { ByteArchive } from '../../src/net/core/byte-archive'
import { GameDefine } from '../../src/net/defs/game-define'
import type { BoxRules } from './game-table'
import type { Room } from './room'
import type { RoomTable } from './table'

/**
 * Reads a number from the options that the client has written, such as "GameMode=0,cycleDissmissBox=10". Gives
 * `otherwise` when the key is missing, or its value isn't a whole number from 0 on.
 */
const numberIn = (options: string, key: string, otherwise = 0): number => {
  const item = options.split(',').find((text) => text.startsWith(`${key}=`))
  const value = Number(item?.slice(key.length + 1))
  return item && Number.isInteger(value) && value >= 0 ? value : otherwise
}

const LONGEST_OPTIONS = 1024
/**
 * The most characters in the options that everybody in the room sees. This is less than `LONGEST_OPTIONS`, because a
 * player who enters the room gets these options for all tables in one packet.
 */
const LONGEST_SHOWN_OPTIONS = 256

/** A private table, which friends find by its number. */
export class Box {
  /** Null until the owner has come to the room and set the table up. */
  table: RoomTable | null = null
  rounds = 0
  additionalOptions = ''
  reportsAddresses = false
  private options = ''

  constructor(
    readonly number: number,
    readonly ownerId: number,
    readonly room: Room,
  ) {}

  get ownerChair(): number {
    const chair = this.table?.chairs.findIndex((guest) => guest?.user.id === this.ownerId) ?? -1
    return chair < 0 ? GameDefine.INVALID_CHAIR_ID : chair
  }

  get rules(): BoxRules {
    const goalLevel = numberIn(this.options, 'cycleDissmissBox')
    return {
      number: this.number,
      ownerId: this.ownerId,
      gameMode: numberIn(this.options, 'GameMode'),
      goalLevel,
      hands: goalLevel > 0 ? 0 : this.rounds || 8,
      promotionLevel: numberIn(this.options, 'promotionLevel', 3),
      shownCards: numberIn(this.options, 'showCardsCount', 10),
      autoPlaySeconds: numberIn(this.options, 'tuoGuanTime'),
      tribute: numberIn(this.options, 'playWithJinGong', 1) === 1,
    }
  }

  /**
   * Reads the rules of the table from the owner's request. The request begins with the table's number, which the caller
   * must have read already. Returns false when the texts in the request are too long.
   */
  setUp(body: ByteArchive): boolean {
    body.u32()
    this.rounds = body.u16()
    body.u32()
    body.u8()
    this.options = body.text()
    body.u16()
    body.bool()
    this.additionalOptions = body.text()
    this.reportsAddresses = body.bool()
    return this.options.length <= LONGEST_OPTIONS && this.additionalOptions.length <= LONGEST_SHOWN_OPTIONS
  }
}

/** Numbers of private tables have six digits. */
const FIRST = 100000
const COUNT = 900000

export class Boxes {
  private readonly boxes = new Map<number, Box>()

  constructor(private readonly random: () => number) {}

  open(ownerId: number, room: Room): Box {
    // Gives up a table that the owner has reserved earlier but never set up.
    for (const box of this.boxes.values()) if (box.ownerId === ownerId && !box.table) this.close(box)
    let number: number
    do number = FIRST + Math.floor(this.random() * COUNT)
    while (this.boxes.has(number))
    const box = new Box(number, ownerId, room)
    this.boxes.set(number, box)
    return box
  }

  find(number: number): Box | null {
    return this.boxes.get(number) ?? null
  }

  close(box: Box): void {
    this.boxes.delete(box.number)
  }
}
