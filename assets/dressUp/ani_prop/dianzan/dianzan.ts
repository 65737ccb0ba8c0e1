/*
 * Builds this prop's effect with `gift`, using nine diamond signs instead of the default three
 * hearts.
 */
import { gift } from '../bursts'

export default gift('like-more', '♦', 9)
