import type { DownloadProgress } from '../bridge/tovi-bridge'

/** What the server says about a newer build. */
export interface UpdateData {
  /** 0: the player may refuse the newer build. 1: he has to install it. Other values: there is no newer build. */
  install_method?: number | null
  /** The address of the file or of the store's page. */
  path?: string
  detail?: string
}

interface Screen {
  dispose(): void
}

export interface UpdateInfoScreen extends Screen {
  setCancelCallback(cancel: () => void): void
  setUpdateCallback(update: () => void): void
}

export interface DownloaderScreen extends Screen {
  updateProgress(progress: DownloadProgress): void
}

/** The screens that tell the player of a newer build. `sdk/index.ts` fills them in; tests use stand-ins. */
export const updateScreens = {} as {
  UpdateInfoComp: { mountToRoot(data: UpdateData): Promise<UpdateInfoScreen> }
  AppDownloaderComp: { mountToRoot(params: { tip?: string }): Promise<DownloaderScreen> }
}
