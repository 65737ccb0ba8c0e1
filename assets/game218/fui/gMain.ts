import { uiPackage } from '../../kit'
import { menu } from '../screens/menu'
import { panels } from '../screens/panels'
import { play } from '../screens/play'
import { start } from '../screens/start'
import { table } from '../screens/table'
import { tribute } from '../screens/tribute'

export default uiPackage('gMain', { ...table, ...start, ...menu, ...play, ...tribute, ...panels }, { id: '3ycrwleq' })
