/*
 * Plays the hall's windows as a player would, by taps and list picks, and compares what the screen
 * shows with the account that the server holds. Each test gets its own world from `enter`, which
 * edits the account while the player is offline, so the second login already brings the prepared
 * state. Later changes come from the server's side, through `user`, or from faults on the line,
 * which a test sets up just before the tap that they should hit. World time moves on between a tap
 * and its check, because answers, timeouts and retries need it.
 */
import { expect, test } from 'vitest'
import { giveItem, ITEM, SLOT } from '../server/content/items'
import type { User } from '../server/users'
import { gDef } from '../src/net/defs/g-def'
import { rewardsShown } from './support/buyer'
import { tap, troubleOnce } from './support/steps'
import { openWorld, type World } from './support/world'

/**
 * The bank test counts in this unit: one press of `btn_add` before taking out moves exactly this
 * much, from 4.5 to 5.5 in hand.
 */
const STEP = 100000000

/** Opens a world with a player in the hall whose account `prepare` has changed. */
async function enter(prepare: (user: User, give: (id: number) => void) => void): Promise<World> {
  // The first login is there to get hold of `user`. The changes are made after the logout, so the
  // client can't have seen the old values in the session that the test uses.
  const world = await openWorld()
  await world.login()
  const { user } = world
  await world.logout()
  // The world's clock counts milliseconds, while the item functions take whole seconds.
  prepare(user, (id) => giveItem(user, id, 1, Math.floor(world.clock.now() / 1000)))
  await world.login()
  await world.run(3000)
  return world
}

const LOBBY = /:6004/
/**
 * Gives 1 while a frame is worn, 0 when it has been taken off, and undefined when the hall has no
 * such part.
 */
const hallFrame = ({ screen }: World) => screen.find('label_mask_head.head_frame')?.numChildren

test('the player changes his picture and his dress-ups, and the hall shows them', async () => {
  const world = await enter((user, give) => {
    Object.assign(user.profile, { faceId: 0 })
    // Two wins in three games give the 66.67% that is checked below.
    Object.assign(user.record, { win: 2, lost: 1 })
    for (const id of [2230, 3206, 2503]) give(id)
  })
  const { screen, user } = world
  await tap(world, 'label_mask_head')
  // With these coins the profile has no bank button. The next test gives the player far more coins
  // and can tap it.
  expect([screen.text('txt_win_rate'), screen.find('btn_assetbank')]).toEqual(['66.67%', null])

  await tap(world, 'btn_change')
  await screen.pick('list', 5)
  // Hits the first message to the lobby after this line, so it must stand directly before the tap
  // that saves the picture.
  troubleOnce(world, ({ url, toServer }) => toServer && LOBBY.test(url), 'drop')
  await tap(world, 'btn_change')
  expect(screen.isCovered).toBe(true)
  // While the answer is awaited the screen is covered. After eight seconds the failure is told and
  // the picture window is still open, so the same choice can be sent again.
  await world.run(8000)
  expect([screen.toast, screen.shown.at(-1)]).toEqual(['头像修改失败，请重试', 'UserFaceComp'])
  await world.run(20000)
  await tap(world, 'btn_change')
  expect([user.profile.faceId, screen.shown.at(-1)]).toEqual([5, 'UserInfoMainComp'])
  // Picture files count from one, so face 5 is shown by a name that starts with 6.
  expect(screen.find('head.face')).toHaveProperty('url', 'ui://common/6-1')

  await tap(world, 'btn_backpack', 'btn_head')
  // Some seconds have passed since the item was given, so a term of seven days already shows one
  // minute less.
  expect(screen.text('txt_expiration_date')).toBe('剩余时间：6天23时59分')
  await screen.pick('list_item', 1)
  await tap(world, 'btn_use')
  // One button both wears and takes off. The slot holds the item's id, or 0 when it is empty, and
  // the hall behind the window must follow each time.
  expect([user.slots.get(SLOT.headFrame), screen.text('btn_use'), hallFrame(world)]).toEqual([3206, '卸下', 1])
  await tap(world, 'btn_use')
  expect([user.slots.get(SLOT.headFrame), screen.text('btn_use'), hallFrame(world)]).toEqual([0, '装备', 0])
  await tap(world, 'btn_scene', 'btn_use', 'btn_card')
  expect(user.slots.get(SLOT.scene)).toBe(2503)
  // No card was given, so that tab shows its empty picture and has no button to use anything.
  expect([!!screen.find('img_none'), screen.find('btn_use')]).toEqual([true, null])
  // 2503 went into the scene slot above. Asked for as a head frame it must give null, not a
  // component.
  expect(await world.app.AppEmbedModule.instance.getHeadFrameComp(2503, 1)).toBe(null)
})

