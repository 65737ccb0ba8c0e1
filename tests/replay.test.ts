/*
 * Checks that recorded hands can be listed, searched for by code and replayed, and that recordings
 * which can't be shown end in a message. The first test plays a real hand and compares its replay
 * with what the table reported, while the others feed in recordings made on the server side. The
 * small helpers wait on the world's clock for a screen or a toast, and read the step and the
 * bottom hand off the screen, so the checks rest mostly on what a viewer would see.
 */
import { expect, test, vi } from 'vitest'
import { recordingOf } from '../server/table/recording'
import { recordHands } from '../server/table/test-recordings'
import type { UiComponent } from '../src/platform/ui/component'
import { playUntil, sitDown } from './support/seated'
import { inHall } from './support/steps'
import { addRecording, openedReplay, openList, openReplay, search } from './support/watching'
import type { World } from './support/world'

/** The position of the version in the header of a recording's file. */
const VERSION_AT = 20

async function backInHall({ clock, screen }: World): Promise<void> {
  await clock.until(() => screen.shown.join() === 'HallMainComp')
}

async function told({ clock, screen }: World, words: string): Promise<void> {
  await clock.until(() => screen.toast === words, 5000)
}

/**
 * parseInt ignores whatever follows the leading number in the text.
 */
const step = ({ screen }: World) => Number.parseInt(screen.text('txt_steps'), 10)

/** The names of the cards that the bottom hand shows. */
const ownCards = ({ screen }: World) =>
  screen
    .find('comp_handCards_0')!
    .children.filter(({ alpha }) => alpha > 0)
    .map((card) => (card as UiComponent).getChild('strip')!.access!.name)
    .sort()

test('a hand can be replayed after the next start, play by play and to the same result', async () => {
  const world = await inHall()
  await sitDown(world)
  await playUntil(world, () => world.table.isMyTurn)
  await playUntil(world, () => world.table.ends.length > 0)
  const { playerData, myChairId, isWin } = world.table.ends[0]!
  // Reorders the scores from chairs to views, with the player himself first. For chair 2 the views
  // 0 to 3 are the chairs 2, 3, 0 and 1.
  const scores = [0, 1, 2, 3].map((view) => playerData.find(({ chairId }) => chairId === (myChairId + view) % 4)!.score)
  await world.open()
  await world.login()
  const { screen } = world

  await openList(world)
  expect([screen.text('text_roomName'), Number(screen.text('text_Score'))]).toEqual(['新手场', scores[0]])
  await screen.press('btn_toReplay')
  const { allSteps } = (await openedReplay(world)).replayData
  // Going back from the first step changes nothing but the toast, which proves that the walk below
  // starts at the beginning.
  await screen.press('btn_last')
  await told(world, '当前已是第一步!')
  const seen = [ownCards(world)]
  expect(seen[0]).toHaveLength(27)
  // `seen` holds one entry for each step shown so far, so its last index is also the index of the
  // current step in `allSteps`.
  while (seen.length < allSteps.length) {
    await screen.press('btn_next')
    seen.push(ownCards(world))
    expect(seen.at(-1)).toHaveLength(allSteps[seen.length - 1]!.handCardsVo[myChairId]!.length)
  }
  expect(screen.find('comp_player_0.loader_head')).toMatchObject({
    url: `ui://common/${world.user.profile.faceId + 1}-1`,
  })
  const faces = scores.map((_, view) => JSON.stringify(screen.find(`comp_player_${view}.loader_head`)!.visual))
  // Four different pictures show that no seat has borrowed the face of another.
  expect(new Set(faces).size).toBe(4)
  const shown = scores.map((_, view) => Number.parseInt(screen.text(`comp_endScore_${view}.badge.txt_score`), 10))
  expect(shown).toEqual(scores)
  expect((screen.find('comp_gameEnd') as UiComponent).getController('type')!.selectedPage).toBe(isWin ? 'win' : 'lose')
  await screen.press('btn_next')
  await told(world, '本局游戏结束！')

  // On the way back the replay shows the same cards as on the way there.
  for (const cards of seen.toReversed().slice(1)) {
    // The last entry is already on the screen, so the walk starts with the one before it: after
    // [a, b, c] it expects b, then a.
    await screen.press('btn_last')
    expect(ownCards(world)).toEqual(cards)
  }
  // Stepping back from the end must also take away what the end had put on the table.
  expect(['comp_gameEnd', 'comp_endScore_0', 'loader_rank'].filter((name) => screen.find(name))).toEqual([])
  await screen.press('btn_exit')
  await backInHall(world)

  await openList(world)
  await screen.press('btn_toGame')
  await world.player.reach('table')
  await playUntil(world, () => world.table.isMyTurn)
  expect(world.server.complaints).toEqual([])
})

