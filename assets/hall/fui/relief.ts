/*
 * Publishes the shared relief window with its default claim button.
 */
import { uiPackage } from '../../kit'
import { reliefWindow } from '../relief-window'

export default uiPackage('relief', { Main: reliefWindow() })