test('the bank moves the coins that it shows, only once, and shows the true balances after every fault', async () => {
  const world = await enter((user) => Object.assign(user.profile, { beans: 9.5 * STEP }))
  const { screen, user, app } = world
  // Both pairs are in the order hand, bank, so they can be compared directly.
  const held = () => [user.profile.beans, user.bank.beans]
  const shown = () => ['txt_money_num', 'txt_deposit_num'].map((name) => Number(screen.text(name)))
  await tap(world, 'label_mask_head', 'btn_assetbank', 'slider_money_num')
  expect(screen.text('txt_tips1')).toContain('存储500000000金币')
  app.driver.press(screen.find('btn_deposit'))
  // The second click is raised on the button itself, with no time between the two. The deposit
  // must still happen once: 9.5 - 5 = 4.5 steps in hand and 5 in the bank.
  screen.find('btn_deposit')!.emit('click')
  await world.run(1000)
  expect(held()).toEqual([4.5 * STEP, 5 * STEP])
  await tap(world, 'btn_add', 'btn_take_out')
  expect([held(), shown()]).toEqual(Array(2).fill([5.5 * STEP, 4 * STEP]))

  // The player loses coins after he has chosen an amount.
  await tap(world, 'btn_cut')
  // The hand falls from 5.5 to 4 steps behind the chosen amount. The deposit must then move
  // nothing, which leaves the total of 8 steps that the loop below relies on.
  user.change({ beans: 4 * STEP })
  await world.run(500)
  await tap(world, 'btn_deposit')
  expect([held(), shown()]).toEqual(Array(2).fill([4 * STEP, 4 * STEP]))

  for (const fate of ['drop', 'cut', 12000] as const)
    for (const [toServer, buttons] of [
      [true, ['btn_cut', 'btn_deposit']],
      [false, ['btn_add', 'btn_take_out']],
    ] as const) {
      // Read anew in each round, because a lost request may leave the coins where they were, while
      // a lost answer may come after they have moved.
      const [hand = 0] = held()
      await tap(world, buttons[0])
      troubleOnce(world, (passage) => passage.toServer === toServer && LOBBY.test(passage.url), fate)
      await tap(world, buttons[1])
      await world.run(40000)
      // At most one step may have moved, so a retry must not repeat the transfer. The sum shows
      // that no coins appear or vanish on the way.
      expect(Math.abs(user.profile.beans - hand)).toBeLessThanOrEqual(STEP)
      expect(user.profile.beans + user.bank.beans).toBe(8 * STEP)
      expect([screen.shown.at(-1), shown()], `${fate} ${buttons}`).toEqual(['UserInfoMainComp', held()])
    }
})

