/*
 * Walks everything reachable from the app's singletons, managers and services, and notes the path
 * of each match. The search is depth-first and shares one `seen` set, which also ends cycles.
 */
import type { World } from './world'

/** The places in the app's memory where one of these values is still found, such as a name of the last player. */
export async function tracesOf(values: readonly unknown[], { app }: World): Promise<string[]> {
  const { theMyself } = await import('../../src/net/lobby/model/plaza-user')
  const { theObjectMgr } = await import('../../src/net/lobby/model/object-mgr')
  const { quillo } = await import('../../src/sdk/http')
  const { ServiceCenter, mySelf, questMgr, mailMgr, monthCardMgr, configMgr, logic, plazaCtrl, roomCtrl } = app
  const managers = { mySelf, questMgr, mailMgr, monthCardMgr, configMgr, logic, plazaCtrl, roomCtrl }
  const services = ServiceCenter.instance.listServiceNames().map((name) => ServiceCenter.instance.getService(name))
  const found: string[] = []
  const seen = new Set<unknown>()
  const search = (value: unknown, path: string): void => {
    // Compared before the `seen` check, so a sought object is reported on every path that leads to
    // it, while the contents of a shared object appear only under the first.
    if (values.includes(value)) found.push(path)
    if (typeof value !== 'object' || value === null || seen.has(value)) return
    seen.add(value)
    // A Set's entries are pairs of the same member, so a match in it is listed twice.
    const parts = value instanceof Map || value instanceof Set ? [...value.entries()].flat() : []
    for (const part of parts) search(part, `${path}[]`)
    for (const [name, part] of Object.entries(value)) search(part, `${path}.${name}`)
  }
  search({ theMyself, theObjectMgr, quillo, managers, services }, 'app')
  return found
}
