/*
 * Checks in which order the stage calls the methods of components, and how schedules, errors and
 * window sizes are handled. `Recorder` writes a word to `log` for each call it gets, and `frame`
 * empties the log, moves the clock by 16 ms and returns the words of that one frame. Calls made
 * outside a frame are read from `log` directly.
 */
import { beforeEach, expect, test } from 'vitest'
import { useClock } from '../base/clock'
import { useErrorSink } from '../base/errors'
import { HandClock } from '../base/hand-clock'
import { Component } from './component'
import { Node } from './node'
import { STAGE_EVENT, stage } from './stage'

let clock: HandClock
let log: string[]

class Recorder extends Component {
  override onLoad() {
    this.name = 'recorder'
    log.push('load')
  }
  override start() {
    log.push('start')
  }
  override onEnable() {
    log.push('enable')
  }
  override onDisable() {
    log.push('disable')
  }
  override update() {
    log.push('update')
  }
  override lateUpdate() {
    log.push('late')
  }
  override onDestroy() {
    log.push('destroy')
  }
}

const frame = () => {
  log = []
  clock.advance(16)
  return log.join(' ')
}

beforeEach(() => {
  clock = new HandClock()
  log = []
  useClock(clock)
  stage.stop()
  clock.advance(16)
  // The stage outlives a test, and components left on it would write into the log of the next one.
  stage.root.removeChildren(true)
  stage.start()
})

test('a component loads when its node comes on stage and starts with the next frame', () => {
  const node = new Node()
  const recorder = node.addComponent(Recorder)
  expect(log).toEqual([])
  const parent = new Node()
  parent.addChild(node)
  stage.root.addChild(parent)
  expect(log).toEqual(['load', 'enable'])
  // The name is set only in `onLoad`, so the component can be found by it only from now on.
  expect(node.getComponent('recorder')).toBe(recorder)

  stage.once(STAGE_EVENT.update, () => log.push('between'))
  stage.once(STAGE_EVENT.afterUpdate, () => log.push('after'))
  expect(frame()).toBe('start update between late after')

  // Changing `enabled` calls nothing by itself. The next frame calls `onDisable` and leaves out
  // the updates; after switching back, `onEnable` comes before `update`, and `start` isn't
  // repeated.
  recorder.enabled = false
  expect(frame()).toBe('disable')
  recorder.enabled = true
  expect(frame()).toBe('enable update late')
  stage.root.removeChild(parent)
  expect(frame()).toBe('disable')
  stage.root.addChild(parent)
  // Drops what coming back on stage has logged, so that only the calls made by `dispose` are
  // compared. They come at once, without a frame.
  log = []
  parent.dispose()
  expect(log).toEqual(['disable', 'destroy'])
  expect(recorder.isValid).toBe(false)
  expect(frame()).toBe('')
})

test('who is added during a frame starts with the next one', () => {
  class Adder extends Component {
    override start() {
      this.node.addComponent(Recorder)
    }
  }
  stage.root.addChild(new Node()).addComponent(Adder)
  // The Recorder is added in the middle of this frame, so it loads at once but must get neither
  // `start` nor `update` yet.
  expect(frame()).toBe('load enable')
  expect(frame()).toBe('start update late')
})

test('a component that throws is reported and stops no other', () => {
  const reports: string[] = []
  useErrorSink((error, where) => reports.push(`${where}: ${error}`))
  class Broken extends Component {
    override name = 'broken'
    override update() {
      throw new Error('oh')
    }
  }
  const node = stage.root.addChild(new Node())
  // Added before the Recorder, so that its error comes first and could keep the Recorder from
  // running.
  node.addComponent(Broken)
  node.addComponent(Recorder)
  expect(frame()).toBe('start update late')
  expect(reports).toEqual(['broken update: Error: oh'])
})

test('schedules count seconds and end with their component', () => {
  const node = stage.root.addChild(new Node())
  const component = node.addComponent(Component)
  const run = () => log.push('tick')
  const times = () => log.filter((entry) => entry === 'tick').length
  // One call after 0.1 seconds and two repeats make three. The second that passes has room for
  // more, so the limit is really tested.
  component.schedule(run, 0.1, 2)
  clock.advance(1000)
  expect(times()).toBe(3)
  component.scheduleOnce(run, 500)
  // Schedules take seconds and the clock takes milliseconds: this stops one second before the call
  // is due. The component is then destroyed, and the 5 seconds after that pass the due time
  // without a call.
  clock.advance(499_000)
  expect(times()).toBe(3)
  component.destroy()
  clock.advance(5000)
  expect(times()).toBe(3)
})

// "exact" stretches each axis by itself, 1000/1364 across and 500/768 down. "height" always shows
// 768 units down, and the width follows the window. "width" always shows 1364 across: 682 pixels
// give a scale of 0.5, so 768 pixels show 1536 units down.
test.each([
  ['exact', 1000, 500, 1364, 768],
  ['height', 1536, 768, 1536, 768],
  ['width', 682, 768, 1364, 1536],
] as const)('%s fit: a window of %i x %i shows %i x %i of the design', (fit, width, height, seenWidth, seenHeight) => {
  stage.fit = fit
  stage.setWindow(width, height)
  expect(stage.visibleSize).toEqual({ width: seenWidth, height: seenHeight })
  // The far corner of the visible area must land on the far corner of the window, which checks
  // scale and offset together.
  expect(stage.root.localToGlobal(seenWidth, seenHeight)).toEqual({ x: width, y: height })
})
