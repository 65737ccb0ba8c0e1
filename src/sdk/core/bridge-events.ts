/*
 * Holds the names under which the SDK and the app talk over the event bus, and ties names to the
 * types of their payloads. The constants exist at run time; the rest is types. The module imports
 * its own exports as a type, so that a new constant joins the bus's type without a second list to
 * maintain. `Payloads` adds the shape of the data for names that carry some.
 */
import type { EventsOf } from '../../net/core/mvc'
import type * as names from './bridge-events'
import type { UserRecord } from './sdk-types'

/** Names of the SDK's events on the bus. The app also listens to some events that the SDK never sends. */
export const BRIDGE_EVENT_PLATFORM_NETCHANGE = 'bridge_event_platformNetChange'
export const BRIDGE_EVENT_AUTHLOGIN_START = 'bridge_event_ptmAuthLoginStart'
export const BRIDGE_EVENT_PLATFORM_LOGIN_SKIP = 'bridge_event_platformLoginSkip'
export const BRIDGE_EVENT_PLATFORM_LOGOUT_SUCCESS = 'bridge_event_platformLogoutSuccess'
export const BRIDGE_EVENT_PLATFORM_LOGIN_FAIL = 'bridge_event_platformLoginFail'
export const BRIDGE_EVENT_GET_USER_INFO_FAIL = 'bridge_event_ptmGetUserInfoFail'
export const BRIDGE_EVENT_PLATFORM_AUTH_ERROR = 'bridge_event_ptmAuthError'
export const BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS = 'bridge_event_verifyLoginSuccess'
export const BRIDGE_EVENT_VERIFY_LOGIN_FAIL = 'bridge_event_verifyLoginFail'
export const BRIDGE_EVENT_PLATFORM_ON_SHOW = 'bridge_event_platformOnShow'
export const BRIDGE_EVENT_PLATFORM_ON_HIDE = 'bridge_event_platformOnHide'
export const BRIDGE_EVENT_PLATFORM_AUDIO_INTERRUPTION_END = 'bridge_event_platformAudioInterruptionEnd'
export const BRIDGE_EVENT_PLATFORM_VIDEO_ERROR = 'bridge_event_platformVideoError'
/** In spite of its name, this event says that a video ad has granted its reward. */
export const BRIDGE_EVENT_PLATFORM_VIDEO_LOAD = 'bridge_event_platformVideoLoad'
/**
 * Sent when a reward video is closed, whether or not it ran to its end. The reward has its own
 * event.
 */
export const BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE = 'bridge_event_platformVideoClose'
export const BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD = 'bridge_event_platformVideoPreLoad'
/**
 * Sent for a failed preload of any ad type, although a successful preload is announced for reward
 * videos alone.
 */
export const BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR = 'bridge_event_platformVideoPreLoadError'
/**
 * Carries the faults of ads that aren't reward videos, and also the closing of a banner, an
 * interstitial or a splash ad. `code` tells which it was.
 */
export const BRIDGE_EVENT_PLATFORM_BANNER_ERROR = 'bridge_event_platformBnrError'
export const BRIDGE_EVENT_PLATFORM_BANNER_LOAD = 'bridge_event_platformBnrLoad'
export const BRIDGE_EVENT_JOIN_VOICE_ROOM_SUCCESS = 'bridge_event_joinVoiceRoomSuccess'
export const BRIDGE_EVENT_JOIN_VOICE_ROOM_FAIL = 'bridge_event_joinVoiceRoomFail'
export const BRIDGE_EVENT_AUTH_MIC_FAIL = 'bridge_event_authMicFail'
export const BRIDGE_EVENT_VOIP_CHAT_SPEAKERS_CHANGED = 'bridge_event_voIPChatSpeakersChanged'
/**
 * The value doesn't resemble the constant's name, so a search for one won't find the other.
 */
export const BRIDGE_EVENT_SYNC_USER_INFO_SUCCESS = 'bridge_event_ptm_01_00'
export const BRIDGE_EVENT_GET_USER_INFO_SUCCESS = 'bridge_event_ptm_02_00'
export const BRIDGE_EVENT_PLATFORM_INIT_SUCCESS = 'bridge_event_platformInitSuccess'
export const BRIDGE_EVENT_PLATFORM_INIT_FAIL = 'bridge_event_platformInitFail'
export const BRIDGE_EVENT_APP_CONTENT_INIT_SUCCESS = 'bridge_event_appContentInitSuccess'
export const BRIDGE_EVENT_APP_CONTENT_INIT_FAIL = 'bridge_event_appContentInitFail'

/** Not events of the bus, but messages to the native app, which answers under the same name. */
export const BRIDGE_EVENT_GET_APP_CONFIG = 'tovi_get_app_config'
export const BRIDGE_EVENT_GET_BATTERY_INFO = 'tovi_get_battery_info'

interface AdEnd {
  code: number
  message?: string
}

interface Payloads {
  [BRIDGE_EVENT_PLATFORM_NETCHANGE]: { isConnected?: boolean } | undefined
  [BRIDGE_EVENT_VERIFY_LOGIN_SUCCESS]: Partial<UserRecord>
  [BRIDGE_EVENT_VERIFY_LOGIN_FAIL]: string | undefined
  [BRIDGE_EVENT_PLATFORM_VIDEO_ERROR]: AdEnd
  [BRIDGE_EVENT_PLATFORM_VIDEO_CLOSE]: AdEnd
  [BRIDGE_EVENT_PLATFORM_VIDEO_PRELOAD_ERROR]: AdEnd
  [BRIDGE_EVENT_PLATFORM_BANNER_ERROR]: AdEnd
  /**
   * Of no fixed type, so a listener must check what it got before using it.
   */
  [BRIDGE_EVENT_PLATFORM_INIT_FAIL]: unknown
  [BRIDGE_EVENT_JOIN_VOICE_ROOM_FAIL]: { code: number; message?: string }
  [BRIDGE_EVENT_VOIP_CHAT_SPEAKERS_CHANGED]: { openIdList?: string[] } | undefined
}

/**
 * Adds to the interface inside the bus's module by declaration merging. The path must lead to that
 * same module, or the names would not reach its types. The union covers all constants exported
 * here, including the two messages to the native app.
 */
declare module '../../net/core/mvc' {
  interface BusEvents extends EventsOf<(typeof names)[keyof typeof names], Payloads> {}
}
