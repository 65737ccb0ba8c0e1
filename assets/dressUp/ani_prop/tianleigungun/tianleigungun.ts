/*
 * Gives the shared `thunder` effect to this prop, without settings of its own.
 */
import { thunder } from '../bursts'

export default thunder
