/*
 * Joins the sounds listed in the JSON table and the toast message into one package.
 */
import { soundItems, toast, uiPackage } from '../../kit'
import sounds from '../sounds.json'

export default uiPackage('base', { ...soundItems(sounds), ToastComp: toast() })
