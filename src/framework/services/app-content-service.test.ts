/*
 * Writes operator content as JSON files into an in-memory host, loads it through
 * `AppContentService`, and checks what the service's getters then give. Each test gets a new
 * service, and `load` replaces the whole content directory, so a test sees only the files it
 * names. The game ids, the variable resolver and `theObjectMgr` are shared by all tests.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { theObjectMgr } from '../../net/lobby/model/object-mgr'
import { files } from '../../platform/engine/files'
import { installMemoryHost } from '../../platform/host/memory'
import { define } from '../core/define'
import { AppContentService } from './app-content-service'
import { ConditionType, ConditionUtils } from './condition-utils'

await installMemoryHost()
define.GameIds = ['218', '230']
// Conditions can use one variable, `channel`, which is 'release'. For any other name the resolver
// gives null.
ConditionUtils.setVarResolver((name) => (name === 'channel' ? { value: 'release', type: ConditionType.String } : null))

let service: AppContentService

async function load(content: Record<string, unknown>): Promise<void> {
  // Without this, files of an earlier load would still be read.
  files.removeDir('/files/appcontent')
  // A string is written unchanged, so that a test can supply damaged JSON.
  for (const [name, json] of Object.entries(content))
    files.writeText(`/files/appcontent/${name}.json`, typeof json === 'string' ? json : JSON.stringify(json))
  // The service calls back even after a failure, so a failed load shows up in the expectations
  // instead of hanging here.
  await new Promise<void>((done) => service.loadAppContent(done))
}

beforeEach(() => {
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  service = new AppContentService()
})

test('an item in two mall instances has one prototype, from the first', async () => {
  await load({
    'mall/config/mall_instances': [{ id: 3 }, { id: 7 }, { id: 3 }, { id: 'none' }],
    'mall/mall_instance_3': [{ item_id: 1, display_name: '银蛋一袋' }, { item_id: 'none' }, null],
    'mall/mall_instance_7': [{ item_id: 2 }, { item_id: 1, display_name: '七' }],
  })
  // Instance 3 is read first, so item 1 gets its prototype from '银蛋一袋', with 银蛋 replaced by 金币.
  // Instance 7 reuses that object and its name '七' is ignored, but both records remain.
  const [first] = service.getMallPrototypesByInstId(3)
  expect(first?.displayName).toBe('金币一袋')
  expect(service.getMallPrototypesByInstId(7)[1]).toBe(first)
  expect(service.getMallItemsByItemId(1)).toHaveLength(2)
  await load({})
  expect([service.getMallPrototypeByItemId(1), service.getMallPrototypesByInstId(3)]).toEqual([null, []])
})

test('a null in a file counts as left out', async () => {
  await load({ 'activity/signins': [{ signin_class_id: 5, signin_rewards: [{ reward_id: 1, givepkg: null }, null] }] })
  // `toEqual` ignores undefined properties, so `givepkg` may be absent or undefined. The null
  // reward must be gone, because the lengths are compared.
  expect(service.getSigninByClassId(5)?.signin_rewards).toEqual([{ reward_id: 1 }])
})

test('items reach the lobby’s object model with their pictures', async () => {
  await load({
    'items/items': [
      { id: 6, image_path: 6 },
      { id: 7, display_name: '表情', mainclass: 2 },
      { id: 1234, raw_item_id: 15 },
      { id: 8, image_path: 'items/8.png' },
      { id: 9, image_path: 'https://cdn.test/9.png' },
      { id: 0 },
    ],
  })
  // Without a path, the picture's name is `raw_item_id` or else the item's own id, padded to three
  // digits: 15 gives 015, and 7 gives 007. Items 6 and 0 aren't looked up; they only must not
  // disturb the others.
  const items = [7, 1234, 8, 9].map((id) => theObjectMgr.findItemPrototype(id))
  expect(items[0]).toMatchObject({ name: '表情', type: 2, classId: 2, validity: 0 })
  expect(items.map((item) => item?.imagePath)).toEqual([
    'ui://items/007',
    'ui://items/015',
    '/files/appcontent/items/8.png',
    'https://cdn.test/9.png',
  ])
})

// The first true condition decides, even if its value is empty: the second case's 1 is then not
// tried, and the default is used. Texts are converted, so ' 7 ' becomes a number and 'false' a
// boolean.
test.each([
  [
    'the first case that holds',
    [{ condition_expr: 'channel==other' }, { condition_expr: 'channel', value: '[1]' }],
    [1],
  ],
  [
    'an empty value',
    [
      { condition_expr: 'channel', value: '' },
      { condition_expr: 'channel', value: 1 },
    ],
    'default',
  ],
  ['a case that can’t be read', [{ condition_expr: '(((', value: 1 }], 'default'],
  ['a number with spaces', [{ condition_expr: 'channel', value: ' 7 ' }], 7],
  ['a switch', [{ condition_expr: 'channel', value: 'false' }], false],
  ['no cases', 'none', 'default'],
])('a remote value: %s', async (_, condition_values, expected) => {
  await load({ remote_config: [{}, { parameter_name: 'app_x', condition_values, default_value: 'default' }] })
  expect(service.getRemoteConfigValue('app_x')).toEqual(expected)
  expect(service.getRemoteConfigValue('app_y')).toBeNull()
})

test('popups come by scene and priority, quests by channel, and a damaged file changes nothing else', async () => {
  await load({
    popup_tree: [
      { id: 1, scene_code: 'backPlaza', priority: 1 },
      { id: 2, scene_code: 'elsewhere', priority: 9 },
      { id: 3, scene_code: 'backPlaza', priority: 5 },
    ],
    'quests/quests_218': [{ quest_id: 1 }, { quest_id: 2, black_channels: ['all'] }],
    'quests/quests_230': [{ quest_id: 3, white_channels: ['release'] }],
    'activity/signins': '[{"signin_class_id": 5',
  })
  expect(service.getPopupTreeByScene('backPlaza').map(({ id }) => id)).toEqual([3, 1])
  // `toMatchObject` compares array lengths, so this also proves that quest 2 is left out.
  expect(service.getAllQuests()).toMatchObject({ 218: [{ quest_id: 1 }], 230: [{ quest_id: 3 }] })
  expect([service.getQuestById(2), service.getSigninByClassId(5)]).toEqual([null, null])
})
