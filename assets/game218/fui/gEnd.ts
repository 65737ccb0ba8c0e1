/*
 * Merges the result screen and the box standings into the package `gEnd`.
 */
import { uiPackage } from '../../kit'
import { boxStandings } from '../screens/box'
import { result } from '../screens/result'

export default uiPackage('gEnd', { ...result, ...boxStandings })
