/**
 * The key of a session state, by which the hall learns that it must open the page for private rooms after a finished
 * one.
 */
export const BOX_CONTINUE_SETTING_KEY = 'box.continueSetting'
