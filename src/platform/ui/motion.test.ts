/*
 * Checks tweens, chains, transitions and skeleton effects against a clock that moves only when a
 * test advances it. Callbacks push names or values into an array, so one comparison covers both
 * which ends were reported and in what order. The clock is shared and isn't set back between
 * tests, so each test counts time from its own start, and the order of its `advance` calls
 * matters.
 */
import { expect, test } from 'vitest'
import { useClock } from '../base/clock'
import { HandClock } from '../base/hand-clock'
import { UiBox } from './box'
import { addPackage, buildComponent } from './factory'
import type { ComponentDef } from './package'
import { ensureUiRoot } from './root'
import { skeletonAt, UiSkeleton } from './skeleton'
import { chain, delayedCall, killTweens, tween, tweenValue } from './tween'

const time = new HandClock(0)
useClock(time)

test('a tween ends after its time at its values; killed or without its target it never ends', () => {
  const box = new UiBox()
  const heard: string[] = []
  const end = (name: string) => ({ onEnd: () => heard.push(name) })
  const token = {}
  // The delay and the length are 0.1 s each, so this tween ends at 200 ms, after the one that
  // reports `turn`.
  tween(box, 0.1, { x: 50, alpha: 0 }, { delay: 0.1, ease: 'linear', ...end('move') })
  tweenValue(token, 0.1, [0, 1], [10, 3], (a, b) => box.setScale(a, b), end('killed'))
  // With an `owner` of its own, this tween outlives `killTweens(token)`, although it has the same
  // token as its target.
  tweenValue(token, 0.1, 0, 7, (a) => (box.rotation = a), { owner: {}, ...end('turn') })
  delayedCall(0.05, () => heard.push('call'), box)
  // Set after the tween was made but before its delay is over: the movement starts from 10, not
  // from 0.
  box.x = 10
  time.advance(64)
  killTweens(token)
  expect([box.x, heard]).toEqual([10, ['call']])
  time.advance(86)
  // 150 ms have passed, but 0.44 stands for 144 ms: the box is where the last frame put it, 10 +
  // 40 * 0.44 = 27.6.
  expect(box.x).toBeCloseTo(10 + 40 * 0.44, 5)
  time.advance(100)
  expect([box.x, box.alpha, box.rotation, heard]).toEqual([50, 0, 7, ['call', 'turn', 'move']])

  tween(box, 1, { x: 0 }, end('finished early'))
  killTweens(box, true)
  expect(box.x).toBe(0)
  // Each end starts the next tween. Finishing early must end only the tweens that exist at the
  // call, or it would go on forever; x therefore rises by just 1.
  const again = () => tween(box, 1, { x: box.x + 1 }, { onEnd: again })
  again()
  killTweens(box, true)
  expect(box.x).toBe(1)
  tween(box, 1, { x: 99 }, end('of a disposed object'))
  box.dispose()
  time.advance(2000)
  expect(heard.slice(3)).toEqual(['finished early'])
})

test('a chain goes step by step, and is stopped as a whole', () => {
  const box = new UiBox()
  const seen: number[] = []
  const note = () => seen.push(box.x)
  chain(box).to(0.1, { x: 10 }).call(note).wait(0.1).to(0.1, { x: 20 }).call(note).to(1, { x: 30 }).call(note)
  // At 190 ms the first movement is over and the chain is in its wait; 200 ms later it is inside
  // the last movement, whose `call` must not follow the kill.
  time.advance(190)
  expect([box.x, seen]).toEqual([10, [10]])
  time.advance(200)
  killTweens(box)
  time.advance(2000)
  expect(seen).toEqual([10, 20])
})

test('a movement waits for its first frames when they come late, and for no later one', () => {
  const box = new UiBox()
  const move = tween(box, 1, { x: 1000 }, { ease: 'linear' })
  // The first frame comes at 117 ms but counts as 17, which puts the start off by 100 ms. That
  // shift stays: 134 gives 34, and 251 gives 151, although the last gap is again 117 ms.
  const places = [117, 134, 251].map((ms) => {
    move.step(time.now() + ms)
    return Math.round(box.x)
  })
  move.kill()
  expect(places).toEqual([17, 34, 151])
})

test('a holder keeps its effects, and each begins anew where it began before', () => {
  const effect: ComponentDef = {
    type: 'component',
    w: 100,
    h: 40,
    children: [{ kind: 'box', name: 'spark', style: {} }],
    transitions: { fly: { steps: [{ target: 'spark', for: 0.1, to: { dx: 30 } }] } },
  }
  const holder = new UiBox()
  const first = skeletonAt(holder, effect)
  first.play('fly')
  time.advance(200)
  // A copy of the definition counts as another effect, so the holder gets a second child. The same
  // definition object brings back the first one.
  skeletonAt(holder, { ...effect })
  expect([first.visible, first.origin()]).toEqual([false, { x: -50, y: -20 }])
  skeletonAt(holder, effect).play('fly')
  time.advance(200)
  // The spark is at 30 and not at 60, because `dx` counts from its original place, not from where
  // the last play left it.
  expect([holder.numChildren, first.visible, first.content!.getChild('spark')!.x]).toEqual([2, true, 30])
})

