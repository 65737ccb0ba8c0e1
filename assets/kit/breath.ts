import type { StepDef } from '../../src/platform/ui/package'
import { motion } from './tokens'

/** A step of an endless animation in the hall: the picture rests, then grows a little and shrinks again. */
export const breath = (target: string, scale: number): StepDef => ({
  target,
  at: motion.rest,
  for: motion.stir / 2,
  to: { scale },
  ease: 'sineInOut',
  repeat: 1,
  yoyo: true,
})
