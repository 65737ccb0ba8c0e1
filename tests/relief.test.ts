/*
 * Plays through the gift of coins to a player who runs low, the paid pack that takes its place in
 * a chain of popups, and the reward for visiting a recommended app. The tests change the player's
 * account directly, advance the clock with `world.run`, and then compare what the screen shows
 * with the coins he holds. Each test opens and logs in to its own world, so nothing carries over
 * between them.
 */
import { expect, test } from 'vitest'
import { PopupSceneType } from '../src/framework/services/app-content-types'
import { loseAnswer, payAtTill, rewardsShown } from './support/buyer'
import { answerOtherwise } from './support/steps'
import { openWorld, type World } from './support/world'

/** Leaves the player 300 coins, and offers him relief. */
async function goBroke(world: World): Promise<void> {
  // The run after the change gives the app time to learn of the new sum before relief is asked
  // for.
  world.user.change({ beans: 300 })
  await world.run(500)
  world.app.AppEmbedModule.instance.showRelief({ fromScene: '测试' })
  await world.run()
}

test('relief comes once for two taps, even if its answer is lost or empty, but not while the bank holds coins', async () => {
  const world = await openWorld()
  await world.login()
  const { screen, user, app } = world
  expect(app.AppEmbedModule.instance.showRelief({})).toBe(false)

  await goBroke(world)
  const promised = screen.text('relife_reward_name')
  expect(screen.text('tip')).toBe('今日剩余3次')
  const claim = screen.find('relife_buy')
  // Both clicks fall in the same moment, before an answer to the first can arrive.
  for (let i = 0; i < 2; i++) claim?.emit('click')
  await world.run()
  expect([rewardsShown(world), screen.toast]).toEqual([[`${promised} 金币`], ''])
  // The promise counts in ten thousands, and parseInt stops at the first character that is no
  // digit: '3万' gives 3, so he would hold 30300.
  expect(user.profile.beans).toBe(300 + Number.parseInt(promised, 10) * 10000)
  await screen.press('btn_ok')

  // Relief still opens with coins in the bank. The refusal comes at the claim and leaves the panel
  // up, which is why it can be pressed again below.
  user.bank.beans = 5
  await goBroke(world)
  await screen.press('relife_buy')
  await world.run(500)
  expect(screen.message).toMatch(/保险箱有可使用金币/)
  await screen.press('btn_refuse')

  user.bank.beans = 0
  loseAnswer(world, /relief/)
  await screen.press('relife_buy')
  await world.run(10000)
  expect([rewardsShown(world), screen.isCovered]).toEqual([[`${promised} 金币`], false])
  expect(app.mySelf.happybean).toBeGreaterThan(300)
  await screen.press('btn_ok')
  await goBroke(world)
  // Three were left before the first claim. The double tap took one and the lost answer another;
  // the refusal took none.
  expect(screen.text('tip')).toEqual('今日剩余1次')

  answerOtherwise(world, /relief/, () => {
    world.trouble = null
    return null
  })
  await screen.press('relife_buy')
  await world.run()
  expect([rewardsShown(world), screen.toast]).toEqual([[`${promised} 金币`], ''])
  await screen.press('btn_ok')
  await goBroke(world)
  expect(screen.text('tip')).toEqual('今日剩余0次')
})

test('the chain of popups offers relief, and its pack is paid at the till', async () => {
  const world = await openWorld()
  world.offerPopups()
  await world.login()
  const { screen, user, app } = world
  await world.run(3000)
  user.change({ beans: 300 })
  await world.run(500)
  // Put relief before all other offers of the chain.
  const popups = app.ServiceCenter.instance.getService('PopupService')!
  popups.addPopup({
    popupName: 'relief',
    popScene: PopupSceneType.Supplement,
    popGroupId: 99,
    sortId: 999,
    isRewardsBreak: true,
  })
  const ended: string[] = []
  app.mvc.on(app.EVT.PopupFlowFinished, ({ scene }) => ended.push(scene), world)
  popups.startPopup('supplement', { minScore: 2000000 })
  await world.run()
  expect([screen.text('mall_reward_name'), screen.text('price')]).toEqual(['240万', '12元'])
  await screen.press('mall_buy')
  await payAtTill(world)
  // The pack is paid out as two rewards: 300 + 2 × 2,400,000 = 4,800,300.
  expect([rewardsShown(world), user.profile.beans]).toEqual([['240万 金币', '240万 金币'], 4800300])
  expect([screen.shown.includes('ReliefMainComp'), ended]).toEqual([false, ['supplement']])
})

test('a recommended app gives a reward a minute after each visit', async () => {
  const world = await openWorld()
  await world.login()
  const { ReferralMgr } = await import('../src/hall/services/referral/referral-mgr')
  const referrals = ReferralMgr.instance
  referrals.init()
  await world.run()
  referrals.recordJumpTime(1)
  await world.run(59000)
  // The delay is given in seconds, so 1 is left after 59,000 ms.
  expect([referrals.getRemainingDelay(1), referrals.hasClaimableReferral()]).toEqual([1, false])
  await world.run()
  expect(referrals.hasClaimableReferral()).toBe(true)
  referrals.claimReward(1)
  await world.run()
  expect([rewardsShown(world), referrals.getRemainingTimes(1)]).toEqual([['1万 金币'], 2])
  // Two rewards are left, but the claim has used up this visit.
  expect(referrals.isConditionMet(1)).toBe(false)
})
