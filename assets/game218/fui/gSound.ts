/*
 * Builds the `gSound` package from the entries of `sounds.json`.
 */
import { soundItems, uiPackage } from '../../kit'
import sounds from '../sounds.json'

export default uiPackage('gSound', soundItems(sounds))
