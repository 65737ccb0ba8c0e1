/*
 * Builds the `gMain` package from the component maps of eleven screen modules, merged into one
 * object. The spreads run in order, so if two modules share a key, the later one wins.
 */
import { uiPackage } from '../../kit'
import { boxTable } from '../screens/box'
import { menu } from '../screens/menu'
import { panels } from '../screens/panels'
import { play } from '../screens/play'
import { props } from '../screens/props'
import { replay } from '../screens/replay'
import { start } from '../screens/start'
import { table } from '../screens/table'
import { tribute } from '../screens/tribute'
import { userInfo } from '../screens/user-info'
import { voice } from '../screens/voice'

export default uiPackage(
  'gMain',
  {
    ...table,
    ...start,
    ...menu,
    ...play,
    ...tribute,
    ...panels,
    ...replay,
    ...boxTable,
    ...props,
    ...userInfo,
    ...voice,
  },
  { id: '3ycrwleq' },
)
