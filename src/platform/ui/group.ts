import { UiObject } from './object'

/** An invisible object. Its members, which are siblings of it, move, appear and are hidden with it. */
export class UiGroup extends UiObject {}
