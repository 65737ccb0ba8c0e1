import { UiObject } from './object'

/** An invisible object. The siblings whose `group` is this object move, appear and are hidden together with it. */
export class UiGroup extends UiObject {}
