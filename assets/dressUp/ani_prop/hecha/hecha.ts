/*
 * Builds this prop's effect with `gift`, whose defaults supply three hearts.
 */
import { gift } from '../bursts'

export default gift('tea')
