import { logger } from '../../framework/core/logger'
import { centredX, type VisiblePart } from '../../platform/base/geometry'
import { Component } from '../../platform/engine/component'
import type { Node } from '../../platform/engine/node'

/** Scales the node so that it covers its whole parent. */
function cover(node: Node, parent: Node): void {
  if (node.width > 0 && node.height > 0) node.setScale(Math.max(parent.width / node.width, parent.height / node.height))
}

/** Keeps its node in the middle of the parent. With `autoScale` the node also covers the whole parent. */
export class AdapterSize extends Component {
  autoScale = false
  /** The part of the node that must stay visible in a narrow parent. */
  keep: VisiblePart | undefined
  /** If this is set, the node takes the size of this other node. */
  VideoView: Node | null = null

  override start(): void {
    const { parent } = this.node
    if (!parent) {
      logger.warn('[AdapterSize] 父节点不存在')
      return
    }
    if (this.VideoView) this.node.setSize(this.VideoView.width, this.VideoView.height)
    parent.on('resized', this.adapt, this)
    this.adapt()
  }

  override onDestroy(): void {
    this.node.parent?.offAll(this)
  }

  adapt(): void {
    const { node } = this
    const { parent } = node
    if (!parent) return
    node.setPivot(0.5, 0.5, true)
    if (this.autoScale) cover(node, parent)
    const left = centredX(parent.width, node.width, node.scaleX, this.keep)
    node.setPosition(left + (node.width * node.scaleX) / 2, parent.height / 2)
  }
}

/** With `autoScale`, scales its node once, at the start, so that it covers the parent. */
export class BgAdapterSize extends Component {
  autoScale = false

  override start(): void {
    if (this.node.parent && this.autoScale) cover(this.node, this.node.parent)
  }
}
