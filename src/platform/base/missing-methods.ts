// The first module that the page runs. It adds the methods that the app uses and its oldest browsers lack. With these,
// they have all that `lib` in tsconfig.json names. Workers don't load this module.

function add(target: object, methods: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(methods))
    if (!(name in target)) Object.defineProperty(target, name, { value, writable: true, configurable: true })
}

type Test = (item: unknown, index: number, list: unknown[]) => unknown

const methods = {
  findLastIndex(this: unknown[], test: Test, self?: unknown) {
    let at = this.length - 1
    while (at >= 0 && !test.call(self, this[at], at, this)) at--
    return at
  },
  findLast(this: unknown[], test: Test, self?: unknown) {
    return this[this.findLastIndex(test, self)]
  },
  toReversed(this: unknown[]) {
    return this.slice().reverse()
  },
  toSorted(this: unknown[], order?: (a: unknown, b: unknown) => number) {
    return this.slice().sort(order)
  },
  with(this: unknown[], index: number, item: unknown) {
    const copy = this.slice()
    copy[index < 0 ? copy.length + index : index] = item
    return copy
  },
}
add(Object.getPrototypeOf(Uint8Array.prototype), methods)
add(Array.prototype, {
  ...methods,
  toSpliced(this: unknown[], ...change: [number, number, ...unknown[]]) {
    const copy = this.slice()
    copy.splice(...change)
    return copy
  },
})
add(Object, { hasOwn: (record: object, key: PropertyKey) => !!Object.getOwnPropertyDescriptor(record, key) })
add(AbortSignal.prototype, {
  throwIfAborted(this: AbortSignal) {
    if (this.aborted) throw this.reason ?? new DOMException('aborted', 'AbortError')
  },
})
