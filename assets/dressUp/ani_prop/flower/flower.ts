/*
 * Builds this prop's effect with `gift`, passing two signs and a count of five.
 */
import { gift } from '../bursts'

export default gift('flowers', '♥♦', 5)
