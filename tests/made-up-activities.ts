/*
 * Replaces the decisions of the hall's activities by a log, so that a test can see what was
 * opened. Clicking an entry and calling show() write the same kind of note into `opened`, and the
 * badges in `tips` are in the test's hands.
 */
import type { World } from './world'

/** By the names of the configuration. */
const ICONS = {
  Activity: 'activity',
  WelfareCenter: 'welfareCenter',
  AdWelfare: 'welfare',
  MonthCard: 'newmonthcard',
  PiggyBank: 'piggybank',
  ComerWelfare: 'newer',
  NewFirstRecharge: 'newfirstrecharge',
  InfinitePlay: 'infinitePlay',
  DailySurprise: '',
  Message: 'message',
  Knapsack: 'pack',
  Task: 'task',
  Service: 'server',
  Exchange: 'exchange',
  Setting: 'setting',
}

/** Fills the hall's bars with activities that only note how they were opened, whatever the real ones would decide. */
export async function makeUpActivities({ app }: World) {
  const { BaseActivity } = await import('../src/hall/common/base-activity')
  const { BaseEntry } = await import('../src/hall/common/base-entry')
  const { RedTip } = await import('../src/shell/common/red-tip')
  const opened: string[] = []
  const tips = Object.fromEntries(Object.keys(ICONS).map((name) => [name, new RedTip(0)]))
  for (const [name, icon] of Object.entries(ICONS)) {
    const activity = new BaseActivity(name)
    activity.getRedTip = () => tips[name]!
    // show() without data still leaves a note, such as `Task undefined`.
    activity.show = (data) => opened.push(`${name} ${data?.fromScene}`)
    activity.createEntry = () => {
      const entry = new BaseEntry()
      entry.getEntryName = () => name
      entry.loadEntry = (loader) => Object.assign(loader, { url: `ui://activities/${icon}_btn` })
      entry.onClick = activity.show
      return entry
    }
    // If the service is missing, nothing is added and nothing fails here; the hall would just lack
    // these entries.
    app.ServiceCenter.instance.getService('ActivityService')?.addActivity(activity)
  }
  // Sent after the loop, when all the activities have been added.
  app.mvc.send('activity_entry_refresh', '')
  return { opened, tips: tips as Record<keyof typeof ICONS, InstanceType<typeof RedTip>> }
}
