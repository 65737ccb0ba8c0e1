type Keyed = Record<string, unknown>

/** The number by which `sortNew` orders an item: its property `key`, or the result of its method with this name. */
const rankOf = (item: unknown, key: string): number => {
  const value = (item as Keyed)[key]
  return Number(typeof value === 'function' ? value.call(item) : value)
}

const copyOf = <T>(value: T): T => (Array.isArray(value) ? ([...value] as T) : value)

export const ut = {
  /** Whether the device stores the low byte of a number first, as packets do. */
  littleEndian: new Uint16Array(Uint8Array.of(0, 1).buffer)[0] === 256,

  /** Joins two words to one number of `bits` bits. Gives 0 unless there are two words and `bits` is 16, 32 or 64. */
  getUint64By32(words: readonly number[], bits = 32, signed = true, littleEndian = true): number {
    if (words.length !== 2 || ![16, 32, 64].includes(bits)) return 0
    const [low, high] = (littleEndian ? words : [...words].reverse()) as [number, number]
    const half = 2 ** (bits / 2)
    const unsigned = ((low % half) + half) % half
    return high * half + (signed && unsigned >= half / 2 ? unsigned - half : unsigned)
  },

  getLength: (object: unknown): number =>
    typeof object === 'object' && object !== null ? Object.keys(object).length : 0,

  /**
   * Without `key`, sorts a list of numbers in place. With `key`, returns a sorted copy, in which equal items keep their
   * order.
   */
  sortNew<T>(list: T[], descending = false, key?: string): T[] {
    const sign = descending ? -1 : 1
    if (key === undefined) return list.sort((a, b) => sign * (Number(a) - Number(b)))
    return [...list].sort((a, b) => sign * (rankOf(a, key) - rankOf(b, key)))
  },

  /** Inserts the items of the list `items`, or `times` copies of the single item `items`, at `index`. */
  insertArr<T>(list: T[], index: number, items: T | T[], times = 1): T[] {
    list.splice(index, 0, ...(Array.isArray(items) ? items : new Array<T>(times).fill(items)))
    return list
  },

  /**
   * The width of a text, counted in Latin letters. A character beyond Latin-1, such as a Chinese one, counts as two.
   */
  getStrLength: (text: string): number => text.length + text.replace(/[\0-\xff]/g, '').length,

  sizeof: (value: { length: number }): number => value.length,

  objhas: (object: Keyed, key: string): unknown => object[key],

  getObjKeyForValue: (object: Keyed, value: unknown): string =>
    Object.keys(object).find((key) => object[key] === value) ?? '',

  /** The first `size` items of `list`, filled up with `fill`. */
  arrResize: <T>(size: number, fill: T, list: readonly T[] = []): T[] =>
    Array.from({ length: size }, (_, i) => (i < list.length ? (list[i] as T) : fill)),

  arrCur: <T>(list: readonly T[], from: number, to?: number): T[] => list.slice(from, to),

  arrInit<T>(list: T[], value: T, count: number): T[] {
    for (let i = 0; i < count; i++) list[i] = copyOf(value)
    return list
  },
}
