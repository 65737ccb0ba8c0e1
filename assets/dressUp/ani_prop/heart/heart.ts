/*
 * Builds this prop's effect with `gift`, raising the count of hearts to seven.
 */
import { gift } from '../bursts'

export default gift('heart', '♥', 7)
