/*
 * Feeds small popup trees to `PopupTreeEvaluator.evaluate` and checks which popups come out, in
 * which order and with which rules. The helpers `popup` and `flow` build nodes, and `evaluate`
 * wraps them in a root and turns it into JSON, as the evaluator expects a text. Warnings go to the
 * shared mock `warn`, which must be cleared before each test so that calls can be counted.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PopupSceneType } from './app-content-types'
import { PopupTreeEvaluator } from './popup-tree-evaluator'

const warn = vi.fn()

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(warn)
  warn.mockClear()
})

const popup = (popup_code: string, priority?: number, more = {}) => ({ type: 'popup', popup_code, priority, ...more })
const flow = (matcher: unknown, children: unknown[], settings = {}) => ({
  type: 'condition',
  matcher,
  children,
  settings,
})
const always = { type: 'always_true' }
/**
 * An "or" without conditions has nothing that could hold, so it never matches.
 */
const never = { type: 'or', conditions: [] }

/**
 * `more` is spread last, so it can replace the scheme or add a version.
 */
const evaluate = (children: unknown, sort_order = 'desc', more = {}) =>
  PopupTreeEvaluator.evaluate({
    id: 4,
    scene_code: PopupSceneType.PlayWin,
    scheme: JSON.stringify({ type: 'root', execution: { sort_order }, children }),
    ...more,
  })
const names = (...args: Parameters<typeof evaluate>) => evaluate(...args).map((entity) => entity.popupName)

test('the first flow that matches is chosen, else the default one', () => {
  const a = flow(never, [popup('a')])
  const b = flow(always, [popup('b')], { is_default: true })
  const c = flow(always, [popup('c')])
  const d = flow(always, [popup('d')])
  // In the first case b matches too but is passed over, since a default flow counts only when no
  // other matches. With "asc" the flows are tried from the end, so d wins.
  expect([names([a, b, c, d]), names([a, b, c, d], 'asc'), names([a, b]), names([a])]).toEqual([
    ['c'],
    ['d'],
    ['b'],
    [],
  ])
})

test('popups and groups come by priority, with the rules of popup and flow', () => {
  const limits = { daily_limit: 0, interval_seconds: 60, roomMode: [11], unlimited: true }
  const group = (group_id: unknown, priority: number, ...children: object[]) => ({
    type: 'group',
    group_id,
    priority,
    children,
  })
  const entities = evaluate([
    flow(
      always,
      [
        popup('first', 5),
        group('a', 10, popup('low'), popup('high', 1, { popup_params: limits, matcher: never })),
        { type: 'other' },
        null,
        popup('second', 5),
        group(7, 1, popup('last')),
      ],
      { max_popup_count: 2, interrupt_on_reward: true },
    ),
  ])
  // Groups and single popups are sorted together by 10, 5, 5 and 1, and equal priorities keep
  // their order. Inside group "a", `low` has no priority and counts as 0, behind `high` with 1.
  expect(entities.map(({ popupName, popGroupId }) => [popupName, popGroupId])).toEqual([
    // The FNV-1a hash of "a".
    ['high', 0xe40c292c],
    ['low', 0xe40c292c],
    ['first', -1],
    ['second', -1],
    ['last', 7],
  ])
  // The daily limit 0 must survive as 0, since a missing limit means no limit. `sortId` is the
  // popup's own priority, not the group's 10, and the matcher is handed on without being
  // evaluated.
  expect(entities[0]).toEqual({
    popupName: 'high',
    sortId: 1,
    popGroupId: 0xe40c292c,
    popScene: 'playWin',
    condition: { dailyTimes: 0, intervalTime: 60, roomModes: [11] },
    ignoreMaxPopCount: true,
    isRewardsBreak: true,
    maxPopupCount: 2,
    flowKey: 'playWin:4',
    matcher: never,
  })
})

test('of a flow the first 64 count', () => {
  const many = Array.from({ length: 70 }, (_, index) => popup(`${index}`, index))
  // The cut comes before the sorting: popups 0 to 63 stay and are then reversed, while 64 to 69
  // are dropped despite their higher priorities.
  expect(names([flow(always, many)])).toEqual(Array.from({ length: 64 }, (_, index) => `${63 - index}`))
})

test.each([
  { scheme: '' },
  { scheme: '{' },
  { scheme: '[]' },
  { scheme: '{"type":"condition"}' },
  { scheme: undefined },
  { scheme_version: 2 },
])('a tree that can not be read has no popups and says so: %j', (more) => {
  // The flow itself would give popup a, so the empty result is due to the replaced field.
  expect(evaluate([flow(always, [popup('a')])], 'desc', more)).toEqual([])
  expect(warn).toHaveBeenCalledOnce()
})
