/*
 * Follows three waits through an adapter that keeps the shown texts in a map by source. One wait
 * is ended by its own function, one by the change of the screen, and the urgent one only by its
 * own function again.
 */
import { expect, test } from 'vitest'
import { WAITING_SOURCE } from '../core/enums'
import { AppEmbedModule, type EmbedAdapter } from './app-embed-module'
import { clearUiRoot } from './screen-change'
import { beginWait } from './waits'

test('who waits takes away his own sign; what is left goes with the screen, but for the urgent ones', () => {
  const signs = new Map<string | undefined, string | undefined>()
  const adapter: Partial<EmbedAdapter> = {
    showWaiting: (...[, text, , , , , source]) => signs.set(source, text),
    hideWaiting: (source) => signs.delete(source),
  }
  AppEmbedModule.instance.registAdapter(adapter as EmbedAdapter)
  const endFirst = beginWait({ text: 'first' })
  // The returned function is dropped, so only `clearUiRoot` can end this wait.
  beginWait({ text: 'second' })
  const endUrgent = beginWait({ text: 'urgent' }, WAITING_SOURCE.RECONNECT)
  endFirst()
  expect([...signs.values()]).toEqual(['second', 'urgent'])
  clearUiRoot()
  expect([...signs.values()]).toEqual(['urgent'])
  endUrgent()
  expect(signs.size).toBe(0)
})
