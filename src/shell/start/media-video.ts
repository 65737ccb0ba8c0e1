import { mvc } from '../../net/core/mvc'
import { Component } from '../../platform/engine/component'
import type { Node } from '../../platform/engine/node'
import { VideoDecoder } from '../../platform/engine/video'
import { UIEvents } from '../common/ui-events'

/**
 * The video behind the loading screen. It shows once the host's decoder is ready; a page has none that hands out
 * pictures, so there the background of the scene stays in sight.
 */
export class MediaVideo extends Component {
  source = ''
  loop = false
  muted = true
  /** What the pictures are drawn on. */
  render: Node | null = null

  private readonly decoder = new VideoDecoder()
  private isReady = false
  private isWanted = false

  override start(): void {
    this.decoder.on('ready', () => {
      this.isReady = true
      this.show()
    })
    this.decoder.on('completed', () => (this.loop ? this.decoder.play() : this.stopVideo()))
    this.decoder.on('error', () => this.stopVideo())
    this.decoder.volume = this.muted ? 0 : 1
    this.decoder.setURL(this.source, false)
    this.decoder.prepare()
    mvc.on(UIEvents.START_VIDEO, this.startVideo, this)
    mvc.on(UIEvents.STOP_VIDEO, this.stopVideo, this)
  }

  override onDestroy(): void {
    mvc.offAll(this)
    this.decoder.clear()
    this.decoder.stop()
  }

  get isPlaying(): boolean {
    return this.isReady && this.isWanted
  }

  startVideo(): void {
    this.isWanted = true
    this.show()
  }

  stopVideo(): void {
    this.isWanted = false
    this.show()
  }

  private show(): void {
    if (this.render) this.render.visible = this.isPlaying
    if (this.isPlaying) this.decoder.play()
    else this.decoder.stop()
  }
}
