/*
 * Runs screens on an in-memory host and checks what they build, share and leave behind. The
 * package "club" supplies a Table with two Seats, and `clock` moves time by hand. The tests share
 * the root, the error spy and the two variables that Seat reads and writes: `seatFails` makes a
 * build break, and `heard` collects the names of the Seats that still listen.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { stage } from '../../platform/engine/stage'
import { installMemoryHost } from '../../platform/host/memory'
import { UiButton } from '../../platform/ui/button'
import { UiComponent } from '../../platform/ui/component'
import { press } from '../../platform/ui/driver'
import type { ComponentDef, PackageDef } from '../../platform/ui/package'
import { findPackage } from '../../platform/ui/packages'
import { ensureUiRoot } from '../../platform/ui/root'
import { EVT } from '../core/evt'
import { AppEmbedModule } from './app-embed-module'
import { type CreateOptions, FuiComp } from './fui-comp'
import { FuiPackageManager } from './fui-package-manager'
import { FuiWinComp } from './fui-win-comp'

declare module '../../net/core/mvc' {
  interface BusEvents {
    bell: undefined
  }
}

/**
 * Without `as const`, `kind` would widen to `string` and no longer fit the union of child kinds.
 */
const part = (name: string) => ({ kind: 'component' as const, name, src: 'ui://club/Seat' })
/**
 * Every component measures 100 by 80; the sizes and positions expected below rest on this.
 */
const component = (...children: ComponentDef['children']): ComponentDef => ({
  type: 'component',
  w: 100,
  h: 80,
  children,
})
const club: PackageDef = {
  name: 'club',
  items: { Table: component(part('seat_0'), part('seat_1')), Seat: component() },
}

const { clock } = await installMemoryHost({ assets: { 'resources/fui/club.ts': club } })
const error = vi.spyOn(console, 'error')
const root = ensureUiRoot()

let seatFails = false
let heard: string[] = []

class Seat extends FuiComp<{ guest?: string }> {
  static PACKS = ['fui/club']
  static MAIN_PACK = 'club'
  static MAIN_NAME = 'Seat'

  protected override registEvents(): void {
    this.listen('bell', () => heard.push(this.name || 'alone'))
  }
  protected override onUiLoad(): void {
    // `onUiLoad` runs after `registEvents`, so this seat is already listening for the bell when it
    // throws. The failed build has a listener to clean up.
    if (seatFails && this.name === 'seat_1') throw new Error('broken seat')
  }
}

class Table extends FuiComp<{ guest?: string; closes?: boolean }> {
  static PACKS = ['fui/club']
  static MAIN_PACK = 'club'
  static MAIN_NAME = 'Table'
  static get COMP_LINKS() {
    return { 'ui://club/Seat': Seat }
  }
  readonly ui = this.parts({ seat_0: Seat })
  extra: Seat | null = null

  protected override onUiLoad({ guest, closes }: { guest?: string; closes?: boolean }): void {
    // This build is nested in the Table's own: `build` swaps `creation` and restores it
    // afterwards. `create` needs "club" loaded, which the Table has seen to.
    if (guest) this.extra = this.addChild(Seat.create({ guest }))
    if (closes) this.dispose()
  }
}

/** Whether the package "club" stays loaded when all packages without users are unloaded. */
const inUse = () => {
  FuiPackageManager.flushPendingUnloads()
  return findPackage('club') !== null
}

beforeEach(() => {
  // Screens go before the flush, because a package that still has users isn't unloaded.
  root.removeChildren(true)
  FuiPackageManager.flushPendingUnloads()
  // The reset also drops the silent implementation, so it is set again each time.
  error.mockReset().mockImplementation(() => {})
  seatFails = false
  heard = []
})

test('each component has its own data, whatever is built around and inside it', async () => {
  const data = { guest: 'Ada', isModal: true }
  const table = await Table.mountToRoot(true, data)
  expect(table.createData).toBe(data)
  // The Table's constructor takes the options and leaves null in `creation`, so the seats built
  // after it fall back to an empty object.
  expect(table.ui.seat_0.createData).toEqual({})
  expect(table.extra?.createData).toEqual({ guest: 'Ada' })
})

test('a child that the package lacks is named', async () => {
  class Bar extends Table {
    readonly more = this.parts({ btn_ok: UiButton })
  }
  // `Stage` asks for a child that exists, but `COMP_LINKS` has made it a Seat. Both classes call
  // `parts` a second time, which adds to the Table's own request for `seat_0`.
  class Stage extends Table {
    readonly more = this.parts({ seat_1: UiButton })
  }
  await expect(Bar.mountToRoot()).rejects.toThrow('Bar: the child "btn_ok" is missing')
  await expect(Stage.mountToRoot()).rejects.toThrow('Stage: the child "seat_1" is a Seat, not a UiButton')
})

test('of a class that is open already, "only one" brings that to the front as it is', async () => {
  // Inherits all statics, so it opens the same component, yet "only one" compares constructors
  // exactly and doesn't take a Table for it.
  class LongTable extends Table {}
  const open = await Table.mountToRoot(false, { guest: 'Ada' })
  const other = await LongTable.mountToRoot(false, { onlyOne: true })
  expect(other).not.toBe(open)
  expect(await Table.mountToRoot(false, { guest: 'Bob', onlyOne: true })).toBe(open)
  expect(root.children.at(-1)).toBe(open)
  open.dispose()
  expect(await Table.mountToRoot(false, { onlyOne: true })).not.toBe(open)
})

