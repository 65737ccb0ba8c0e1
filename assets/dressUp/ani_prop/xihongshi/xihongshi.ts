/*
 * Builds this prop's effect with `splash`: the tomato drawing and red drops.
 */
import { splash } from '../bursts'

export default splash('tomato', '#D63A2A')
