import { UiObject } from './object'

/** An invisible object that moves, shows and hides several of its siblings together: those whose `group` it is. */
export class UiGroup extends UiObject {}
