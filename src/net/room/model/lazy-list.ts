/** A list whose items are made when they are first used, because a room may have tens of thousands of tables. */
export class LazyList<T> {
  private readonly made = new Map<number, T>()

  constructor(
    public length: number,
    private readonly make: (index: number) => T,
  ) {}

  get(index: number): T | null {
    if (!(index >= 0 && index < this.length)) return null
    const item = this.made.get(index) ?? this.make(index)
    this.made.set(index, item)
    return item
  }

  *[Symbol.iterator](): Generator<T> {
    for (let index = 0; index < this.length; index++) yield this.get(index)!
  }
}
