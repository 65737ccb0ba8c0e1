/*
 * Gives the shared `explosion` effect to this prop, without settings of its own.
 */
import { explosion } from '../bursts'

export default explosion
