import { Node } from '../../platform/engine/node'
import { stage } from '../../platform/engine/stage'
import { AdapterSize } from './adapter-size'
import { LANDSCAPE, landscape } from './landscape'
import { MainEntryComponet } from './main-entry-component'
import { MediaVideo } from './media-video'

/** Puts up what the app starts from. The screens follow by themselves. */
export function openLaunchScene(): MainEntryComponet {
  const background = new Node('bg')
  background.visual = landscape('login')
  const video = new Node('video')
  video.visible = false
  for (const node of [background, video]) {
    node.touchable = false
    node.setSize(LANDSCAPE.width, LANDSCAPE.height)
    stage.root.addChild(node).addComponent(AdapterSize).autoScale = true
  }
  video.addComponent(MediaVideo).render = video
  return stage.root.addChild(new Node('main')).addComponent(MainEntryComponet)
}
