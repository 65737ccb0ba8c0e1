import { type HandRecording, recordingOf } from '../../server/table/recording'
import type { ReplayMainScene } from '../../src/game218/replay/replay-main-scene'
import type { World } from './world'

const NAMES = ['月下听竹', '一叶知秋', '江上清风', '山间小满']

/** Adds a hand to the back end's recordings, as one that the player has played on chair 0. Returns its key. */
export function addRecording(world: World, recording: HandRecording): string {
  const players = recording.players.map((player, chair) => {
    return { ...player, name: NAMES[chair]!, userId: chair === 0 ? world.user.id : player.userId }
  })
  world.server.backend.recordings.add(recordingOf({ ...recording, players }))
  return recording.key
}

export async function openList(world: World): Promise<void> {
  await world.screen.press('Replay')
  await world.clock.until(() => !!world.screen.find('btn_Input') && !world.screen.find('spinner'))
}

export async function search(world: World, code: string): Promise<void> {
  const { screen } = world
  if (!screen.find('btn_Input')) await openList(world)
  if (!screen.find('btn_Ok')) await screen.press('btn_Input')
  await screen.type('textInput_Id', code)
  await screen.press('btn_Ok')
}

export async function openedReplay({ clock, screen }: World): Promise<ReplayMainScene> {
  await clock.until(() => screen.shown.at(-1) === 'ReplayMainScene')
  return screen.top as ReplayMainScene
}

/** Opens a recording by its code, and pauses it at its first step. */
export async function openReplay(world: World, recording: HandRecording): Promise<ReplayMainScene> {
  await search(world, `${addRecording(world, recording)}_${world.user.id}`)
  const scene = await openedReplay(world)
  await world.screen.press('btn_playOrPause')
  await world.run(500)
  return scene
}
