/*
 * Builds this prop's effect with `splash`: the egg drawing and yellow drops.
 */
import { splash } from '../bursts'

export default splash('egg', '#F3B94A')
