/*
 * Watches a reward video to its end, then buys premium coin at the till. The payment is made at
 * the server with the address that the till has open, and the link from the answer is handed back
 * to the web view, which lets the app report the end.
 */
import { expect, test } from 'vitest'
import type { UiComponent } from '../src/platform/ui/component'
import { openWorld } from './support/world'

test('a video brings its reward, and premium coin that is paid at the till arrives', async () => {
  const world = await openWorld()
  await world.login()
  const { AppAds } = await import('../src/shell/common/app-ads')
  const { TOVI } = await import('../src/sdk/core/service')
  const { app, clock, screen, server } = world

  expect(AppAds.isSupportAd()).toBe(true)
  const video = AppAds.watchRewardVideo('test')
  await clock.run(5000)
  expect(await video).toMatchObject({ success: true })

  const heard: string[] = []
  // Makes a callback that records its own name, so the list shows which one ran and how often.
  const note = (end: string) => () => void heard.push(end)
  const before = world.user.profile.gold
  TOVI.Service.instance().pay(
    { recharge_id: 216, item_name: '60Z币', amount: 6 },
    { success: note('paid'), fail: note('failed'), cancel: note('cancelled') },
  )
  await clock.run(500)
  await screen.press('confirm_pay_btn')
  await clock.run(500)
  const till = (app.stage.root.children.at(-1) as UiComponent).getChild('Canvas.WebView')!
  const { url } = till.visual as { url: string }
  const { body } = await server.backend.request({ method: 'POST', url: new URL(url, 'http://127.0.0.1:8080').href })
  const [link] = /qzgame:[^']+/.exec(String(body))!
  till.emit('navigate', link)
  await clock.run(500)
  // Exactly one callback, and 60 more gold as the item promises.
  expect([heard, world.user.profile.gold - before]).toEqual([['paid'], 60])
})
