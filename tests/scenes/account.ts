/*
 * Brings the user centre into the states to be shown, from the plain view to a deleted account. A
 * scene first changes the account on the server if it needs to, then opens the centre, picks an
 * entry and presses buttons in order, with 300 between the steps.
 */
import { recharges } from '../../server/content/recharges'
import { TOVI } from '../../src/sdk/core/service'
import type { World } from '../support/world'
import type { Scenes } from './scene'

const [SECURITY, ORDERS, AGREEMENTS, DELETION] = [0, 2, 3, 5]

async function open(world: World, entry?: number, ...buttons: string[]): Promise<void> {
  TOVI.Service.instance().showUserCenterView()
  await world.run(300)
  // Tested against undefined because SECURITY is 0 and would count as absent in a plain truth
  // test.
  if (entry !== undefined) await world.screen.pick('label_list', entry)
  for (const button of buttons) {
    await world.run(300)
    await world.screen.press(button)
  }
}

function withOrders(world: World): World {
  const { goods } = world.server.backend.accounts.get(world.user.id)!
  // Steps of 9e7 milliseconds are 25 hours, so the six orders lie 25 to 150 hours back. Only
  // order-2 is unpaid.
  goods.orders = [1, 2, 3, 4, 5, 6].map((days) => ({
    number: `order-${days}`,
    rechargeId: recharges[days % recharges.length]!.id,
    mallItemId: 0,
    time: world.clock.now() - days * 9e7,
    isPaid: days !== 2,
  }))
  return world
}

export default {
  centre: (world) => open(world),
  security: (world) => open(world, SECURITY),
  unbound(world) {
    world.server.backend.accounts.get(world.user.id)!.phone = ''
    return open(world, SECURITY)
  },
  async bind(world) {
    await open(world, SECURITY, 'bind_btn')
    await world.screen.type('phone_input_txt', '13800001234')
    await world.screen.press('send_sms_btn')
    await world.run(2500)
  },
  orders: (world) => open(withOrders(world), ORDERS),
  doubtful: (world) => open(withOrders(world), ORDERS, 'doubt_btn'),
  'no-orders': (world) => open(world, ORDERS),
  agreements: (world) => open(world, AGREEMENTS),
  deletion: (world) => open(world, DELETION, 'check'),
  question: (world) => open(world, DELETION, 'check', 'next_btn'),
  deleted: (world) => open(world, DELETION, 'check', 'next_btn', 'continue_btn'),
} satisfies Scenes
