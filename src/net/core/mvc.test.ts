/*
 * Checks how the bus delivers events to mediators and plain listeners, and how each kind is
 * removed. The tests share the one global bus, so each removes what it has bound before it ends.
 */
import { expect, test, vi } from 'vitest'
import { Mediator, mvc } from './mvc'

/**
 * A and B carry unknown, which allows undefined, so send('A') compiles without data; C needs a
 * string.
 */
declare module './mvc' {
  interface BusEvents extends Record<'A' | 'B', unknown> {
    C: string
  }
}

test('a mediator hears its events once each until it is removed', () => {
  const heard: unknown[][] = []
  class Watcher extends Mediator {
    override onEvent(...args: [string, unknown?]) {
      heard.push(args)
    }
  }
  // A plain function, not an arrow, so that it receives the caller as this. No caller is given
  // below, so that is the mediator itself.
  const handler = function (this: unknown, ...args: unknown[]) {
    heard.push([this === watcher, ...args])
  }
  const watcher: Mediator = new Watcher('watcher', null, ['A', { name: 'B', handler }, 'A'])
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})

  mvc.registerMediator(watcher)
  // Refused because the name is taken; otherwise each A would be heard twice.
  mvc.registerMediator(new Watcher('watcher', null, ['A']))
  expect(warn).toHaveBeenCalledWith('mediatorName: watcher reiterated.')
  mvc.send('A', 7)
  mvc.send('A')
  mvc.send('B', 8)
  expect(heard).toEqual([['A', 7], ['A'], [true, 8]])

  expect(mvc.removeMediator('watcher')).toBe(watcher)
  expect(mvc.removeMediator('watcher')).toBeNull()
  mvc.send('A', 9)
  mvc.send('B', 9)
  expect(heard).toHaveLength(3)
})

test('an owner takes back everything at once, one-shot listeners too', () => {
  const heard: string[] = []
  const me = {}
  const listener = (text: string) => heard.push(`mine ${text}`)
  mvc.on('C', listener, me)
  mvc.once('C', listener, me)
  mvc.once('C', (text: string) => heard.push(`other ${text}`), {})
  // Removes only the lasting listener. The one-shot is bound inside a wrapper that off can't
  // match, so 'mine 1' still arrives.
  mvc.off('C', listener, me)
  mvc.send('C', '1')
  expect(heard).toEqual(['mine 1', 'other 1'])
  mvc.on('C', listener, me)
  mvc.once('C', listener, me)
  mvc.offAll(me)
  mvc.send('C', '2')
  expect(heard).toHaveLength(2)
})
