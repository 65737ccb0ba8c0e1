import { expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { installMemoryHost } from '../../platform/host/memory'
import { UiButton } from '../../platform/ui/button'
import { press } from '../../platform/ui/driver'
import { touchBegin, touchEnd } from '../../platform/ui/input'
import { UiList } from '../../platform/ui/list'
import type { PackageDef } from '../../platform/ui/package'
import { ensureUiRoot } from '../../platform/ui/root'
import { UiText } from '../../platform/ui/text'
import { FuiComp } from './fui-comp'
import { FuiWinComp } from './fui-win-comp'

// How a screen is written and driven.

/** Declares an event of the bus with the type of its data. */
declare module '../../net/core/mvc' {
  interface BusEvents {
    GuestCame: string
  }
}

/** A package is data. This one would be `assets/hall/fui/guests.ts`, with looks from the kit. */
const guests: PackageDef = {
  name: 'guests',
  items: {
    GuestsWin: {
      type: 'component',
      w: 400,
      h: 300,
      children: [
        { kind: 'box', name: 'panel', w: 400, h: 300, style: { fill: '#fff' } },
        { kind: 'text', name: 'txt_title', text: '' },
        { kind: 'component', name: 'row_best', src: 'ui://guests/Row', y: 60 },
        { kind: 'list', name: 'list_guests', item: 'ui://guests/Row', y: 110, w: 400, h: 120 },
        {
          kind: 'component',
          name: 'btn_ok',
          src: { type: 'component', as: 'button', w: 90, h: 40, children: [] },
          x: 150,
          y: 240,
        },
      ],
    },
    Row: { type: 'component', w: 400, h: 40, children: [{ kind: 'text', name: 'txt_name', text: 'nobody' }] },
  },
}

/** A part of other screens. It is never opened by itself, so it needs no package and no name. */
class GuestRow extends FuiComp {
  private readonly ui = this.parts({ txt_name: UiText })

  show(name: string): void {
    this.ui.txt_name.text = name
  }
}

interface GuestsData {
  title: string
  names?: string[]
  onOk?: () => void
  onGone?: () => void
}

class GuestsWin extends FuiWinComp<GuestsData> {
  static PACKS = [{ bundle: 'hall', path: 'fui/guests' }]
  static MAIN_PACK = 'guests'
  static MAIN_NAME = 'GuestsWin'
  static get COMP_LINKS() {
    return { 'ui://guests/Row': GuestRow }
  }

  /** The children that the code uses, by name and class. */
  private readonly ui = this.parts({ txt_title: UiText, row_best: GuestRow, list_guests: UiList, btn_ok: UiButton })
  private readonly names: string[] = []
  seconds = 0

  /** Listeners and timers end with the component. */
  protected override registEvents(): void {
    this.ui.btn_ok.onClick(this.confirm, this)
    this.listen('GuestCame', this.add)
    this.schedule(1000, () => this.seconds++)
  }

  /** Shows the data with which the window was opened. */
  protected override onUiLoad({ title, names = [] }: GuestsData): void {
    this.ui.txt_title.text = title
    this.ui.list_guests.itemRenderer = (index, row) => this.fillRow(row as GuestRow, this.names[index]!)
    for (const name of names) this.add(name)
  }

  /** Runs whenever the window closes. Don't use `onDestroy`, which only the engine's components call. */
  protected override onDispose(): void {
    this.createData.onGone?.()
  }

  private add(name: string): void {
    this.ui.list_guests.numItems = this.names.push(name)
    this.ui.row_best.show(name)
  }

  /** A list fills its rows again and again: `setClick` replaces the row's handler, `onClick` would add one. */
  private fillRow(row: GuestRow, name: string): void {
    row.show(name)
    row.setClick(() => this.ui.row_best.show(name))
  }

  private confirm(): void {
    this.createData.onOk?.()
    this.closeWin()
  }
}

const { clock } = await installMemoryHost({ assets: { 'hall/fui/guests.ts': guests } })

test('a window opens with its data, answers and ends with all that it began', async () => {
  const [onOk, onGone] = [vi.fn(), vi.fn()]
  const win = await GuestsWin.mountToRoot(false, { title: '今晚', names: ['Ada'], onOk, onGone, isModal: true })
  expect(win.getChild('txt_title')?.text).toBe('今晚')
  expect(win.getChild('row_best.txt_name')?.text).toBe('Ada')

  mvc.send('GuestCame', 'Bob')
  expect(win.getChild('row_best.txt_name')?.text).toBe('Bob')
  press(win.getChild<UiList>('list_guests')!.items[0]!)
  expect(win.getChild('row_best.txt_name')?.text).toBe('Ada')
  await clock.run(3500)
  expect(win.seconds).toBe(3)

  press(win.getChild('btn_ok'))
  expect(onOk).toHaveBeenCalledOnce()
  expect(onGone).toHaveBeenCalledOnce()
  expect([win.isAlive, win.parent]).toEqual([false, null])
  mvc.send('GuestCame', 'Eve')
  await clock.run(3000)
  expect(win.seconds).toBe(3)
})

test('behind a modal window nothing can be touched, and a tap beside it closes it', async () => {
  const behind = ensureUiRoot().addChild(new UiButton())
  behind.setSize(50, 50)
  const heard = vi.fn()
  behind.onClick(heard)
  const win = await GuestsWin.mountToRoot(false, { title: '', isModal: true })

  expect(() => press(behind)).toThrow('mask is there')
  press(win.getChild('panel'))
  expect(win.isAlive).toBe(true)
  touchBegin(1, 25, 25)
  touchEnd(1, 25, 25)
  expect(win.isAlive).toBe(false)
  expect(heard).not.toHaveBeenCalled()
  press(behind)
  expect(heard).toHaveBeenCalledOnce()
})
