import { buttonFace, component, part, uiPackage } from '../../kit'
import { reliefButton, reliefWindow } from '../relief-window'

const { x, y, w, h } = reliefButton

const face = (page: string, def: ReturnType<typeof buttonFace>) =>
  def.children.map((child) => ({ ...child, pages: { ...child.pages, type: [page] } }))

const video = buttonFace('看视频领取', { w, h, icon: 'play', names: { title: 'title_video' } })

/** The button for the free coins. On the page "0" of "type" they cost nothing, on "1" the player must watch a video. */
const claim = component(w, h, {
  as: 'button',
  controllers: { ...video.controllers, type: ['0', '1'] },
  children: [face('0', buttonFace('免费领取', { w, h })), face('1', video)],
})

export default uiPackage('miniRelief', { Main: reliefWindow(part('relife_buy', claim, { x, y })) })
