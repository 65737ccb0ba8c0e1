import { type PlayerCall, type Routes, textOf, wholeOf } from './call'
import { CODE, Refusal } from './refusal'

/** The path for downloads of recordings. In an address, the text from `Recordings.link` follows this path. */
export const RECORDING = '/oss/recording/'

const LONGEST_KEY = 128
const LONGEST_VALUE = 4096
const MOST_KEYS = 100

/** Throws when a player asks for the storage of another. */
function refuseForeign({ account, query }: PlayerCall): void {
  if (query.target && Number(query.target) !== account.user.id) throw new Refusal(CODE.refused, '没有权限')
}

/** Routes of a player's cloud storage, and of the recordings of his games. */
export const recordRoutes: Routes<PlayerCall> = {
  'GET /game/cloud/storage/user/{keys}': (call) => {
    refuseForeign(call)
    const { storage } = call.account.goods
    const keys = new Set((call.path.keys ?? '').split(','))
    return [...keys].flatMap((data_key) => {
      const data_value = storage.get(data_key)
      return data_value === undefined ? [] : [{ data_key, data_value }]
    })
  },
  'POST /game/cloud/storage/user/{key}': (call) => {
    refuseForeign(call)
    const value = textOf(call.body.data_value)
    const { storage } = call.account.goods
    const { key = '' } = call.path
    if (key.length > LONGEST_KEY || value.length > LONGEST_VALUE) throw new Refusal(CODE.badRequest, '数据过长')
    if (!storage.has(key) && storage.size >= MOST_KEYS) throw new Refusal(CODE.refused, '存储空间已满')
    storage.set(key, value)
    return {}
  },
  'GET /game/{id}/box/roomlogs': ({ world, account, path }) => ({
    logs: world.recordings.boxesFor(account.user.id, wholeOf(path.id)),
  }),
  'GET /game/gamelog': ({ world, account, query }) =>
    world.recordings.listFor(account.user.id, wholeOf(query.game_id), query.date),
  'GET /oss/file/download/token': ({ world, query }) => {
    const link = world.recordings.link(query.file_id ?? '')
    if (!link) throw new Refusal(CODE.notFound, '暂无回放数据！')
    return { download_token: { private_download_url: `http://${world.host}${RECORDING}${link}` } }
  },
}
