/*
 * Checks how the factory builds components from a package definition and how the finished objects
 * behave. The tests share one constant package, which each test registers for itself and which is
 * removed again after each test. They cover the order of constructors and hooks, the lookup of
 * addresses with its errors, values that depend on controller pages, and the members of a group.
 */
import { afterEach, expect, test } from 'vitest'
import { UiButton } from './button'
import { UiComponent } from './component'
import { addPackage, bindClass, createFromUrl, createObject, removePackage, unbindClass, urlExists } from './factory'
import type { UiGroup } from './group'
import type { UiObject } from './object'
import type { PackageDef } from './package'
import type { UiText } from './text'

/**
 * A Seat starts on the first page of both controllers, empty and plain. Its flag names pages of
 * both, so it needs a match in each: taken with plain hides it, taken with team shows it.
 */
const seats: PackageDef = {
  name: 'seats',
  id: '3ycrwleq',
  ids: { no1i6b4: 'Seat' },
  items: {
    Seat: {
      type: 'component',
      w: 100,
      h: 80,
      controllers: { state: ['empty', 'taken', 'away'], mode: ['plain', 'team'] },
      children: [
        { kind: 'text', name: 'txt_name', x: 10, text: 'free', on: { state: { taken: { text: 'taken', x: 30 } } } },
        { kind: 'box', name: 'flag', style: {}, pages: { state: ['taken', 'away'], mode: ['team'] } },
        { kind: 'group', name: 'extras', x: 5, y: 5 },
        { kind: 'box', name: 'hat', x: 20, y: 5, w: 10, h: 10, style: {}, group: 'extras' },
      ],
    },
    Table: {
      type: 'component',
      w: 400,
      h: 300,
      children: [
        { kind: 'component', name: 'seat_0', src: 'ui://seats/Seat', x: 50, w: 120, start: { state: 'away' } },
        {
          kind: 'component',
          name: 'frame',
          src: {
            type: 'component',
            w: 20,
            h: 20,
            children: [
              {
                kind: 'component',
                name: 'btn_close',
                src: { type: 'component', as: 'button', w: 9, h: 9, children: [] },
              },
            ],
          },
        },
      ],
    },
  },
}

afterEach(() => removePackage('seats'))

test('builds from the outside in and runs hooks from the inside out, keeping what they store', () => {
  const log: string[] = []
  class Seat extends UiComponent {
    found: UiObject | null = null
    constructor() {
      super()
      log.push('new seat')
    }
    override constructed() {
      this.found = this.getChild('txt_name')
      log.push(`seat ${this.width}x${this.height} ${this.getController('state')?.selectedPage}`)
    }
  }
  class Table extends UiComponent {
    /**
     * This initialiser runs within the constructor, before any child exists. If the base
     * constructor called `constructed`, the initialiser would then replace the filled list with an
     * empty one.
     */
    readonly seats: Seat[] = []
    constructor() {
      super()
      log.push('new table')
    }
    override constructed() {
      this.seats.push(this.getChild<Seat>('seat_0')!)
      log.push('table')
    }
  }
  addPackage(seats)
  bindClass('ui://seats/Seat', UiButton)
  bindClass('ui://seats/Seat', Seat)
  const table = createObject('seats', 'Table', Table)
  unbindClass('ui://seats/Seat')

  // The width of 120 comes from the seat's entry in Table, the height of 80 from Seat itself,
  // because the entry has none. Size and start page are both set before `constructed` runs.
  expect(log).toEqual(['new table', 'new seat', 'seat 120x80 away', 'table'])
  expect(table.seats[0]!.found?.text).toBe('free')
  expect(table.getChild('frame.btn_close')).toBeInstanceOf(UiButton)
  expect(table.getChild('frame.btn_help')).toBeNull()
  expect(createFromUrl('ui://3ycrwleqno1i6b4')).not.toBeInstanceOf(Seat)
})

test('names the package or component that is missing', () => {
  addPackage(seats)
  expect(() => createObject('chairs', 'Seat')).toThrow('chairs')
  expect(() => createObject('seats', 'Stool')).toThrow('ui://seats/Stool')
  // The name "toString" must not be found, although every plain object inherits a member with that
  // name.
  expect(['ui://seats/Seat', 'ui://3ycrwleqno1i6b4', 'ui://seats/toString', 'ui://3ycrwleqxx'].map(urlExists)).toEqual([
    true,
    true,
    false,
    false,
  ])
})

test('pages show, hide and set values, and give back what code had set', () => {
  addPackage(seats)
  const seat = createObject('seats', 'Seat')
  const name = seat.getChild<UiText>('txt_name')!
  const flag = seat.getChild('flag')!
  const heard: string[] = []
  seat.getController('state')!.on('changed', (c) => heard.push(`${c.selectedPage} ${name.text}`))

  name.text = 'Ada'
  seat.setPage('state', 'taken')
  expect([name.text, name.x, flag.visible]).toEqual(['taken', 30, false])
  seat.setPage('mode', 1)
  expect(flag.visible).toBe(true)
  flag.visible = false
  // This call and the next two change nothing and send nothing: the page is already selected,
  // "gone" gives the index -1, and there is no controller "nothing".
  seat.setPage('state', 'taken')
  seat.setPage('state', 'gone')
  seat.setPage('nothing', 1)
  // Page 2 is away and the mode is still team, so the pages alone would show the flag. It stays
  // hidden because code has hidden it.
  seat.setPage('state', 2)
  expect([name.text, name.x, flag.visible]).toEqual(['Ada', 10, false])
  flag.visible = true
  expect(flag.visible).toBe(true)
  expect(heard).toEqual(['taken taken', 'away Ada'])
})

test('the members of a group move and hide with it', () => {
  addPackage(seats)
  const seat = createObject('seats', 'Seat')
  const group = seat.getChild<UiGroup>('extras')!
  const hat = seat.getChild('hat')!
  // The group moves from 5, 5 by 10 and 20 pixels, which takes the hat from 20, 5 to 30, 25.
  group.setPosition(15, 25)
  group.visible = false
  hat.visible = true
  expect([hat.x, hat.y, hat.visible]).toEqual([30, 25, false])
  group.visible = true
  expect(hat.visible).toBe(true)
})
