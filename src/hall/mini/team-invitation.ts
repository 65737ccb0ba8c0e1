import { randomShare } from '../../framework/core/texts'
import { mySelf } from '../../framework/managers/my-self'
import { ShareType } from '../../shell/common/share-data-mgr'
import { share, sharePicture } from '../common/share'

export const invitationTitle = (name: string): string => `【${name}】想和你组队，全新开黑玩法，速来！`

export const shareImage = (): Promise<string> => sharePicture(ShareType.team)

/** Shares a link to the team. A friend who opens it joins the team after his login. */
export async function shareInvitation(teamId: string): Promise<void> {
  const query = `teamId=${teamId}&loginUserSource=teamInvite`
  const imageUrl = await shareImage()
  const title = randomShare(ShareType.team).title.replace(/\$\{name\}/g, () => mySelf.name)
  await share(imageUrl ? { query, title, imageUrl } : { query, title: invitationTitle(mySelf.name) })
}
