import { scenery } from '../../../assets/kit/tokens'
import { ResServiceEvent } from '../../framework/core/enums'
import { mvc } from '../../net/core/mvc'
import { Node } from '../../platform/engine/node'
import { stage } from '../../platform/engine/stage'
import { AdapterSize } from './adapter-size'
import { showLandscape } from './landscape'
import { MainEntryComponet } from './main-entry-component'
import { MediaVideo } from './media-video'

/** Puts up what the app starts from. The screens follow by themselves. */
export function openLaunchScene(): MainEntryComponet {
  const background = new Node('bg')
  const video = new Node('video')
  video.visible = false
  for (const node of [background, video]) {
    node.touchable = false
    node.setSize(scenery.w, scenery.h)
    stage.root.addChild(node).addComponent(AdapterSize).autoScale = true
  }
  showLandscape(background, 'login')
  video.getComponent(AdapterSize)!.keep = scenery.moon.login
  const film = video.addComponent(MediaVideo)
  Object.assign(film, { render: video, source: 'kit/art/scene/launch.webm', loop: true, preparesAtStart: false })
  // It weighs more than the whole app, and would take the line from all that the player waits for.
  mvc.on(ResServiceEvent.ResPreLoadSuccessd, function afterHall({ moduleName }) {
    if (moduleName !== 'plaza') return
    mvc.off(ResServiceEvent.ResPreLoadSuccessd, afterHall)
    film.prepare()
  })
  return stage.root.addChild(new Node('main')).addComponent(MainEntryComponet)
}
