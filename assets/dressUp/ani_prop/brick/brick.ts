/*
 * Builds this prop's effect with `splash`: the brick drawing and reddish-brown drops.
 */
import { splash } from '../bursts'

export default splash('brick', '#C9543B')
