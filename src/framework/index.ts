// The framework's singletons hear the bus as soon as they are loaded, and some fill their place in `late`. Load this
// once at the start; after that their own files can be imported in any order.
import './core/server-time'
import './session/reconnect-waiting'
import './session/plaza-ctrl'
import './session/room-ctrl'
import './managers/config-mgr'
import './managers/my-self'
import './managers/quest-mgr'
import './managers/mail-mgr'
import './managers/month-card-mgr'
import './managers/audio'
import './states/app'
import './states/logic'
