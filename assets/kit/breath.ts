import type { StepDef } from '../../src/platform/ui/package'
import { motion } from './tokens'

/** The one step of a loop in the hall: a picture grows a little now and then. */
export const breath = (target: string, scale: number): StepDef => ({
  ...{ target, at: motion.rest, for: motion.stir / 2 },
  ...{ to: { scale }, ease: 'sineInOut', repeat: 1, yoyo: true },
})
