/*
 * Sets a player's savings straight on the test server, works the piggy bank's window as the player
 * would, and compares the texts on the screen with the beans and gold in his profile. The later
 * tests disturb the traffic through `world.trouble`, `answerOtherwise` or the payment operator, so
 * that client and server disagree for a while about what a bank holds. Amounts show in units of
 * 10,000: 1948000 reads 194.80万.
 */
import { expect, test } from 'vitest'
import { ITEM } from '../server/content/items'
import { buy, offered, rewardsShown, takeRewards } from './support/buyer'
import { Operator, PAY_BY } from './support/operator'
import { playUntil, sitDown } from './support/seated'
import { answerOtherwise, tap } from './support/steps'
import { openWorld, type World } from './support/world'

const WINDOW = 'PiggyBankMainComp'
/**
 * SMALL is sold for 6元 on tier 0 of the window, LARGER for 12元 on tier 1. SMALL can be bought from
 * 1200000 on and is full at 2400000. An offer in brackets can't be bought.
 */
const [SMALL, LARGER] = [65008, 65009]

/** The coins in each of the player's piggy banks on the server, by their ids. */
const savings = ({ server, user }: World) => server.backend.accounts.get(user.id)!.goods.savings

/** The button that opens the piggy bank: in the hall's left bar, or at the table in the result of a hand. */
const entry = ({ place }: World) => `${place === 'hall' ? 'list' : 'listView'}.PiggyBank.btn`

const badge = (world: World) => world.screen.text(`${entry(world)}.txt_tip`)

/**
 * The gold is changed after the login, and five seconds pass before a test goes on. A purchase of
 * SMALL takes 60 gold, so 500 leaves 380 after two.
 */
async function inHall(gold: number): Promise<World> {
  const world = await openWorld()
  await world.login()
  world.user.change({ gold })
  await world.run(5000)
  return world
}

test('a piggy bank fills with each hand, says when it is full, and can be broken twice a day', async () => {
  const world = await inHall(500)
  const { screen, user, table } = world
  expect([badge(world), user.itemCount(ITEM.piggyPass)]).toEqual(['', 1])
  await tap(world, entry(world))
  expect([offered(world, 'btn_buy'), screen.text('comp_bubble.title')]).toEqual([
    '(6元取出)',
    '再存入120万金币后可取出',
  ])
  await world.run(9000)
  expect(screen.text('comp_bubble.title')).toBe('储蓄罐只在翻簇游戏中可以累计')
  await tap(world, 'btn_close')

  // One hand adds 48000 here, and 1900000 + 48000 reads 194.80万. The same hand brings LARGER to
  // 96000.
  savings(world).set(SMALL, 1900000)
  await sitDown(world)
  await playUntil(world, () => table.find('btn_Again'))
  await world.run(3000)
  expect(badge(world)).toBe('快满了~')
  await tap(world, entry(world))
  expect(screen.text('curSaveWealth')).toBe('194.80万')
  await tap(world, 'btn_tier1')
  expect([screen.text('curSaveWealth'), offered(world, 'btn_buy')]).toEqual(['9.60万', '(12元取出)'])
  await tap(world, 'btn_close')
  savings(world).set(SMALL, 2400000)
  world.app.roomCtrl.exit()
  await world.player.reach('hall')
  await world.run(2000)
  expect(badge(world)).toBe('已存满！')

  const { beans } = user.profile
  // Sells the bank once when full and once at the exact minimum. Together that gives 3600000 beans
  // for 120 gold, and the third attempt below must change neither.
  for (const saved of [2400000, 1200000]) {
    savings(world).set(SMALL, saved)
    await tap(world, entry(world))
    await buy(world, 'btn_buy')
    expect([screen.text('curSaveWealth'), offered(world, 'btn_buy'), badge(world)]).toEqual(['0', '(6元取出)', ''])
    await tap(world, 'btn_close')
  }
  savings(world).set(SMALL, 2400000)
  await tap(world, entry(world))
  await tap(world, 'btn_buy')
  expect([screen.toast, user.profile.beans - beans, user.profile.gold]).toEqual(['今日可购买次数为0', 3600000, 380])
})

test('a broken piggy bank shows as empty while the server lags, and is requested nine times at most', async () => {
  const world = await inHall(100)
  const boxes = savings(world).set(SMALL, 2000000)
  await tap(world, entry(world))
  await tap(world, 'btn_buy')
  let asked = 0
  // Each request for the savings puts the 2000000 back, so the server goes on reporting a bank
  // that has just been sold. Returning undefined leaves the traffic itself alone.
  world.trouble = ({ kind, url }) => {
    if (kind !== 'request' || !url.includes('saving_box')) return undefined
    boxes.set(SMALL, 2000000)
    asked++
  }
  await tap(world, 'btn_agree')
  expect([world.screen.text('curSaveWealth'), badge(world)]).toEqual(['0', ''])
  await world.run(6000)
  // The client repeats its request while the old amount keeps coming, and has given up after nine.
  // Taking the rewards must not start another round.
  expect([asked, world.screen.text('curSaveWealth')]).toEqual([9, '0'])
  await takeRewards(world)
  expect(asked).toBe(9)
})