test('a replay plays by itself after it has shown the level, faster on request, until the slider is used', async () => {
  const world = await inHall()
  const { screen } = world
  const { recording } = recordHands('eight wilds', 1)[0]!
  const { length } = (await openReplay(world, recording)).replayData.allSteps
  await screen.press('btn_reStart')
  await world.run(2200)
  expect(step(world)).toBe(1)
  await world.clock.until(() => step(world) === 2)
  // At normal speed a step takes about two seconds, so 4100 ms lead from step 2 to step 4.
  await world.run(4100)
  expect(step(world)).toBe(4)
  // At double speed a step takes about one second, so 3000 ms lead from step 4 to step 7.
  await screen.press('btn_speed')
  await world.run(3000)
  expect([screen.text('btn_speed'), step(world)]).toEqual(['x2', 7])

  const before = ownCards(world)
  world.app.driver.press(screen.find('slider_Progress'))
  // Steps are counted from 1 on the screen. With 101 steps the middle is round(100 / 2) + 1 = 51.
  const middle = Math.round((length - 1) / 2) + 1
  // The counter jumps at once, while the cards still are those of the old step. They follow during
  // the next run, in which the step must stay where the slider has put it.
  expect([step(world), ownCards(world)]).toEqual([middle, before])
  await world.run(5000)
  expect([step(world), ownCards(world).length < before.length]).toEqual([middle, true])

  await screen.press('btn_playOrPause')
  // The limit allows two seconds for each step, enough for the whole recording at normal speed.
  await world.clock.until(() => !!screen.find('comp_gameEnd'), length * 2000)
  world.app.driver.press(screen.find('comp_gameEnd')!.parent)
  await world.run(3000)
  expect([screen.toast, screen.find('btn_next')]).toEqual(['', null])

  // The copied code opens the same replay. With another player's id it shows the hand from that player's seat.
  const { TOVI } = await import('../src/sdk/core/service')
  const copy = vi.spyOn(TOVI.Service.instance(), 'copyToClipboard').mockResolvedValue(true)
  await screen.press('btn_replayInfo')
  await screen.press('btn_copy')
  expect([copy.mock.lastCall, screen.toast]).toEqual([[`${recording.key}_${world.user.id}_218`], '牌局编号已复制'])
  await screen.press('btn_close')
  await screen.press('btn_exit')
  await backInHall(world)
  // The spaces around the code must not matter. The 2 in it is the id of the player from whose
  // seat the hand is shown.
  await search(world, ` ${recording.key}_2_218 `)
  await openedReplay(world)
  expect(screen.text('comp_player_0.txt_nickname')).toBe('一叶知秋')
})

test('a replay that can’t be shown leads to a message and back to the hall', async () => {
  const world = await inHall()
  const { screen, server } = world
  const { recording } = recordHands('classic', 1)[0]!
  const whole = recordingOf(recording)
  server.backend.recordings.add({ ...whole, key: 'cut', bytes: whole.bytes.slice(0, 300) })
  // Shifted message numbers stand for a format that this app doesn't know. The expected reason is
  // the version, not a damaged file, so the version has to be judged first.
  const newer = recordingOf({
    ...recording,
    messages: recording.messages.map(({ sub, body }) => ({ sub: sub + 100, body })),
  })
  server.backend.recordings.add({ ...newer, key: 'newer', bytes: newer.bytes.with(VERSION_AT, 2) })
  // Repeats one and the same message 5000 times, so the file can be read but makes no sensible
  // hand.
  const endless = Array(5000).fill(recording.messages.find(({ sub }) => sub === 208))
  addRecording(world, { ...recording, key: 'endless', messages: endless })

  await search(world, ' ')
  await told(world, '请输入回放编号')
  await search(world, 'abc')
  await told(world, '对局号错误')
  for (const [key, reason] of [
    ['cut', '回放文件已损坏'],
    ['newer', '不支持该版本的回放文件'],
    ['unknown', '暂无回放数据！'],
    ['endless', '回放文件已损坏'],
    ['cut&path=other', '对局号错误'],
  ]) {
    await search(world, `${key}_1`)
    await told(world, `进入回放失败：${reason}`)
    // The pause gives a wrongly opened replay time to appear before the hall is checked.
    await world.run(500)
    await backInHall(world)
  }
  await search(world, 'cut_1_999')
  await told(world, '游戏加载失败，请重试')
  await backInHall(world)

  // The player can stop waiting for a late file, which then doesn't open over the hall.
  const key = addRecording(world, recording)
  await openList(world)
  world.trouble = ({ kind }) => (kind === 'reply' ? 5000 : undefined)
  await search(world, `${key}_1`)
  await world.clock.until(() => !!screen.find('btn_cancle'))
  await screen.press('btn_cancle')
  world.trouble = null
  // The file is 5000 ms late, so it has arrived by now and had its chance to open.
  await world.run(10000)
  expect(screen.shown).toEqual(['HallMainComp'])

  world.trouble = ({ kind }) => (kind === 'request' ? 'cut' : undefined)
  await openList(world)
  await told(world, '获取录像列表失败')
  // The list still opens when its request fails, and shows its empty state.
  expect(screen.find('empty')).not.toBeNull()
})
