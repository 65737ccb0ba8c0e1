/*
 * Describes games, categories and stations by their ids. Games and categories fill themselves from
 * a record whose reader must already stand behind the id, while a station only gets its name
 * through a setter.
 */
import { CustomSerializer } from '../../core/custom-serializer'
import { GameDefine } from '../../defs/game-define'
import { hasMore, type ListRecord, readerOf } from './list-record'

export class GameInfo {
  private name = ''
  private key = ''
  private sort = 0

  constructor(private readonly id: number) {}

  getId(): number {
    return this.id
  }
  getName(): string {
    return this.name
  }
  getKey(): string {
    return this.key
  }
  getSort(): number {
    return this.sort
  }

  loadFromServer(record: ListRecord): void {
    const a = readerOf(record)
    this.name = CustomSerializer.MfcLoadString(a)
    this.key = CustomSerializer.MfcLoadString(a)
    // A shorter record ends before this field. `sort` then keeps its value, which is 0 at first.
    if (hasMore(a)) this.sort = a.i32()
  }
}

export class CategoryInfo {
  private name = ''
  private type = GameDefine.CATEGORY_TYPE_UNKNOWN

  /**
   * Not readonly as in the other two classes, because `setID` can replace it.
   */
  constructor(private id: number) {}

  getId(): number {
    return this.id
  }
  getName(): string {
    return this.name
  }
  getType(): number {
    return this.type
  }

  setID(id: number): void {
    this.id = id
  }

  setName(name: string): void {
    this.name = name
  }

  setType(type: number): void {
    this.type = type
  }

  loadFromServer(record: ListRecord): void {
    const a = readerOf(record)
    this.name = CustomSerializer.MfcLoadString(a)
    // The type is one byte, from 0 to 255. Without it, the category keeps the type that it had, at
    // first the unknown one.
    if (hasMore(a)) this.type = a.u8()
  }
}

export class StationInfo {
  private name = ''

  constructor(private readonly id: number) {}

  getId(): number {
    return this.id
  }
  getName(): string {
    return this.name
  }

  setName(name: string): void {
    this.name = name
  }
}
