/*
 * Loads the whole app for a test and hands out the modules by which the test drives it. The
 * imports are dynamic, because static ones would run before the modules are reset and would belong
 * to an older app. Parts of two loads must not be mixed: each load has its own classes and
 * singletons.
 */
import { vi } from 'vitest'

/** Shows the cards to nobody, as long as the game brings no table of its own. */
async function standInForTable(): Promise<void> {
  // These imports find the same modules as `loadApp`, provided that they run after its reset. Only
  // then does the change reach the `screens` that the loaded app reads.
  const { screens } = await import('../src/game218/client/screens')
  const { CardViewManager } = await import('../src/game218/rules/card-view-manager')
  const { bindViews } = await import('../src/game218/rules/test-views')
  screens.GameRootComp = {
    async mountToRoot() {
      bindViews(CardViewManager.inst)
      return { dispose() {} }
    },
  }
}

/** Imports the app afresh, so that none of its singletons remembers another run. */
export async function loadApp() {
  vi.resetModules()
  const { useClock } = await import('../src/platform/base/clock')
  const { useErrorSink } = await import('../src/platform/base/errors')
  const { installMemoryHost } = await import('../src/platform/host/memory')
  const { host } = await import('../src/platform/host/host')
  const { bundledAssets } = await import('../src/platform/host/bundled-assets')
  const { files } = await import('../src/platform/engine/files')
  const { stage } = await import('../src/platform/engine/stage')
  const { uiRoot } = await import('../src/platform/ui/root')
  const driver = await import('../src/platform/ui/driver')
  // Imported for what it does while loading; its exports aren't needed here.
  await import('../src/framework')
  await import('../src/sdk')
  const { late } = await import('../src/framework/core/late')
  const { EVT } = await import('../src/framework/core/evt')
  const { ServiceCenter } = await import('../src/framework/services/service-center')
  const { AppEmbedModule } = await import('../src/framework/ui/app-embed-module')
  const { mvc } = await import('../src/net/core/mvc')
  const { openLaunchScene } = await import('../src/shell/start/launch-scene')
  const { AppManager } = await import('../src/shell/start/app-manager')
  await import('../src/scripts')
  const { CardViewManager } = await import('../src/game218/rules/card-view-manager')
  // Has to be done before the app is returned, so that a test can't open a table without it.
  await standInForTable()
  return {
    ...{ useClock, useErrorSink, installMemoryHost, host, bundledAssets, files, stage, uiRoot, driver },
    ...{ late, EVT, ServiceCenter, mvc, openLaunchScene, AppManager, AppEmbedModule, CardViewManager },
  }
}

/**
 * Follows the object that `loadApp` returns, so a module added there needs no second entry here.
 */
export type App = Awaited<ReturnType<typeof loadApp>>
