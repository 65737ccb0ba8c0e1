/** The key of the session state by which a finished private room makes the hall open its page for private rooms. */
export const BOX_CONTINUE_SETTING_KEY = 'box.continueSetting'
