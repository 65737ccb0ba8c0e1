/*
 * Runs the app in memory, under a clock that the tests turn, and checks what one run leaves for
 * the next and how a sound's playing time follows that clock. `start` installs the host on a
 * device, starts the stage and hands back the modules it has loaded. The tests act through those
 * modules, turn the time and compare a log, the stored data or the player's state.
 */
import { expect, test, vi } from 'vitest'
import { MemoryDevice } from './memory'

/** Starts the app on this device. Its modules are loaded anew, as in a fresh page. */
async function start(device: MemoryDevice) {
  // Must come before the imports below. Otherwise a second start would get the cached modules,
  // with the first run's files and storage still in them.
  vi.resetModules()
  const { installMemoryHost } = await import('./memory')
  const { clock } = await import('../base/clock')
  const { loadBundle, registerScript } = await import('../engine/assets')
  const { AudioPlayer } = await import('../engine/audio')
  const { files } = await import('../engine/files')
  const { Node } = await import('../engine/node')
  const { instantiate, registerComponent } = await import('../engine/prefab')
  const { stage } = await import('../engine/stage')
  const { storage } = await import('../engine/storage')
  const { Component } = await import('../engine/component')
  const assets = {
    'game218/Game218.ts': { type: 'component', w: 10, h: 10, children: [], components: ['Entry'] },
  }
  const host = await installMemoryHost({ device, assets })
  stage.start()
  return {
    clock,
    host,
    files,
    stage,
    storage,
    loadBundle,
    registerScript,
    AudioPlayer,
    Node,
    Component,
    instantiate,
    registerComponent,
  }
}

test('a world runs through timers, schedules, a bundle and a file, and starts again', async () => {
  const device = new MemoryDevice()
  const app = await start(device)
  const { stage, files, host } = app
  const log: string[] = []
  class Entry extends app.Component {
    override start() {
      log.push('entry starts')
      this.scheduleOnce(() => log.push('half a second later'), 0.5)
    }
  }
  app.registerScript('script218', async () => {
    // Waits on the global `setTimeout`, not on `app.clock`, yet 'built' must still be logged
    // before the timer at 300.
    await new Promise((done) => setTimeout(done, 20))
    app.registerComponent('Entry', Entry)
  })
  app.clock.setTimeout(async () => {
    await app.loadBundle('script218')
    const bundle = await app.loadBundle('game218')
    stage.root.addChild(app.instantiate(await bundle.load('Game218', 'prefab')))
    log.push('built')
  }, 100)
  app.clock.setTimeout(() => log.push('timer'), 300)
  await host.clock.run(1000)
  // The build begins at 100 and must be done before the timer at 300, so the entry's half second
  // ends between 600 and 800, within the 1000 that were run.
  expect(log).toEqual(['built', 'entry starts', 'timer', 'half a second later'])

  files.writeText(`${files.writablePath}save.json`, '{"hand":3}')
  app.storage.set('gameType', '218')
  await files.saved()
  stage.restart()
  expect(host.state).toBe('restart')

  const again = await start(device)
  expect(again.files).not.toBe(files)
  expect(again.files.readText('/files/save.json')).toBe('{"hand":3}')
  expect(again.storage.get('gameType')).toBe('218')
})

test('a player keeps the time of its sound', async () => {
  const { host, stage, Node, AudioPlayer } = await start(new MemoryDevice())
  const music = stage.root.addChild(new Node('AudioNode')).addComponent(AudioPlayer)
  music.clip = {
    type: 'sound',
    notes: [
      { at: 0, for: 1 },
      { at: 1, for: 1 },
    ],
  }
  music.play()
  host.clock.advance(500)
  music.pause()
  host.clock.advance(500)
  expect([music.playing, music.currentTime]).toEqual([false, 0.5])
  music.play()
  host.clock.advance(1000)
  expect([music.playing, music.currentTime]).toEqual([true, 1.5])
  // 1.5 + 0.5 reaches the end of the last note at 2 seconds, so the player stops and goes back to
  // 0.
  host.clock.advance(500)
  expect([music.playing, music.currentTime]).toEqual([false, 0])
  music.loop = true
  music.play()
  // 5 seconds in a sound of 2 seconds are two full rounds and 1 second.
  host.clock.advance(5000)
  expect([music.playing, music.currentTime]).toEqual([true, 1])
})