test('a tween repeats and goes back', () => {
  const seen: number[] = []
  tweenValue(null, 0.16, 0, 10, (a) => seen.push(a), { ease: 'linear', repeat: 1, yoyo: true })
  time.advance(1000)
  // Frames needn't fall on the turning point, so the peak is only required to come near 10.
  expect(Math.max(...seen)).toBeGreaterThan(8)
  expect(seen.at(-1)).toBe(0)
})

test('what a page sets can glide there, and comes back to where it was however fast the pages turn', () => {
  const lid = buildComponent({
    type: 'component',
    w: 10,
    h: 10,
    controllers: { lid: ['shut', 'open'] },
    children: [{ kind: 'box', name: 'lid', y: 5, style: {}, on: { lid: { open: { y: 25 } } }, glide: 0.08 }],
  })
  ensureUiRoot().addChild(lid)
  const box = lid.getChild('lid')!
  lid.setPage('lid', 'open')
  time.advance(40)
  expect(box.y).toBeGreaterThan(5)
  expect(box.y).toBeLessThan(25)
  // All three changes happen within one frame, so each glide is replaced before it has moved the
  // box.
  for (const page of ['shut', 'open', 'shut']) lid.setPage('lid', page)
  time.advance(100)
  expect(box.y).toBe(5)
  lid.dispose()
})

const banner: ComponentDef = {
  type: 'component',
  w: 100,
  h: 50,
  children: [{ kind: 'box', name: 'light', x: 20, style: {} }],
  transitions: {
    show: {
      steps: [
        { target: 'light', for: 0.2, from: { dx: -20, alpha: 0 }, to: { dx: 0, alpha: 1 } },
        { target: 'light', at: 0.2, for: 0.1, to: { scale: 2 } },
        { target: 'gone', at: 0.3, for: 0.1, to: { x: 5 } },
      ],
    },
    turn: {
      auto: true,
      times: -1,
      steps: [{ for: 0.1, from: { rotation: 0 }, to: { rotation: 360 }, ease: 'linear' }],
    },
  },
}

test('a transition shows its first values at once, ends after its length and rewinds when stopped', () => {
  const view = buildComponent(banner)
  const light = view.getChild('light')!
  const heard: string[] = []
  // The first values show even during the delay of 0.1 s: x is 20 - 20 = 0. The step for `gone`
  // finds no child but still counts towards the length, so the end comes at 0.1 + 0.4 = 0.5 s,
  // between the two checks.
  view.play('show', () => heard.push('end'), 1, 0.1)
  view.play('missing', () => heard.push('missing'))
  expect([light.x, light.alpha]).toEqual([0, 0])
  time.advance(480)
  expect(heard).toEqual(['missing'])
  time.advance(40)
  expect([light.x, light.alpha, light.scale, ...heard]).toEqual([20, 1, 2, 'missing', 'end'])

  // The first play left the scale at 2. It is set back so that the rewind can be told from that
  // leftover.
  light.setScale(1)
  view.play('show', () => heard.push('stopped'))
  time.advance(100)
  view.getTransition('show')!.stop()
  time.advance(1000)
  expect([light.x, light.alpha, light.scale, heard.length]).toEqual([20, 1, 1, 2])
})

test('an automatic transition plays while its component is on stage', () => {
  const view = buildComponent(banner)
  time.advance(50)
  expect(view.rotation).toBe(0)
  const root = ensureUiRoot()
  root.addChild(view)
  // Ten and a half rounds of 0.1 s: the transition has repeated, and the angle is well away from
  // 0.
  time.advance(1050)
  expect(view.getTransition('turn')!.playing).toBe(true)
  expect(view.rotation).toBeGreaterThan(0)
  view.removeFromParent()
  time.advance(50)
  expect([view.rotation, view.getTransition('turn')!.playing]).toEqual([0, false])
})

test('an animation of a skeleton always ends, and the next in the queue follows', () => {
  addPackage({ name: 'spine', items: { banner } })
  const skeleton = new UiSkeleton()
  const heard: string[] = []
  // With nothing to play, the callback still comes, so code that waits for the end isn't stuck.
  skeleton.play('no skeleton yet', false, () => heard.push('stand-in'))
  time.advance(1100)
  skeleton.url = 'ui://spine/banner'
  expect([skeleton.ready, skeleton.width]).toEqual([true, 100])
  skeleton.play('show', false, () => heard.push('show'))
  skeleton.queue('turn', true, () => heard.push('a loop has no end'))
  // `show` lasts 0.4 s, so at 450 ms the queued loop has taken over.
  time.advance(450)
  expect([skeleton.animationName, ...heard]).toEqual(['turn', 'stand-in', 'show'])
  time.advance(5000)
  expect([skeleton.playing, heard.length]).toEqual([true, 2])
  skeleton.url = ''
  expect([skeleton.ready, skeleton.playing]).toEqual([false, false])
})
