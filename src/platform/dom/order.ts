/**
 * Finds the elements that can stay in place when their parent gets a new order, so that as few elements as possible are
 * moved. `numbers` lists the elements in the new order, each by its earlier position, or by -1 if it is new. Returns
 * the indexes of the longest rising sequence in `numbers`, because these elements are already in the right order.
 */
export function rising(numbers: readonly number[]): Set<number> {
  /** `ends[n]`: the index of the smallest number with which a rising sequence of n + 1 numbers can end. */
  const ends: number[] = []
  const before: number[] = []
  numbers.forEach((number, index) => {
    if (number < 0) return
    let length = 0
    let high = ends.length
    while (length < high) {
      const middle = (length + high) >> 1
      if (numbers[ends[middle]!]! < number) length = middle + 1
      else high = middle
    }
    before[index] = length > 0 ? ends[length - 1]! : -1
    ends[length] = index
  })
  const staying = new Set<number>()
  for (let at = ends.at(-1) ?? -1; at >= 0; at = before[at]!) staying.add(at)
  return staying
}

/** Brings the elements that stand in `parent` from one order into another, with as few moves as possible. */
export function arrange(parent: Element, now: readonly Element[], wanted: readonly Element[]): void {
  let start = 0
  while (start < now.length && now[start] === wanted[start]) start++
  let [end, last] = [now.length, wanted.length]
  while (end > start && last > start && now[end - 1] === wanted[last - 1]) {
    end--
    last--
  }
  if (end === start && last === start) return

  const places = new Map(now.slice(start, end).map((element, index) => [element, index]))
  const changed = wanted.slice(start, last)
  const numbers = changed.map((element) => places.get(element) ?? -1)
  for (const element of changed) places.delete(element)
  // Removes only what is still in `parent`. Other elements already have a new parent.
  for (const element of places.keys()) if (element.parentNode === parent) element.remove()

  const staying = rising(numbers)
  let next = wanted[last] ?? null
  for (let index = changed.length - 1; index >= 0; index--) {
    const element = changed[index]!
    if (!staying.has(index)) parent.insertBefore(element, next)
    next = element
  }
}
