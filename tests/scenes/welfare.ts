/*
 * Gives each scene name a function that brings a welfare, advertising or activity window to the
 * screen. Simple scenes come from `show`, which only opens a window. The others go through `open`,
 * which also waits until the window has settled, so that buttons can be pressed and tabs picked
 * afterwards. `page` builds the scenes for single tabs and prepares the player and the
 * configuration before it opens anything.
 */
import { ServiceCenter } from '../../src/framework/core/service-center'
import { configMgr } from '../../src/framework/managers/config-mgr'
import { mySelf } from '../../src/framework/managers/my-self'
import { getActivity } from '../../src/framework/services/activity-service'
import { UiList } from '../../src/platform/ui/list'
import { dayStart, HOUR } from '../../src/sdk/http/calendar'
import { AppAds } from '../../src/shell/common/app-ads'
import { CLOUD_KV_KEYS } from '../../src/shell/start/app-manager'
import type { World } from '../support/world'
import type { Scenes } from './scene'

/**
 * Returns a function, so the activity is looked up when the scene runs and not while the module
 * loads.
 */
const show = (name: string) => () => getActivity(name)?.show()

async function open(world: World, name: string): Promise<void> {
  show(name)()
  // Counts on at most one window being shown before; the second one ends the wait.
  await world.clock.until(() => world.screen.shown.length > 1)
  await world.run(600)
}

/** Opens a page of the activity centre for a player of long standing. `item` adds a page before the usual ones. */
const page = (index: number, item?: object) => async (world: World) => {
  // The tag is in seconds while the clock is in milliseconds: 30 * 86400 is 30 days.
  mySelf.tag.PT_USER_REGISTER_TIME_I = world.clock.now() / 1000 - 30 * 86400
  ServiceCenter.instance.getService('CloudKVService')?.setValue(CLOUD_KV_KEYS.actCurrencyUpdateSkip, false)
  // Must come before `open`, so that the window finds the extra entry when it is built. `item` is
  // spread last and can override the defaults.
  if (item) configMgr.getConfig<object[]>('activities.activity')?.push({ sortId: 0, channels: ['all'], ...item })
  await open(world, 'Activity')
  await world.screen.pick('list_activity_tab', index)
}

export default {
  centre: show('WelfareCenter'),
  prizes: () => getActivity('WelfareCenter')?.showWithInfoType('prize'),
  egg: show('AdSilverEgg'),
  videos: show('AdWelfare'),
  async video(world) {
    await open(world, 'AdWelfare')
    await world.screen.press('btn_video')
  },
  waiting: () => AppAds.showAdWaitingByWaitSrc(),
  async hourly(world) {
    await world.sleepUntil(dayStart(world.clock.now(), 1) + 11 * HOUR)
    await open(world, 'HourlyBenefits')
  },
  async notice(world) {
    await open(world, 'Activity')
    await world.screen.press('btn_notice')
    await world.screen.pick('list_activity_tab', 3)
  },
  currencyPage: page(0),
  starPage: page(1),
  saverPage: page(2),
  gift: page(3),
  piggyPage: page(0, { itemName: '储蓄罐', contentType: 'plugin', content: 'PiggyBank', scale: 0.8 }),
  picture: page(0, { itemName: '八红桃', contentType: 'image', content: 'eight_wilds.jpg' }),
  async longPicture(world) {
    await page(0, { itemName: '八红桃', contentType: 'scrollImage', content: 'eight_wilds_long.jpg' })(world)
    await world.run(100)
    const list = world.screen.find('page_scrollImage.list')
    // Scrolls down by one height of the visible list.
    if (list instanceof UiList) list.scroller.scrollTo(0, list.height, 0)
  },
} satisfies Scenes
