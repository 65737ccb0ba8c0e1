/*
 * Builds the table's two voice pieces: a button that turns from a join button into two mute
 * switches, and a small round sign that can pulse. Controllers decide what shows: `state` swaps
 * the join button for the switches, while `voice` and `microphone` each draw the stroke over their
 * own switch.
 */
import { box, color, component, icon, look, part, placed, radius } from '../../kit'
import { railButton } from './panels'

/**
 * The stroke in `muteSwitch` is placed for this side: 5 + 36 / 2 and 21 + 4 / 2 both give 23, the
 * middle of 46.
 */
const SIDE = 46

/** The button that mutes the earphone or the microphone. While that is muted, a red stroke crosses the button. */
const muteSwitch = (name: string, controller: string, sign: 'mic' | 'sound', words: string) => [
  box({ ...look.panel, w: SIDE, h: SIDE, radius: radius.tab }),
  part(name, railButton(SIDE, { icon: sign, name: words })),
  box({
    x: 5,
    y: 21,
    w: 36,
    h: 4,
    radius: 2,
    fill: color.dot,
    rotation: 45,
    pivot: [0.5, 0.5],
    pages: { [controller]: ['muted'] },
  }),
]

/**
 * The earphone's switch lies 62 pixels above the microphone's, a gap of 16, and so outside the
 * component's own 46 by 46 pixels.
 */
export const voice = {
  MicComp: component(SIDE, SIDE, {
    controllers: { state: ['out', 'joined'], voice: ['muted', 'open'], microphone: ['muted', 'open'] },
    children: [
      part('btn_Join', railButton(SIDE, { icon: 'mic', name: '加入语音' }), { pages: { state: ['out'] } }),
      placed({ pages: { state: ['joined'] } }, [
        placed({ y: -62 }, muteSwitch('btn_Voice', 'voice', 'sound', '听筒')),
        muteSwitch('btn_Microphone', 'microphone', 'mic', '麦克风'),
      ]),
    ],
  }),

  VoiceComp: component(32, 32, {
    children: [
      box({ w: 32, h: 32, radius: radius.pill, fill: look.toast.fill, shadow: '0 0 0 2px #150F0D' }),
      icon('sound', { name: 'sign', x: 5, y: 5, size: 22, color: color.felt }),
    ],
    transitions: {
      t0: { steps: [{ target: 'sign', for: 0.4, from: { alpha: 1 }, to: { alpha: 0.3 }, repeat: 1, yoyo: true }] },
    },
  }),
}
