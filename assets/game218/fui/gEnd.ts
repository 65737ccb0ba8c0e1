import { uiPackage } from '../../kit'
import { result } from '../screens/result'

export default uiPackage('gEnd', { ...result })
