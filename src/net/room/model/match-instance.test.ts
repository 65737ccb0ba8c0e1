/*
 * Checks how a match instance derives its end times, its elapsed and remaining seconds and its
 * role as the match's prepare instance, and how a match adds up its stages. Before each test the
 * device clock is set to a fixed time and a new room gets one match with two instances, so no test
 * sees another's state. The tests set statuses and times, then call `calcEndTime` themselves where
 * they need it, because the setters don't recalculate.
 */
import { beforeEach, expect, test } from 'vitest'
import { useClock } from '../../../platform/base/clock'
import { HandClock } from '../../../platform/base/hand-clock'
import { GameDefine } from '../../defs/game-define'
import { GameRoom } from './game-room'
import type { Match, MatchingStage } from './match'

const {
  MATCH_STATUS_STAGE_NOTOPEN: CLOSED,
  MATCH_STATUS_STAGE_PREPARE: PREPARE,
  MATCH_STATUS_STAGE_ACCEPTSIGN: ACCEPT,
  MATCH_STATUS_STAGE_MATCHING: MATCHING,
  MATCH_STATUS_STAGE_ENDING: ENDING,
} = GameDefine
const NOW = 9000

let room: GameRoom
let match: Match

beforeEach(() => {
  // The clock counts in milliseconds and the model in seconds.
  useClock(new HandClock(NOW * 1000))
  room = new GameRoom(1)
  match = room.createMatch(1)
  match.createInstance(2)
})

const timed = (nParam1: number): MatchingStage => ({ nStageType: 1, nStageMode: 0, nParam1 })
/**
 * `nParam2` is the length in seconds; `nParam3` decides whether that limit holds while the stage
 * is the current one.
 */
const byScore = (nParam2: number, nParam3: number): MatchingStage => ({
  nStageType: 1,
  nStageMode: 1,
  nParam1: 0,
  nParam2,
  nParam3,
})

test.each([
  ['prepare', PREPARE, 1000, 1060],
  ['prepare without a begin', PREPARE, 0, NOW + 60],
  ['sign-up', ACCEPT, 2000, 2300],
  ['ending', ENDING, 3000, 3020],
  ['not open', CLOSED, 1000, 0],
])('the end of a stage: %s', (_, status, begin, end) => {
  // The three lengths differ, so the result shows which one was added: 1000 + 60, 2000 + 300 or
  // 3000 + 20.
  match.setPrepareSeconds(60)
  match.setEndingSeconds(20)
  match.setSignMode(GameDefine.MATCH_SIGN_MODE_TIMECTRL)
  match.setSignValue(300)
  const instance = match.getInstance(0)!
  instance.setMatchStatus(status, 255)
  instance.setMatchStageBeginTime(begin)
  instance.calcEndTime()
  expect([instance.getMatchStageEndTime(), instance.getMatchingStageEndTime()]).toEqual([end, 0])
})

test.each([
  ['later stages add up', [timed(600), timed(300), byScore(120, 0)], 0, 5600, 6020],
  ['a later stage without a time leaves the end open', [timed(600), timed(300), byScore(0, 0)], 0, 5600, 0],
  ['so does the current one, and the stage keeps its end', [byScore(120, 0), timed(300)], 0, 0, 77],
  ['the current one counts when it is limited', [byScore(120, 1)], 0, 5120, 5120],
  ['before the first stage all are to come', [timed(600)], 255, 5000, 5600],
])('the end of the matching: %s', (_, stages, index, matchingEnd, stageEnd) => {
  stages.forEach((stage) => {
    match.addMatchingStage(stage)
  })
  const instance = match.getInstance(0)!
  instance.setMatchStatus(MATCHING, index)
  // 77 is a marker that survives only if `calcEndTime` leaves the end of the match stage alone, as
  // in the third row.
  instance.setMatchStageEndTime(77)
  instance.setMatchingStageBeginTime(5000)
  instance.calcEndTime()
  expect([instance.getMatchingStageEndTime(), instance.getMatchStageEndTime()]).toEqual([matchingEnd, stageEnd])
})

test('what has passed and what remains goes by the room’s time, or else by the device’s', () => {
  const instance = match.getInstance(0)!
  instance.setMatchStatus(PREPARE, 255)
  instance.setMatchStageBeginTime(NOW - 5)
  instance.setMatchStageEndTime(NOW + 30)
  instance.setMatchingStageEndTime(NOW + 30)
  const times = () => [
    instance.getMatchStageElapseSeconds(),
    instance.getMatchStageRemainSeconds(),
    instance.getMatchingStageRemainSeconds(),
  ]
  expect(times()).toEqual([5, 30, 0])
  // The room's time now wins over the device's 9000: 9010 - 8995 = 15 seconds have passed and 9030
  // - 9010 = 20 remain.
  room.setServerTime(NOW + 10)
  expect(times()).toEqual([15, 20, 0])
  instance.setMatchStatus(MATCHING, 0)
  expect(times()).toEqual([15, 20, 20])
})

test.each([
  ['normal', GameDefine.MATCH_MODE_NORMAL, [true, true, false, false]],
  ['challenge', GameDefine.MATCH_MODE_NEW_CHALLENGE, [true, true, true, false]],
  ['loop', GameDefine.MATCH_MODE_LOOP, [false, false, false, false]],
])('until which stage a %s match takes sign-ups for an instance', (_, mode, taken) => {
  match.setMode(mode)
  // Has to come after `setMode`, because `createInstance` makes instance 0 the prepare instance
  // only if the mode is already the loop mode.
  match.createInstance(2)
  const instance = match.getInstance(1)!
  const seen = [PREPARE, ACCEPT, MATCHING, ENDING].map((status) => {
    instance.setMatchStatus(status, 255)
    return match.getPrepareInstance() === instance
  })
  expect(seen).toEqual(taken)
  expect(match.getPrepareInstance()).toBe(mode === GameDefine.MATCH_MODE_LOOP ? match.getInstance(0) : null)
})

test('the length of a match is known when every stage goes by time', () => {
  match.addMatchingStage(timed(600))
  match.addMatchingStage(timed(300))
  expect(match.getTotalMatchTime()).toBe(900)
  // Even with its limit of 120 seconds, a stage by score makes the total unknown.
  match.addMatchingStage(byScore(120, 1))
  expect(match.getTotalMatchTime()).toBe(0)
})
