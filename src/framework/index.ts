// Import this file once, when the app starts. It loads the framework's singletons, which then listen to the bus and set
// their fields in `laterSingletons`. After that, the modules of the singletons can be imported in any order.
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
