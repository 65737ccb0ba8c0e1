import { opcodes as op } from '../global-def'
import { readSceneHead } from '../scene'
import { readHandEnd } from '../settlement'
import { doublingReaders } from './doubling'
import { extraReaders } from './extras'
import type { Readers } from './fields'
import { handReaders } from './hand'
import { playReaders } from './play'
import { tributeReaders } from './tribute'

/** The readers of all messages of the game server, by sub-opcode. */
export const readers: Readers = {
  ...handReaders,
  ...tributeReaders,
  ...playReaders,
  ...doublingReaders,
  ...extraReaders,
  [op.SUB_S_SCENE_HEAD]: readSceneHead,
  [op.SUB_S_GAME_END]: readHandEnd,
}
