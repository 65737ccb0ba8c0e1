import { registerScript } from './platform/engine/assets'

// The script bundles: what a bundle of that name runs when it is loaded.

registerScript('script218', () => import('./game218/client/register'))
// They have nothing in them yet, and the hall asks for them.
for (const name of ['activities', 'activitiesScript', 'hallApp']) registerScript(name, async () => {})
