import type { World } from '../world'
import { beforeLogin, type Scenes } from './scene'

/** The player answers what he is asked until that screen lies on top. */
const upTo = (screen: string) =>
  beforeLogin(async (world: World) => {
    for (let tries = 0; world.screen.shown.at(-1) !== screen; tries++) {
      if (tries > 300) throw new Error(`${screen} never came`)
      await world.player.act()
      await world.run(100)
    }
  })

export default {
  consent: upTo('ToviComplianceComp'),
  agreement: upTo('ProtocolComp'),
  phone: upTo('ToviPhoneLoginComp'),
  code: upTo('ToviVerificationCodeComp'),
  page: (world) => world.logout(),
} satisfies Scenes
