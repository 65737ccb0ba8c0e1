import { UiObject } from './object'

/** Has no looks: it is there for its members, which are its siblings, to move and hide with it. */
export class UiGroup extends UiObject {}
