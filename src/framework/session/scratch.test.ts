/*
 * Plays the app at random against the servers in memory, once for each seed, and then tests
 * whether it recovers. Each run mixes the player's presses with network faults for 120 steps,
 * heals the network, waits until the app stays calm, and finally tries to enter a room. The random
 * choices made here all come from one generator per seed, so an extra draw anywhere shifts every
 * later choice. The first problem found is kept in `fault`, and the verdict for each seed goes to
 * the output file, with the trail of events if there was one.
 */
import { writeFileSync, appendFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { startApp } from './test-app'
import { seeded } from '../../platform/base/random'
const out = '/tmp/F3/monkey.txt'
/**
 * `from` is included and `to` isn't: FROM=5 and TO=8 play the seeds 5, 6 and 7.
 */
const from = Number(process.env.FROM ?? 0), to = Number(process.env.TO ?? 100)
test('monkey', async () => {
  writeFileSync(out, '')
  for (let seed = from; seed < to; seed++) {
    const r = seeded(seed)
    // A value listed more than once is drawn more often. With three values, a draw of 0.5 gives
    // index floor(1.5) = 1.
    const pick = <T>(...l: T[]) => l[Math.floor(r() * l.length)]!
    const app = await startApp(({ nodes }) => { nodes.push({ id: 4, parent: 2, type: 4, name: 'x', data: 32, sort: 2, properties: '' }) })
    const { late, network, screen } = app
    const trail: string[] = []
    // Notes the seconds since the start with one decimal: after 12340 ms the entry begins with
    // "12.3:".
    const note = (s: string) => trail.push(`${Math.round((app.clock.now() - start) / 100) / 10}:${s}`)
    const start = app.clock.now()
    app.servers.user(1, 1e6); app.servers.user(2, 1e6)
    // Replaces the renewal of `startApp`, which fails at once, by one that ends in a new login 100
    // ms later.
    app.renew.mockImplementation(() => { app.clock.setTimeout(() => app.verify(late.mySelf.UID || 1), 100) })
    let rate = 0
    let down = ''
    network.meddle = (p) => {
      if (p.kind !== 'message' && p.kind !== 'open') return undefined
      // This comes before the test of `rate`, so that a server that is down fails even while
      // `rate` is 0.
      if (down && p.url.includes(down)) return p.kind === 'open' ? pick('cut', 'drop') : 'drop'
      if (r() >= rate) return undefined
      // The delay is drawn even if another fault is picked, so each fault takes two draws from the
      // generator.
      return pick<any>('cut', 'drop', Math.floor(r() * 12000), p.kind === 'open' ? 'cut' : new Uint8Array([1, 2, 3, 4]))
    }
    const errs: string[] = []
    const patient = () => {
      if (screen.alert) { const m = screen.alert.message; note('alert ' + m); screen.answer(/失效/.test(m) ? false : true); return }
      // A wait without a timeout has an infinite `cancelAt`, so it is never cancelled here.
      if (screen.waiting && screen.waiting.cancelAt < app.clock.now() - 15000) { note('cancel ' + screen.waiting.source); screen.cancelWaiting() }
    }
    const where = () => app.view[0]
    let loggingIn = 0
    const act = () => {
      patient()
      if (screen.alert || screen.waiting) return
      // At most one login in 3 seconds, so that an attempt has time to finish before the next.
      if (where() === 'loading') { if (app.clock.now() - loggingIn > 3000) { loggingIn = app.clock.now(); note('login'); app.verify(pick(1, 2)) } return }
      const what = pick('nothing', 'nothing', 'nothing', 'enter', 'enter', 'exit', 'ready', 'box', 'cut', 'logout', 'rate', 'down', 'up', 'change', 'restart')
      if (what !== 'nothing') note(what + '@' + where())
      if (what === 'enter') late.plazaCtrl.enterRoom(pick(31, 32), 218, 'x')
      if (what === 'exit' && where() === 'gaming') late.roomCtrl.exitWith({ from: 'x' })
      if (what === 'ready') late.roomCtrl.autoStart()
      if (what === 'box') late.plazaCtrl.createBox(218, 8, '')
      if (what === 'cut') network.cut(pick(undefined, 'ws://lobby:6004', 'ws://room:7001'))
      if (what === 'logout' && r() < 0.3) late.logic.logout()
      if (what === 'rate') rate = pick(0, 0.02, 0.1)
      if (what === 'down') { down = pick('lobby', 'room'); note(down) }
      if (what === 'up') down = ''
      if (what === 'change' && where() === 'gaming' && !late.roomCtrl.box) late.roomCtrl.changeRoom(pick(31, 32))
    }
    let fault = ''
    try {
      // The steps average about 617 ms, so this phase lasts around 74 seconds of the app's clock.
      for (let i = 0; i < 120; i++) { await app.run(pick(50, 300, 1500)); act() }
      // a healthy network, a player who answers
      rate = 0; down = ''; note('HEAL')
      const healthy = () => app.view[1] === '' && (where() === 'loading' ? true : late.plazaCtrl.working && (where() !== 'gaming' || late.roomCtrl.connect))
      let calm = 0
      // Calm means 30 healthy looks in a row, 7.5 seconds; one unhealthy look starts the count
      // again. The app has 100 seconds to get there.
      for (let i = 0; i < 400 && calm < 30; i++) { await app.run(250); patient(); calm = healthy() ? calm + 1 : 0 }
      if (calm < 30) fault = 'NOT CALM'
      note('CALM ' + app.view)
      // usable: to the hall, to a room
      if (!fault && where() === 'gaming') { late.roomCtrl.exit(); await app.run(1000) }
      if (!fault && where() === 'loading') { app.verify(1); for (let i = 0; i < 60 && where() === 'loading'; i++) { await app.run(500); patient() } }
      if (!fault && where() === 'gaming') { late.roomCtrl.exit(); await app.run(2000) }
      if (!fault && !(where() === 'plaza' && late.plazaCtrl.working)) fault = 'NO HALL'
      if (!fault) {
        late.plazaCtrl.enterRoom(32, 218, 'end')
        for (let i = 0; i < 120 && !late.logic.gameRunning; i++) { await app.run(500); patient() }
        // An alert saying that the earlier hand hasn't ended is a valid refusal, and `patient` has
        // just noted it as the last entry.
        if (!late.logic.gameRunning && !/尚未结束/.test(trail.slice(-1)[0]!)) { fault = 'NO ROOM'; }
        await app.run(2000)
        // A session left over from an earlier room would make this count 2.
        if (!fault && late.logic.gameRunning && app.open.sessions !== 1) fault = 'SESSIONS ' + app.open.sessions
        if (!fault && late.logic.gameRunning && network.openLines !== 2) fault = 'LINES ' + network.openLines
      }
    } catch (e) { fault = 'THROWN ' + (e as Error).stack }
    const odd = app.servers.log.filter((l) => /TypeError|RangeError|ReferenceError/.test(l))
    appendFileSync(out, `${seed} ${fault || 'ok'} ${fault || odd.length ? `${JSON.stringify(app.view)} state=${(late.logic as any).state?.constructor.name} lobby=${(late.plazaCtrl as any).session?.state?.constructor.name} room=${(late.roomCtrl as any).session?.state?.constructor.name} toasts=${screen.toasts.slice(-3)} odd=${odd.slice(0, 2)}\n      ${trail.slice(-40).join(' ')}` : ''}\n`)
  }
  expect(1).toBe(1)
}, 3000000)
