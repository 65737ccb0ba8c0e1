/*
 * Swells three clouds, raises a moon before them and strikes the word onto the moon at 0.38
 * seconds, while suits fly out behind it all. The clouds keep rolling until 1.15 seconds, the
 * moment at which `gone` has faded everything that is left.
 */
import { color } from '../../../kit'
import { art, burst, effect, fadeIn, flash, gone, grow, light, shape, strike, word } from '../effects'

const CLOUD = 'game218/art/bomb-cloud.svg'
/**
 * The moon's middle. The big cloud and the word are placed from it, so that the three move
 * together.
 */
const MOON = -98

/**
 * The suits leave at 0.18 seconds, before the word lands, and are gone at 0.88.
 */
const suits = burst({ signs: '♥♣♦♠', count: 10, y: -50, oval: [190, 120], far: 130, at: 0.18, seconds: 0.7 })

export default effect(
  [
    light('light', -20, [800, 560]),
    suits.children,
    art('left', CLOUD, [-118, -32, 190, 190]),
    art('right', CLOUD, [118, -32, 190, 190]),
    art('cloud', CLOUD, [0, MOON - 4, 300, 300]),
    shape('moon', [0, MOON, 170, 170], { fill: 'radial-gradient(circle at 38% 30%,#FFF9E4,#F6E7C2 45%,#EBD29C)' }),
    word('word', 'bomb', 2, { y: MOON - 14, high: 70, ink: color.ink }),
  ],
  {
    zhadan: [
      flash('light', 0.1),
      grow('cloud', 0.1, 0.2, 0.4),
      grow('left', 0.15, 0.2, 0.3),
      grow('right', 0.15, 0.2, 0.3),
      // The clouds go on swelling and rolling, so that the picture never stands still.
      { target: 'cloud', at: 0.1, for: 1.05, from: { rotation: -8 }, to: { rotation: 4 } },
      {
        target: 'left',
        at: 0.15,
        for: 1,
        from: { x: -80, rotation: 10 },
        to: { x: -122, rotation: -14 },
        ease: 'quartOut',
      },
      {
        target: 'right',
        at: 0.15,
        for: 1,
        from: { x: 80, rotation: 30 },
        to: { x: 122, rotation: 54 },
        ease: 'quartOut',
      },
      fadeIn('moon', 0.14, 0.1),
      { target: 'moon', at: 0.14, for: 0.24, from: { y: MOON + 40, scale: 0.7 }, to: { y: MOON, scale: 1 } },
      strike('word', 0.38),
      suits.steps,
      gone(1.15, ['left', 'right', 'cloud', 'moon', 'word']),
    ],
  },
)