test('a broken piggy bank is not sold again while the server lags, and a grown one shows all it gave', async () => {
  const world = await inHall(1000)
  const { user } = world
  const boxes = savings(world).set(SMALL, 2000000).set(LARGER, 4000000)
  const { beans } = user.profile
  await tap(world, entry(world))
  // The bank grows after the window was opened with 2000000. The reward has to state the 2400000
  // that was paid out, not the amount on the screen.
  boxes.set(SMALL, 2400000)
  // This fixed reply lists SMALL as full even after its sale. An offer without brackets at the end
  // would mean that the client had believed it.
  answerOtherwise(world, /saving_box/, () => [
    { saving_box_id: SMALL, saving_value: 2400000 },
    { saving_box_id: LARGER, saving_value: 4000000 },
  ])
  await tap(world, 'btn_buy', 'btn_agree')
  expect(rewardsShown(world)).toEqual(['240万 银蛋'])
  await takeRewards(world)
  await tap(world, 'btn_tier1')
  await buy(world, 'btn_buy')
  await tap(world, 'btn_tier0')
  await world.run(5000)
  expect([offered(world, 'btn_buy'), user.profile.beans - beans]).toEqual(['(6元取出)', 6400000])
})

test('a piggy bank whose window was closed during the purchase fills again afterwards', async () => {
  const world = await inHall(100)
  const boxes = savings(world).set(SMALL, 2400000)
  await tap(world, entry(world))
  await tap(world, 'btn_buy')
  // Holds the shop's reply back for 3.5 seconds, so the purchase is still open when the activity
  // is closed. The reply then arrives within the five seconds that follow, with the window gone.
  world.trouble = ({ kind, url }) => (kind === 'reply' && url.includes('mall_item') ? 3500 : undefined)
  await tap(world, 'btn_agree')
  world.app.ServiceCenter.instance.getService('ActivityService')!.getActivity('PiggyBank')!.close()
  await world.run(5000)
  world.trouble = null
  await takeRewards(world)
  boxes.set(SMALL, 2400000)
  await tap(world, entry(world))
  expect([offered(world, 'btn_buy'), world.user.profile.gold]).toEqual(['6元取出', 40])
})

/** Orders the piggy bank by a link that isn't paid yet, and opens its window again. `pay` then makes the payment. */
async function beginPayment(saved: number) {
  // Without gold the purchase goes through `confirm_pay_btn` instead of `btn_agree`, and the order
  // stays open until `pay` is called.
  const world = await inHall(0)
  const operator = Object.assign(new Operator(world), { payCode: PAY_BY.link })
  operator.followLinks()
  const boxes = savings(world).set(SMALL, saved)
  const reopen = () => tap(world, 'btn_close', entry(world))
  await tap(world, entry(world), 'btn_buy', 'confirm_pay_btn')
  await reopen()
  // Calls the newest link, so an order must have been placed before. The answer isn't awaited; the
  // tests wait for the rewards instead.
  const pay = () => void world.server.backend.request({ method: 'POST', url: operator.links.at(-1)! })
  const box = () => [world.screen.text('curSaveWealth'), offered(world, 'btn_buy')]
  return { world, operator, boxes, reopen, pay, box }
}

test('a piggy bank that is paid by link is empty also in a window that was opened after the order', async () => {
  const { world, pay, box } = await beginPayment(2000000)
  expect(box()).toEqual(['200万', '6元取出'])
  pay()
  await takeRewards(world)
  expect(box()).toEqual(['0', '(6元取出)'])
})

test.each([
  ['the next hand', 48000, 0, '4.80万', '(6元取出)'],
  ['it has been filled again', 2400000, 60000, '240万', '6元取出'],
])('a piggy bank whose sale is heard of only after %s shows what is in it', async (_, since, wait, shown, offer) => {
  const { world, operator, boxes, reopen, pay, box } = await beginPayment(2000000)
  // While these requests fail, the client can't learn of the sale, and the reopened window meets
  // the new savings first. The late news must not wipe them: 48000 stays 4.80万, below the minimum,
  // and 2400000 can be bought again.
  operator.fails = (url) => /order_list|sale_log|basic/.test(url)
  pay()
  boxes.set(SMALL, since)
  await reopen()
  operator.fails = () => false
  await takeRewards(world)
  await world.run(wait)
  await reopen()
  expect(box()).toEqual([shown, offer])
})

test('after a game the piggy bank that suits the player pops up, and the next player sees nothing of it', async () => {
  const world = await openWorld()
  const { screen, app } = world
  world.offerPopups()
  await world.login()
  world.user.labels.PT_MAXPAY_90D_91D_D_O = 12
  savings(world).set(LARGER, 4000000)
  await world.logout()
  await world.login()
  await world.run(2000)
  // Closes all windows but the lowest, so that the popup started next is the last one shown.
  while (screen.shown.length > 1) screen.top?.dispose()

  app.ServiceCenter.instance.getService('PopupService')!.startPopup('playWin', { gameId: 218 })
  await world.run(1000)
  expect([screen.shown.at(-1), offered(world, 'btn_buy')]).toEqual([WINDOW, '12元取出'])
  await tap(world, 'btn_close')

  await world.logout()
  // The second player's savings don't get through, so a text on the badge could only be left over
  // from the first player.
  world.trouble = ({ url }) => (url.includes('saving_box') ? 'drop' : undefined)
  await world.login({ phone: '13800000002' })
  expect(badge(world)).toBe('')
})