test('a VIP claims each gift once, wears the dress-ups from it, and sees his points rise', async () => {
  const world = await enter((user) => Object.assign(user.vip, { level: 2, point: 595, expiry: 2 ** 32 }))
  const { screen, user } = world
  const { beans } = user.profile
  await tap(world, 'aristocrat_level')
  expect(screen.text('txt_vip_desc')).toBe('再充值41元即可升级到贵族3')
  // Rows count from zero: row 2 is level 3, above the player's level 2, so its gift is refused.
  await screen.pick('list_switch', 2)
  await tap(world, 'btn_reward_ahead')
  expect(screen.toast).toBe('升级到对应等级贵族即可领取')

  await screen.pick('list_switch', 0)
  await tap(world, 'btn_reward')
  await world.run(2000)
  await tap(world, 'btn_ok')
  expect(screen.message).toContain('白银')
  // The gift's dress-ups are offered one after the other. The frame is accepted and the scene
  // refused, so only the frame's slot is filled.
  await tap(world, 'btn_agree')
  expect(screen.message).toContain('阳光海滩')
  await tap(world, 'btn_refuse')
  expect([user.slots.get(SLOT.headFrame), user.slots.get(SLOT.scene)]).toEqual([2301, 0])
  expect([user.profile.beans - beans, screen.text('btn_reward')]).toEqual([400000, '已领取'])

  await screen.pick('list_switch', 1)
  // The pattern wants a digit after `mall_item/`, so it loses the answer to an order. The gift has
  // been granted by then, and the client must find that out: 400000 + 800000 = 1200000 coins, not
  // a second 800000.
  troubleOnce(world, ({ url, toServer }) => !toServer && /mall_item\/\d/.test(url), 'drop')
  await tap(world, 'btn_reward')
  await world.run(60000)
  expect(rewardsShown(world)).toContain('80万 金币')
  await tap(world, 'btn_ok')
  expect([user.profile.beans - beans, screen.text('btn_reward')]).toEqual([1200000, '已领取'])
  expect(screen.isCovered).toBe(false)

  user.change({ gold: 100 })
  await world.run(500)
  await tap(world, 'btn_buy', 'btn_agree', 'btn_ok')
  expect([user.profile.gold, screen.text('btn_buy')]).toEqual([60, '已购买'])

  user.changeVip({ level: 4, point: 2995 })
  await world.run(2800)
  expect(screen.text('txt_desc')).toContain('再充值200元')
  expect(screen.find('score_progress')).toMatchObject({ value: 2995, max: 5000 })

  user.changeVip({ level: 1 })
  await world.run(2800)
  const told = ['txt_desc', 'txt_vip_desc'].map(screen.text)
  expect(told, 'a month card lends a lower level').toEqual(Array(2).fill('任意充值一笔，即可解冻'))
  await world.run(1200)
  // An expiry of 1 is long past and freezes the level, so the claim is refused though level 4 is
  // high enough.
  user.changeVip({ level: 4, expiry: 1 })
  await world.run(4000)
  await tap(world, 'btn_reward')
  expect([screen.toast, screen.shown.at(-1)]).toEqual(['当前贵族已被冻结，无法领取', 'AristocratComp'])
})

test('VIPs who log in are announced in turn, and a broken message between them is skipped', async () => {
  const world = await enter(() => {})
  const { screen, app } = world
  // All three are sent before any time passes, so they have to queue. The lone brace can't be
  // parsed and must not hold up the one behind it.
  for (const strMsg of ['{"level":12,"nickname":"江上清风"}', '{', '{"level":15,"nickname":"山间小满听竹声"}'])
    app.mvc.send(app.EVT.GetFloatMsg, { msgType: 8, flag: gDef.MSG_FLAG_SHOW_SCROLLER, strMsg })
  const seen = []
  // Looks at 1.5, 4.6 and 7.7 seconds. Two announcements fill the first two looks, and the third
  // finds nothing visible, which gives `false`. A name of four characters is shown whole, a longer
  // one is cut to four and dots.
  for (let turn = 0; turn < 3; turn++) {
    await world.run(1500)
    const { top } = screen
    seen.push(top?.visible && [top.getChild('name')?.text, top.getController('type')?.selectedPage, top.alpha])
    await world.run(1600)
  }
  expect(seen).toEqual([['江上清风上线了', '2', 1], ['山间小满...上线了', '3', 1], false])
})

test('a score eraser is used even if its window closes at once, and is sold only for a negative score', async () => {
  const world = await enter((user) => {
    user.record.score = -500
    user.profile.beans = 200000
  })
  const { screen, user } = world
  const buy = async (row: number) => {
    world.app.driver.press(screen.find('list_item')!.getChildAt(row)!.getChild('btn_recharge'))
    await world.run(1000)
  }
  await tap(world, 'label_mask_head', 'btn_honorary')
  await buy(0)
  await screen.press('btn_ok')
  await tap(world, 'btn_close')
  await world.run(2000)
  // The bag may drop an item that is used up, hence the 0 for a missing entry.
  expect([user.record.score, user.items.get(ITEM.clearScore)?.count ?? 0]).toEqual([0, 0])

  await tap(world, 'btn_honorary')
  // The score is 0 now, so nothing may be charged. The final 50000 proves it: 200000 less 50000
  // for the eraser and 100000 for the double score.
  await buy(0)
  expect(screen.toast).toBe('积分为负时才能使用清负分道具哦')
  await buy(1)
  await tap(world, 'btn_ok')
  // The double score lasts an hour. Some seconds of it may have passed since the purchase.
  expect([screen.text('txt_left'), user.profile.beans]).toEqual([expect.stringMatching(/^剩余(1时0分钟|59分)$/), 50000])
})

