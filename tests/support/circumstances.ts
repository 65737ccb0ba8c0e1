/*
 * Holds a table of named conditions, each a function that changes the evening it is given. What is
 * needed from the start is changed at once; what should recur or come by surprise is pushed to
 * beforeMoves and drawn by lot there. The hooks keep using the same world, ledger, operator and
 * accounts for the whole evening. One entry is asynchronous, so a caller must await the result
 * before the first move.
 */
import { activity } from '../../assets/config/activities.json'
import type { Account } from '../../server/accounts'
import { card, item } from '../../server/content/grant'
import { ITEM } from '../../server/content/items'
import { levelOf } from '../../server/content/vip'
import { give } from '../../server/http/gifts'
import { recordingOf } from '../../server/table/recording'
import { recordHands } from '../../server/table/test-recordings'
import { u8 } from '../../src/net/core/byte-archive'
import { mfc } from '../../src/net/core/wire'
import { gDef } from '../../src/net/defs/g-def'
import { lmb_opcodes as lmb } from '../../src/net/defs/lmb-opcodes'
import type { Ledger } from './ledger'
import { Mate } from './mate'
import { type Operator, PAY_BY } from './operator'
import { groupRooms } from './room-groups'
import type { World } from './world'

interface Setting {
  world: World
  ledger: Ledger
  operator: Operator
  accounts: Account[]
  /**
   * Gives a number from 0 up to but not including 1, so chance() < 0.3 holds in about three of ten
   * draws.
   */
  chance: () => number
  /** Functions that are called before each move of the restless player. */
  beforeMoves: (() => void)[]
}

const OLD_WEEK_CARD = 92005
/** Coins that are just enough for the rooms in which a pass tops the player up. */
const TIGHT_PURSE = 11_000

/**
 * What makes some evenings special: the operator's ways, the player's past, other people. Some screens can only be seen
 * with them.
 */
export const circumstances: Record<string, (setting: Setting) => unknown> = {
  'no real name yet'({ accounts }) {
    for (const account of accounts) account.isVerified = false
  },

  'a high VIP'({ world, accounts }) {
    // The clock counts milliseconds but the expiry is in seconds: 30 * 86400 puts it 30 days
    // ahead.
    const [point, expiry] = [300_000, world.clock.now() / 1000 + 30 * 86400]
    for (const { user } of accounts) user.changeVip({ point, level: levelOf(point), expiry })
  },

  'a month card of old'({ world, accounts, chance }) {
    for (const account of accounts) give(account, [card(OLD_WEEK_CARD)], world.clock.now(), chance)
  },

  'a pass and a tight purse'({ world, ledger, accounts, chance, beforeMoves }) {
    for (const account of accounts) give(account, [item(ITEM.dayPass)], world.clock.now(), chance)
    beforeMoves.push(() => {
      for (const account of accounts) {
        // An account whose purse is already tight is passed over without a draw; any other is
        // topped up or cut down in about 30% of the moves.
        if (account.user.profile.beans === TIGHT_PURSE || chance() > 0.3) continue
        // The order matters: the audit still sees the old balance, and the ledger is opened again
        // with the new one, so this change falls between the two.
        ledger.audit()
        account.user.change({ beans: TIGHT_PURSE })
        ledger.open(account)
      }
    })
  },

  'a hand to watch again'({ world, accounts }) {
    const { recording } = recordHands('classic', 1, world.seed)[0]!
    // Seats the evening's accounts in the recorded hand. With two accounts, chairs 0 and 1 get
    // their ids and chair 2 falls back to its own number, 2.
    const players = recording.players.map((each, chair) => ({ ...each, userId: accounts[chair]?.user.id ?? chair }))
    world.server.backend.recordings.add(recordingOf({ ...recording, players }))
  },

  'a pay page that never reports'({ operator }) {
    operator.reports = false
  },

  'payment by link and at an aggregator'({ operator, ledger, chance, beforeMoves }) {
    operator.reports = false
    beforeMoves.push(() => {
      operator.payCode = chance() < 0.6 ? PAY_BY.link : PAY_BY.aggregator
      // A link is paid some time later, when another player may be logged in, and some links are never paid.
      const link = chance() < 0.15 && operator.links.shift()
      // A drawn link has left the list whether it is paid or not. About 12% of the moves pay one
      // (0.15 * 0.8) and 3% drop one for good, as long as links are left.
      if (link && chance() < 0.8) ledger.payAtTill(link)
    })
  },

  'lost counters'({ operator, chance }) {
    // Drawn once for the evening: in about 30% of them every matching request fails, otherwise
    // about 60% of them do.
    const share = chance() < 0.3 ? 1 : 0.6
    operator.fails = (url) => url.includes('batch/basic') && chance() < share
  },

  'a newer app'({ world }) {
    world.server.backend.world.newerApp = { install_method: 0, path: 'http://127.0.0.1/newer', detail: '修复已知问题' }
  },

  'pictures in the activity centre'({ world }) {
    const pictures = ['image', 'scrollImage'].map((contentType, index) => ({
      ...activity[0],
      activityId: 150 + index,
      itemName: contentType,
      contentType,
      content: 'bg_text.jpg',
    }))
    // The usual activities stay in the list, after the two pictures with the ids 150 and 151.
    world.server.backend.publish({
      popups: true,
      settings: { app_activities: { activity: [...pictures, ...activity] } },
    })
  },

  announcements({ world, accounts, chance, beforeMoves }) {
    const { MSG_TYPE_SYSTEM, MSG_TYPE_ARISTOCRAT_LOGIN } = gDef.MessageType
    const guest = JSON.stringify({ userId: 1, level: 11, nickname: '[b]贵客' })
    beforeMoves.push(() => {
      if (chance() > 0.03) return
      const [type, text] = chance() < 0.5 ? [MSG_TYPE_SYSTEM, '今晚24:00维护'] : [MSG_TYPE_ARISTOCRAT_LOGIN, guest]
      const body = [u8(type), gDef.MSG_FLAG_SHOW_SCROLLER, mfc(text)]
      // An account that has no visitor in the lobby at this moment is skipped and doesn't get the
      // message later.
      for (const { user } of accounts)
        world.server.backend.lobby.visitor(user.id)?.tell(lmb.LMB_MDM_PLAZA, lmb.LMB_SUB_R_PLAZA_MESSAGE, ...body)
    })
  },

  'rooms in groups'({ world, beforeMoves }) {
    groupRooms(world)
    beforeMoves.push(() => groupRooms(world))
  },

  'a lobby that refuses for a while, and tokens that end early'({ world, accounts, chance, beforeMoves }) {
    const { backend } = world.server
    beforeMoves.push(() => {
      if (chance() < 0.02) for (const { user } of accounts) world.server.expireTokens(user.id)
      if (chance() > 0.01) return
      const until = world.clock.now() + 30_000
      // Refuses until 30 seconds have passed, then hands each check on to the accounts, so nothing
      // has to be put back. A later draw simply starts a new period.
      backend.lobby.check = (id, token) => (world.clock.now() < until ? null : backend.accounts.check(id, token))
      world.network.cut('ws://127.0.0.1:6004')
    })
  },

  async 'the mini-game, with a mate for his team'({ world, beforeMoves }) {
    // The build must be in place before the mate is made and before the hook for his moves is
    // added.
    await world.useMiniBuild()
    const mate = new Mate(world)
    beforeMoves.push(() => mate.act())
  },
}
