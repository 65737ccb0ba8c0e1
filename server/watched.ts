/** The object behind each proxy. */
const targets = new WeakMap<object, object>()

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null
const targetOf = (value: unknown): unknown => (isObject(value) && targets.get(value)) || value

/** The methods by which a map or a set changes. */
const CHANGING = new Set<PropertyKey>(['set', 'add', 'delete', 'clear'])

/**
 * Returns a proxy that can be used in place of the value. Every change that is made through the proxy, at any depth,
 * calls `changed`. The only exceptions are changes inside a frozen value, and inside the value of a field whose key is
 * a symbol.
 */
export function watched<T>(root: T, changed: () => void): T {
  const proxies = new WeakMap<object, object>()

  const fields: ProxyHandler<object> = {
    get: (target, key, proxy) => {
      const value = Reflect.get(target, key, proxy)
      return typeof key === 'symbol' ? value : watch(value)
    },
    // Notices every assignment to a field, even by a method of an array, because JavaScript calls `defineProperty` for
    // each assignment.
    defineProperty: (target, key, field) => {
      changed()
      return Reflect.defineProperty(target, key, field)
    },
    deleteProperty: (target, key) => {
      changed()
      return Reflect.deleteProperty(target, key)
    },
  }

  // The methods of maps and sets fail on a proxy, so they are called on the object behind the proxy.
  const collection: ProxyHandler<object> = {
    get: (target, key, proxy) => {
      const member = Reflect.get(target, key)
      if (typeof member !== 'function' || key === 'constructor') return member
      if (key === 'forEach')
        return (visit: (...entry: unknown[]) => void) =>
          member.call(target, (value: unknown, name: unknown) => visit(watch(value), watch(name), proxy))
      return (...args: unknown[]) => {
        if (CHANGING.has(key)) changed()
        const result = member.apply(target, args.map(targetOf))
        return isObject(result) && 'next' in result && Symbol.iterator in result ? each(result) : watch(result)
      }
    },
  }

  function* each(values: object): Generator<unknown> {
    for (const value of values as Iterable<unknown>) yield watch(value)
  }

  function watch(given: unknown): unknown {
    const value = targetOf(given)
    if (!isObject(value) || Object.isFrozen(value)) return value
    let proxy = proxies.get(value)
    if (proxy) return proxy
    if (isOpaque(value)) {
      // A proxy can't notice changes to bytes or dates. So reading such a value counts as a change already.
      changed()
      return value
    }
    proxy = new Proxy(value, value instanceof Map || value instanceof Set ? collection : fields)
    proxies.set(value, proxy)
    targets.set(proxy, value)
    return proxy
  }

  return watch(root) as T
}

/** Bytes, dates and other objects whose content is neither in fields nor in entries. */
const isOpaque = (value: object): boolean =>
  !(value instanceof Map || value instanceof Set || Array.isArray(value)) &&
  Object.prototype.toString.call(value) !== '[object Object]'

/** A copy that contains no proxies, so that it can be serialised. */
export function unwatched(given: unknown): unknown {
  const value = targetOf(given)
  if (!isObject(value) || isOpaque(value)) return value
  if (value instanceof Map) return new Map(Array.from(value, ([key, each]) => [unwatched(key), unwatched(each)]))
  if (value instanceof Set) return new Set(Array.from(value, unwatched))
  if (Array.isArray(value)) return value.map(unwatched)
  return Object.fromEntries(Object.entries(value).map(([key, each]) => [key, unwatched(each)]))
}
