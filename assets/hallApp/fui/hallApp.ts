/*
 * Merges the tables of three screen modules into one package named hallApp.
 */
import { uiPackage } from '../../kit'
import { boxEntry } from '../screens/box'
import { main } from '../screens/main'
import { rooms } from '../screens/rooms'

export default uiPackage('hallApp', {
  ...main,
  ...rooms,
  ...boxEntry,
})
