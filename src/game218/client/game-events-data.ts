/** The hall reads the session state of this name to open the private rooms again after a finished one. */
export const BOX_CONTINUE_SETTING_KEY = 'box.continueSetting'
