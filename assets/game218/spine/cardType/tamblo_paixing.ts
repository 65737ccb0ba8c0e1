import type { StepDef } from '../../../../src/platform/ui/package'
import { BELOW, cloud, effect, fadeIn, flash, gone, grow, light, strike, word } from '../effects'

const y = BELOW + 3

/** For straights, pairs and full houses: the word slides in, as the cards do. */
const run = (name: string): StepDef[] => [
  ...grow('cloud', 0.16, 0.22, 0.6),
  fadeIn(name, 0.22, 0.1),
  { target: name, at: 0.22, for: 0.2, from: { x: -40 }, to: { x: 0 }, ease: 'quartOut' },
  ...gone(0.96, ['cloud', name]),
]

/** For a "steel plate", two triples of neighbouring ranks: the word falls so hard that the cloud gives way. */
const weight = (name: string): StepDef[] => [
  ...grow('cloud', 0.14, 0.2, 0.6),
  ...strike(name, 0.36),
  { target: 'cloud', at: 0.36, for: 0.2, from: { scaleY: 0.84 }, to: { scaleY: 1 }, ease: 'backOut' },
  ...flash('light', 0.36, 0.5),
  ...gone(1, ['cloud', name]),
]

export default effect(
  [
    light('light', 40, [440, 200]),
    cloud('cloud', BELOW),
    word('straight', 'straight', 2, { y }),
    word('pairs', 'pairs', 2, { y }),
    word('fullHouse', 'full-house', 3, { y }),
    word('steelPlate', 'steel-plate', 2, { y }),
  ],
  { shunzi: run('straight'), liandui: run('pairs'), sandaier: run('fullHouse'), gangban: weight('steelPlate') },
)
