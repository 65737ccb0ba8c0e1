import { button, component, currencies, iconButton, loader, part, radius, screen, stretched, text, type } from '../kit'

/** The pieces that show what a player wears. */

/** The portrait is 90 pixels wide. The frame that a player wears reaches beyond it. */
export const headPieces = {
  HeadFrameComp: component(90, 90, {
    pivot: [0.5, 0.5],
    children: loader('loader_item', { x: -19, y: -19, w: 128, h: 128, pivot: [0.5, 0.5], touchable: false }),
  }),
  SelfHeadComp: component(90, 90, {
    children: [
      loader('face', { w: 90, h: 90, radius: radius.button + 4, fit: 'cover', touchable: false }),
      part('frame', 'ui://common/HeadFrameComp', { touchable: false }),
    ],
  }),
}

/** The player's own portrait with his frame, `size` pixels wide. */
export const selfHead = (name: string, x: number, y: number, size: number) =>
  part(name, 'ui://common/SelfHeadComp', { x, y, scale: size / 90, touchable: false })

/** The place for a table scene, as large as the screen. */
export const sceneHolder = part('effect', component(screen.w, screen.h), { touchable: false, relations: stretched })

const arrow = { kind: 'quiet', size: 68, y: 350 } as const

export const shopScenePreview = component(screen.w, screen.h, {
  opaque: true,
  children: [
    sceneHolder,
    iconButton('btn_left', 'back', {
      ...arrow,
      x: 20,
      button: { label: '上一个' },
      relations: [{ sides: ['middle-middle'] }],
    }),
    iconButton('btn_right', 'next', {
      ...arrow,
      x: 1276,
      button: { label: '下一个' },
      relations: [{ sides: ['right-right', 'middle-middle'] }],
    }),
    text('txt_name', {
      x: 382,
      y: 584,
      w: 600,
      h: 60,
      size: type.main,
      bold: true,
      align: 'center',
      relations: [{ sides: ['center-center', 'bottom-bottom'] }],
    }),
    button('btn_buy', '', {
      x: 552,
      y: 656,
      w: 260,
      h: 72,
      icon: currencies.z,
      relations: [{ sides: ['center-center', 'bottom-bottom'] }],
    }),
  ],
})