test('"only one" shares a mount that still loads', async () => {
  // `mount` records its promise before its first `await`, so the second call already finds it.
  const [first, second] = await Promise.all([1, 2].map(() => Table.mountToRoot(false, { onlyOne: true })))
  expect(second).toBe(first)
})

test('what fills a panel keeps to its size when the window changes', async () => {
  // The Seat fills the Table, not the root. On the event it must take its size from its parent
  // again, which is still 100 by 80.
  const seat = await Seat.mountTo(await Table.mountToRoot(), true)
  mvc.send(EVT.WinSizeChanged)
  expect([seat.width, seat.height]).toEqual([100, 80])
})

test.each<[string, () => Promise<unknown>, string | undefined]>([
  [
    'a part of it fails',
    () => {
      // Set when the case runs, since `beforeEach` clears the flag before each one.
      seatFails = true
      return Table.mountToRoot()
    },
    'broken seat',
  ],
  [
    'its parent goes while it loads',
    () => {
      const parent = root.addChild(new UiComponent())
      const mounting = Table.mountTo(parent)
      // The load is still waiting for its packages here. It notices the loss afterwards, releases
      // them and never builds the Table.
      parent.dispose()
      return mounting
    },
    'Table: its parent is gone',
  ],
  ['it closes itself at once', () => Table.mountToRoot(false, { closes: true }), undefined],
])('nothing stays behind when %s', async (_, open, message) => {
  if (message) await expect(open()).rejects.toThrow(message)
  else expect(await open()).toMatchObject({ isAlive: false })
  mvc.send('bell')
  expect(heard).toEqual([])
  expect(root.numChildren).toBe(0)
  // The Table takes the packages over in its constructor, so after a failed build its disposal
  // releases them and `build` has only an empty list left to release.
  expect(inUse()).toBe(false)
})

test('a window that fails is told of to who has waited for it', async () => {
  const toast = vi.spyOn(AppEmbedModule.instance, 'showToast')
  seatFails = true
  // Both calls give null, but only the second tells the player: with `gate: false` nobody was kept
  // waiting.
  expect([await Table.mountOrTell(false, { gate: false }), await Table.mountOrTell()]).toEqual([null, null])
  expect(toast.mock.calls).toEqual([['加载失败，请稍后重试']])
})

test('timers count, go on after a failure, and end with the component', async () => {
  const seat = await Seat.mountToRoot()
  const runs: string[] = []
  // 2.7 is rounded down to 2 runs, at 100 and 200 ms. The failing task runs at 300, 600 and 900
  // ms, which makes five entries within 1000 ms.
  seat.schedule(100, () => runs.push('twice'), 2.7)
  seat.schedule(100, () => runs.push('never'), 0)
  const id = seat.schedule(300, () => {
    runs.push('failing')
    throw new Error('oops')
  })
  await clock.run(1000)
  expect(runs).toEqual(['twice', 'twice', 'failing', 'failing', 'failing'])
  seat.cancelSchedule(id)
  // An empty id is what `schedule` returns when it starts nothing; cancelling it has no effect.
  seat.cancelSchedule('')
  seat.scheduleOnce(500, () => runs.push('late'))
  // A delay of 0 can't be cancelled, so this task is held back by the check of `isDisposed` when
  // it comes due. The one before it is cancelled by `dispose`.
  seat.scheduleOnce(0, () => runs.push('at once'))
  seat.dispose()
  seat.schedule(100, () => runs.push('after'))
  await clock.run(1000)
  expect(runs).toHaveLength(5)
})

test('full screens and windows follow the size of the screen', async () => {
  class Win extends FuiWinComp {
    static PACKS = ['fui/club']
    static MAIN_PACK = 'club'
    static MAIN_NAME = 'Seat'
  }
  const full = await Table.mountToRoot(true)
  const win = await Win.mountToRoot(false, { isModal: true })
  stage.fit = 'height'
  stage.setWindow(2000, 768)
  mvc.send(EVT.WinSizeChanged)
  expect([full.width, full.height]).toEqual([2000, 768])
  // The window is centred anew: (2000 - 100) / 2 = 950 and (768 - 80) / 2 = 344.
  expect([win.x, win.y]).toEqual([950, 344])
  await clock.run(500)
  // The mask reaches 200 beyond the left and right edges: 2000 + 2 * 200 = 2400.
  expect(win.getChild('mask')!.rectIn(root)).toMatchObject({ x: -200, width: 2400 })
})

test('while a screen loads, nothing can be touched; a load that hangs opens the gate', async () => {
  const button = root.addChild(new UiButton())
  button.setSize(50, 50)
  const states = vi.fn()
  FuiComp.onGateStateChange(states)
  const open = (options?: CreateOptions) => Seat.mountToRoot(false, options)

  await open()
  expect(states).not.toHaveBeenCalled()

  FuiComp.setGateEnabled(true)
  // Two of the three loads hold the gate, yet listeners hear of one closing and one opening. The
  // third passes it by.
  const mounting = [open(), open(), open({ gate: false })]
  expect(() => press(button)).toThrow('input_gate is there')
  clock.advance(40)
  await Promise.all(mounting)
  press(button)
  expect(states.mock.calls).toEqual([[{ active: true, heldMs: 0 }], [{ active: false, heldMs: 40 }]])

  const late = open()
  // The gate gives way after this time although `late` hasn't been awaited, so the press gets
  // through. The load's own release then reports nothing further.
  clock.advance(10000)
  press(button)
  await late
  expect(states.mock.lastCall).toEqual([{ active: false, heldMs: 10000 }])
  // The setting is static and outlives the test, so it is put back.
  FuiComp.setGateEnabled(false)
})
