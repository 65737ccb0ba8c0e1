/*
 * Publishes the windows from the box screens as the package `gBox`.
 */
import { uiPackage } from '../../kit'
import { boxWindows } from '../screens/box'

export default uiPackage('gBox', boxWindows)
