/*
 * Checks how a long text is cut to its field, and where the host app's authorisation button is
 * placed over a button of the app. Both checks use real UI objects, and only the service that
 * reports the size of the host's window is mocked.
 */
import { expect, test, vi } from 'vitest'
import { buildComponent } from '../../platform/ui/factory'
import { UiObject } from '../../platform/ui/object'
import { ensureUiRoot } from '../../platform/ui/root'
import type { UiText } from '../../platform/ui/text'
import { EllipsisTextField } from './ellipsis-text-field'
import { UserInfoSyncHelper } from './user-info-sync-helper'

/**
 * Vitest moves `vi.mock` above the imports, so the object that its factory uses must be hoisted
 * too.
 */
const host = vi.hoisted(() => ({ getSystemInfo: () => undefined as object | undefined }))
vi.mock('../../sdk/core/service', () => ({ TOVI: { Service: { instance: () => host } } }))

// In these fields a Chinese character or an emoji is 20 wide, a dot 10.
test.each([
  ['one line', 'run', 30, '小明', '小明'],
  ['one line, cut', 'run', 30, '一二三四五六', '一二...'],
  ['two lines', 'wrap', 45, '一二三四五六七八九十', '一二三四五六七八九十'],
  ['two lines, cut', 'wrap', 45, '一二三四五六七八九十一', '一二三四五六七...'],
  ['whole letters only', 'run', 30, '🐰🐰🐰🐰🐰🐰', '🐰🐰...'],
] as const)('a long text is cut to its field: %s', (_, fit, h, text, shown) => {
  // The width is 100 in each row, so one line holds five characters of 20 and two lines hold ten.
  const child = { kind: 'text', name: 't', text: '', w: 100, h, style: { size: 20, fit } } as const
  const field = buildComponent({ type: 'component', w: 100, h, children: [child] }).getChild<UiText>('t')!
  new EllipsisTextField(field).text = text
  expect(field.text).toBe(shown)
})

// Without a window size only the padding of 12 counts: left is 100 - 12 = 88 and width is 50 + 24
// = 74. With the window at half the root's size these become 44 and 37, and top, which would be
// -6, is raised to 0.
test.each([
  [undefined, { left: 88, top: -12, width: 74, height: 44 }],
  [
    { windowWidth: 682, windowHeight: 384 },
    { left: 44, top: 0, width: 37, height: 22 },
  ],
])('the authorisation button lies over the app’s own (%o)', (system, expected) => {
  const button = ensureUiRoot().addChild(new UiObject())
  button.setSize(50, 20)
  button.setPosition(100, 0)
  host.getSystemInfo = () => system
  expect(UserInfoSyncHelper.calcAuthButtonStyle(button)).toEqual(expected)
})
