/*
 * Shows the mini build from its first loading page to the hall and the team page. The scenes are
 * built in layers: `mini` switches the build before login, `inHall` also logs in and passes the
 * guide, and `withMate` also opens a team. Each layer awaits the one below before it runs its own
 * scene.
 */
import { mySelf } from '../../src/framework/managers/my-self'
import { ResLoadingComp } from '../../src/shell/loading/res-loading-comp'
import type { World } from '../support/world'
import { beforeLogin, type Scene, type Scenes } from './scene'

const mini = (scene: Scene) =>
  beforeLogin(async (world) => {
    // The build must be chosen before anything else runs, which is why `mini` marks its scenes to
    // begin before login.
    await world.useMiniBuild()
    return scene(world)
  })

async function toGuide(world: World): Promise<void> {
  await world.login()
  await world.run(1000)
  await world.player.reach('hall')
  await world.run(500)
}

const inHall = (scene: Scene) =>
  mini(async (world) => {
    await toGuide(world)
    // Goes into the first game and back, so that the scene begins in the hall with the guide
    // behind it.
    for (const name of ['btn_game_1', 'btn_return']) await world.screen.press(name)
    await world.run(500)
    return scene(world)
  })

/** Shows a team of two. A page runs the app of one player only, so his mate is just written into the team. */
const withMate = (isCaptain: boolean) =>
  inHall(async (world) => {
    await world.screen.press('btn_game_21')
    await world.settle()
    const mate = mySelf.team!.getTeamUser(mySelf.UID + 1)
    Object.assign(mate, { nickname: '江上清风山间明月', faceId: 3, happyBean: 862000 })
    // Without this call the captain stays as the team has it, which is the case for
    // `withMate(true)`.
    if (!isCaptain) mySelf.team!.setCaptainId(mate.getId())
    // Sent after the mate's fields are written, since those writes go straight into the object.
    world.app.mvc.send(world.app.EVT.TeamInfoUpdate, null)
  })

export default {
  loading: mini(async (world) => {
    await world.clock.until(() => !!world.screen.find('agree_btn'))
    // Set only once the agreement button is there, so that the opening page itself comes up
    // without it.
    world.trouble = () => 1000
    await world.screen.press('agree_btn')
    await world.clock.until(() => world.screen.shown.includes('LoadingMiniComp'))
  }),
  consent: mini((world) => world.login()),
  agreement: mini(async (world) => {
    await world.login()
    await world.run(1000)
    await world.screen.press('user_agreement_btn')
  }),
  slowRoom: inHall(async (world) => {
    ResLoadingComp.showRoomWait()
    await world.run(8000)
  }),
  guide: mini(toGuide),
  hall: inHall(() => {}),
  team: inHall((world) => world.screen.press('btn_game_21')),
  captain: withMate(true),
  teammate: withMate(false),
  relief: inHall(async (world) => {
    world.user.change({ beans: 100 })
    await world.settle()
    world.app.AppEmbedModule.instance.showRelief({})
  }),
} satisfies Scenes
