/*
 * Loads a fresh copy of the whole app for a test and returns the parts through which the test
 * drives and reads it. The module registry is emptied first, then the modules are imported one
 * after the other inside the function, so that they share one new set of singletons. A static
 * import of app code would hold on to a copy from outside this run, which is why only a type is
 * imported that way here.
 */
import type { ClockSource } from '../../src/platform/base/clock'
import { forgetModules } from './fresh-start'

/** Imports all modules of the app anew, so that none of its singletons keeps anything of an earlier run. */
export async function loadApp(time: ClockSource) {
  // Has to run before the first import, which would otherwise get the module that is already
  // loaded, with its old state.
  forgetModules()
  const { useClock } = await import('../../src/platform/base/clock')
  // Set the clock first, because some modules read the time while they load.
  useClock(time)
  const { useErrorSink } = await import('../../src/platform/base/errors')
  const { installMemoryHost } = await import('../../src/platform/host/memory')
  const { host } = await import('../../src/platform/host/host')
  const { bundledAssets } = await import('../../src/platform/host/bundled-assets')
  const { files } = await import('../../src/platform/engine/files')
  const { stage } = await import('../../src/platform/engine/stage')
  const { uiRoot } = await import('../../src/platform/ui/root')
  const driver = await import('../../src/platform/ui/driver')
  const input = await import('../../src/platform/ui/input')
  await import('../../src/framework')
  await import('../../src/sdk')
  // Spread first into the result, so a part that is named there explicitly wins over one with the
  // same key.
  const { laterSingletons } = await import('../../src/framework/core/later-singletons')
  const { audio } = await import('../../src/framework/managers/audio')
  const { mailMgr } = await import('../../src/framework/managers/mail-mgr')
  const { monthCardMgr } = await import('../../src/framework/managers/month-card-mgr')
  const { mySelf } = await import('../../src/framework/managers/my-self')
  const { questMgr } = await import('../../src/framework/managers/quest-mgr')
  const { reconnectWaiting } = await import('../../src/framework/session/reconnect-waiting')
  const { EVT } = await import('../../src/framework/core/evt')
  const { ServiceCenter } = await import('../../src/framework/core/service-center')
  const { AppEmbedModule } = await import('../../src/framework/ui/app-embed-module')
  const { mvc } = await import('../../src/net/core/mvc')
  const { ByteArchive } = await import('../../src/net/core/byte-archive')
  const { openLaunchScene } = await import('../../src/shell/start/launch-scene')
  const { AppManager } = await import('../../src/shell/start/app-manager')
  const { ShareDataMgr } = await import('../../src/shell/common/share-data-mgr')
  await import('../../src/scripts')
  const { CardViewManager } = await import('../../src/game218/client/card-view-manager')
  return {
    ...laterSingletons,
    audio,
    mailMgr,
    monthCardMgr,
    mySelf,
    questMgr,
    reconnectWaiting,
    useClock,
    useErrorSink,
    installMemoryHost,
    host,
    bundledAssets,
    files,
    stage,
    uiRoot,
    driver,
    EVT,
    ServiceCenter,
    mvc,
    openLaunchScene,
    AppManager,
    AppEmbedModule,
    CardViewManager,
    ShareDataMgr,
    input,
    ByteArchive,
  }
}

/**
 * Follows from the returned object, so a part added there is known to the helpers without a second
 * declaration.
 */
export type App = Awaited<ReturnType<typeof loadApp>>
