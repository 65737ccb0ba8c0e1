/**
 * A key of the session state. If this key is set when the player leaves a private room, the hall opens on its page for
 * private rooms.
 */
export const BOX_CONTINUE_SETTING_KEY = 'box.continueSetting'
