/*
 * Stops the way into the game at a chosen screen, or opens another window over the phone login.
 * Most scenes run before the login and let the simulated player answer whatever comes first; the
 * last one starts from a player inside and logs him out.
 */
import { ToviUI } from '../../src/sdk/account/tovi-ui'
import { updateScreens } from '../../src/sdk/update/screens'
import type { World } from '../support/world'
import { beforeLogin, type Scene, type Scenes } from './scene'

/** Answers what the player is asked until `screen` lies on top. Then runs `then`. */
const upTo = (screen: string, then?: Scene) =>
  beforeLogin(async (world: World) => {
    // The top screen is checked before each answer, so the wanted one is left unanswered. After
    // 301 answers, about 30 seconds on the world's clock, the scene fails by name instead of
    // looping on.
    for (let tries = 0; world.screen.shown.at(-1) !== screen; tries++) {
      if (tries > 300) throw new Error(`${screen} never came`)
      await world.player.act()
      await world.run(100)
    }
    await then?.(world)
  })

const overPhone = (open: Scene) => upTo('ToviPhoneLoginComp', open)
const nothing = () => {}

export default {
  consent: upTo('ToviComplianceComp'),
  agreement: upTo('ProtocolComp'),
  phone: upTo('ToviPhoneLoginComp'),
  code: upTo('ToviVerificationCodeComp'),
  refused: upTo('ToviComplianceComp', ({ screen }) => screen.press('disagree_btn')),
  password: overPhone(ToviUI.showAccountLogin),
  noGuests: overPhone(ToviUI.showTrialPrompt),
  realName: overPhone(() => ToviUI.showRealName(nothing)),
  beingDeleted: overPhone(() => ToviUI.showFriendlyReminder({ onContinueLogin: nothing, onSwitchAccount: nothing })),
  webPage: overPhone(() => ToviUI.showWebScene({ url: '/pages/customer-service.html' })),
  webAgreement: overPhone(() => ToviUI.showWebBox({ url: '/pages/user-agreement.html' })),
  update: overPhone(() =>
    updateScreens.UpdateInfoComp.mountToRoot({
      detail: '1. 新增八红桃玩法\n2. 对局回放可以分享给好友\n3. 修复已知问题',
    }),
  ),
  download: overPhone(async () => {
    // The progress can be set only once the window is mounted, hence the await.
    const screen = await updateScreens.AppDownloaderComp.mountToRoot({})
    screen.updateProgress({ percentage: 62, downloaded: 52e6, total: 84e6 })
  }),
  page: (world) => world.logout(),
} satisfies Scenes