test('two quick taps use up only one score eraser, also with a slow lobby, and a refusal is shown', async () => {
  const world = await enter((user) => {
    user.record.score = -500
    user.profile.beans = 200000
    user.give(ITEM.clearScore, 2)
  })
  const { screen, user, app } = world
  const press = async (ms: number) => {
    app.driver.press(screen.find('list_item')!.getChildAt(0)!.getChild('btn_recharge'))
    await world.run(ms)
  }
  await tap(world, 'label_mask_head', 'btn_honorary')
  // With 600 ms each way, a question and its answer take 1200 ms. The last press follows 800 ms
  // after the one before, while that answer is still on its way.
  world.trouble = ({ url }) => (url.includes(':6004') ? 600 : undefined)
  // Until the lobby has told his score, the window is covered.
  for (const ms of [1400, 800, 3000]) await press(ms)
  expect([user.record.score, user.profile.beans, user.itemCount(ITEM.clearScore)]).toEqual([0, 200000, 1])

  world.trouble = null
  // Writing to the record tells the client nothing, so the score has to be asked for again.
  user.record.score = -500
  app.plazaCtrl.queryScore()
  await world.run(1000)
  // Removed on the server alone: the client still counts one eraser, tries to use it and is
  // refused.
  user.items.delete(ITEM.clearScore)
  await press(1000)
  expect(screen.toast).toBe('道具使用失败，请稍后重试')
})

test('no eraser is sold for a score that may be wiped out already', async () => {
  const world = await enter((user) => {
    user.record.score = -500
    user.profile.beans = 200000
  })
  const { screen, user, server, app } = world
  const press = async (ms = 1000) => {
    app.driver.press(screen.find('list_item')!.getChildAt(0)!.getChild('btn_recharge'))
    await world.run(ms)
    return [screen.toast, user.profile.beans]
  }
  // The lobby learns late of a purchase, and answers before it has used the eraser.
  const give = user.give.bind(user)
  // `give` is bound first, because the delayed call no longer goes through `user`.
  user.give = (...item) => void world.clock.setTimeout(() => give(...item), 5000)
  const { content } = server.backend.lobby
  const effect = content.itemEffects![ITEM.clearScore]!
  const late = (...on: Parameters<typeof effect>) => world.clock.setTimeout(() => effect(...on), 300)
  // A new object is put in place, so the table of effects that was there before stays unchanged.
  content.itemEffects = { ...content.itemEffects, [ITEM.clearScore]: late }

  await tap(world, 'label_mask_head', 'btn_honorary')
  await press()
  await tap(world, 'btn_ok')
  await world.run(1500)
  // The eraser is paid for but comes five seconds late, so the score still reads -500. The balance
  // of 150000 shows that no second one is sold.
  expect(await press()).toEqual(['积分清零中，请稍候', 150000])
  await world.run(20000)
  expect(screen.find('process_bar')).toHaveProperty('value', 0)
  expect(await press()).toEqual(['积分为负时才能使用清负分道具哦', 150000])

  user.record.score = -500
  app.plazaCtrl.queryScore()
  await world.run(500)
  world.trouble = ({ url }) => (LOBBY.test(url) ? 'drop' : undefined)
  // If the score can't be confirmed, the press ends in an error and not in a sale.
  expect(await press(8500)).toEqual(['网络异常，请稍后重试', 150000])
  world.trouble = null
  // As when he has used an eraser at a table.
  user.record.score = 0
  // The client last heard -500, so this refusal shows that it asks for the score again before it
  // sells.
  expect(await press()).toEqual(['积分为负时才能使用清负分道具哦', 150000])
})
