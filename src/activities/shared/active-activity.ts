import { type Activity, getActivity } from '../../framework/services/activity-service'

/** Null for one that doesn't exist or isn't on for this player: it is neither listed nor opened. */
export function activeActivity(name: string): Activity | null {
  const activity = getActivity(name)
  return activity?.isActive() ? activity : null
}
