/*
 * Drives MediaVideo with a fake decoder and the memory host's clock, so the tests decide when the
 * film is ready, ends or fails. The setup sends START_VIDEO before each test, and each test then
 * makes the decoder ready. The checks compare the decoder's state with the events that the
 * component reports.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mvc } from '../../net/core/mvc'
import { Emitter } from '../../platform/base/emitter'
import { Node } from '../../platform/engine/node'
import { stage } from '../../platform/engine/stage'
import { useVideoDecoders, type VideoDecoder } from '../../platform/engine/video'
import { host } from '../../platform/host/host'
import { installMemoryHost } from '../../platform/host/memory'
import { UIEvents } from '../common/ui-events'
import { EventType, MediaVideo } from './media-video'

class Projector extends Emitter implements VideoDecoder {
  currentTime = 0
  duration = 10
  width = 640
  height = 360
  bufferPercentage = 0
  volume = 1
  isRunning = false
  refuses = false

  setURL(): void {}
  prepare(): void {}
  stop(): void {}
  /**
   * `isRunning` changes during the call, but the promise settles later. So there is a moment in
   * which the decoder runs and its caller doesn't know it yet.
   */
  async play(): Promise<void> {
    if (this.refuses) throw new Error('not allowed')
    this.isRunning = true
  }
  pause(): void {
    this.isRunning = false
  }
  seek(seconds: number): void {
    this.currentTime = seconds
  }
  end(): void {
    // Leaves the position at 10, the film's duration, so a later `currentTime` of 0 proves that
    // the film was rewound.
    Object.assign(this, { isRunning: false, currentTime: this.duration })
    this.emit('completed')
  }
}

const { clock } = await installMemoryHost()
stage.start()

let projector: Projector
let video: MediaVideo
let heard: number[]

beforeEach(async () => {
  projector = new Projector()
  useVideoDecoders(() => projector)
  video = stage.root.addChild(new Node()).addComponent(MediaVideo)
  video.render = video.node
  heard = []
  // Added before START_VIDEO is sent, so that PREPARING is recorded too.
  video.videoPlayerEvent.push((_, type) => heard.push(type))
  await clock.run(50)
  mvc.send(UIEvents.START_VIDEO)
})
// The stage and the bus are shared by all tests, so each test removes its own node.
afterEach(() => video.node.dispose())

async function getReady(): Promise<void> {
  projector.emit('ready')
  await clock.run(0)
}

test('what was asked before the film is ready holds then; after its end it plays from the beginning', async () => {
  video.currentTime = 3
  // Before the decoder is ready, the film is muted and has neither a width nor a picture. The
  // position 3 and the volume 0.5 reach the decoder only after `getReady`.
  expect([video.isMuted(), video.width, video.node.visual]).toEqual([true, 0, null])
  video.setVolume(0.5)
  await getReady()
  expect(projector).toMatchObject({ isRunning: true, currentTime: 3, volume: 0.5 })
  projector.end()
  // Stopping a film that has already ended reports nothing more, so COMPLETED stays the last
  // event.
  video.stop()
  expect(heard).toEqual([EventType.PREPARING, EventType.READY, EventType.PLAYING, EventType.COMPLETED])
  video.play()
  expect(projector).toMatchObject({ isRunning: true, currentTime: 0 })
})

test('a loop goes on, rests in the background, and stays stopped when the hall came meanwhile', async () => {
  video.loop = true
  await getReady()
  projector.end()
  expect(projector).toMatchObject({ isRunning: true, currentTime: 0 })
  host.setShown(false)
  expect(projector.isRunning).toBe(false)
  host.setShown(true)
  expect(projector.isRunning).toBe(true)
  // The decoder hasn't yet confirmed that it plays.
  host.setShown(false)
  mvc.send(UIEvents.STOP_VIDEO)
  host.setShown(true)
  // Lets the pending `play` promise settle. Its late confirmation must not bring the stopped film
  // back.
  await clock.run(0)
  expect([projector.isRunning, video.isPlaying(), video.node.visible]).toEqual([false, false, false])
})

test('a refused start is only logged, and a broken film is never seen', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  projector.refuses = true
  await getReady()
  expect([video.isPlaying(), warn.mock.calls.length]).toEqual([false, 1])
  projector.emit('error')
  // After an error, even a new START_VIDEO must leave the node hidden.
  mvc.send(UIEvents.START_VIDEO)
  expect([video.node.visible, heard.at(-1)]).toEqual([false, EventType.ERROR])
})
