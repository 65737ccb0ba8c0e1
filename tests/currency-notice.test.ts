/*
 * Follows a one-time notice with a gift through its life: it pops up for an old player, counts
 * down, pays once and then stays away. The helpers create an old account on the server and wait
 * until its notice is on the screen. The tests then cut chosen requests and restart the app, to
 * see that neither unknown counters nor a failed gift give a wrong picture.
 */
import { expect, test } from 'vitest'
import { md5Hex } from '../src/platform/io/digest'
import type { UiButton } from '../src/platform/ui/button'
import { offered, takeRewards } from './support/buyer'
import { tap } from './support/steps'
import { openWorld, type World } from './support/world'

/**
 * Looks the activity up on each call, because world.open() starts the app anew and an object from
 * before would be out of date.
 */
const notice = ({ app }: World) =>
  app.ServiceCenter.instance.getService('ActivityService')!.getActivity('CurrencyUpdate')!

async function oldPlayer(): Promise<World> {
  const world = await openWorld()
  const credentials = { account: 'shanyue', password: 'moon2026' }
  world.offerPopups()
  // The account must exist on the server before the login, or the player wouldn't count as one of
  // long standing.
  world.server.backend.addRegular(credentials.account, md5Hex(credentials.password))
  await world.login(credentials)
  await world.clock.until(() => world.screen.shown.includes('CurrencyUpdateMainComp'), 10000)
  return world
}

test('a player of long standing reads the notice about the new currency, and gets its gift once', async () => {
  const world = await oldPlayer()
  const { screen, user } = world
  const { beans } = user.profile
  notice(world).show()
  // Showing the notice while it is already open must not add a second window. The button starts
  // with a countdown of three seconds, which the run below outlasts.
  expect([screen.shown.slice(1), offered(world, 'btn_ok')]).toEqual([['CurrencyUpdateMainComp'], '(我已知晓(3))'])
  await world.run(3500)
  await tap(world, 'btn_ok')
  await takeRewards(world)
  expect([user.profile.beans - beans, notice(world).checkPopUp('signInPlaza')]).toEqual([100000, false])
  expect(screen.shown).not.toContain('CurrencyUpdateMainComp')

  // Builds the page without opening its window, so the button can be read although the notice no
  // longer pops up.
  const page = await notice(world).createActivityComp({})
  await world.run()
  expect(page?.getChild('btn_ok')).toMatchObject({ title: '已领取', enabled: false, isDisposed: false })

  // The notice doesn't pop up again at the next start either, even though the counters fail to load.
  world.trouble = ({ url }) => (url.includes('/batch/basic') ? 'cut' : undefined)
  await world.open()
  await world.login()
  expect(notice(world).checkPopUp('signInPlaza')).toBe(false)
})

test('while the counters are missing, the notice shows its gift neither as taken nor as waiting', async () => {
  const world = await oldPlayer()
  world.trouble = ({ url, toServer }) => (toServer && url.includes('/batch/basic') ? 'cut' : undefined)
  await world.open()
  await world.login()
  const page = await notice(world).createActivityComp({})
  const button = page?.getChild<UiButton>('btn_ok')
  // Five seconds are more than the countdown needs. If the button is still disabled, that is due
  // to the counters.
  await world.run(5000)
  expect([button?.title, button?.enabled]).toEqual(['我已知晓', false])
  world.trouble = null
  // Nobody presses anything here: the app has to ask for the counters again by itself.
  await world.run(30000)
  expect([button?.title, button?.enabled]).toEqual(['我已知晓', true])
})

test('when the gift fails, the notice closes and the next popup comes', async () => {
  const world = await oldPlayer()
  await world.run(3500)
  world.trouble = ({ url }) => (url.includes('155482') ? 'cut' : undefined)
  await tap(world, 'btn_ok')
  await world.run(10000)
  // The hall and one more window: the next popup has taken the place of the notice. As the gift
  // wasn't paid, the notice may come back later.
  expect(world.screen.shown).toHaveLength(2)
  expect(world.screen.shown).not.toContain('CurrencyUpdateMainComp')
  expect(notice(world).checkPopUp('signInPlaza')).toBe(true)
})

test('a new player never gets the notice, not even at his next start or if the cloud gives no answer', async () => {
  const world = await openWorld()
  await world.login()
  expect(notice(world).isActive()).toBe(false)
  await world.open()
  await world.login()
  // At the second start firstLogin is already false, so the app needs something else to know that
  // this player is new.
  expect([world.app.mySelf.firstLogin, notice(world).checkPopUp('signInPlaza')]).toEqual([false, false])
  world.trouble = ({ url }) => (url.includes('/cloud/storage') ? 'cut' : undefined)
  await world.open()
  await world.login()
  expect(notice(world).isActive()).toBe(false)
})
