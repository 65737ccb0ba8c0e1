export const VQHotUpdateName = 'vq-hot-update'
export const VQHotUpdateVersion = '5.1.0'

export enum VQHotUpdateInstanceEnum {
  /** The app's own files. Their updates take effect when the app starts the next time. */
  BuildIn = 'build-in',
}

/** The names of all failures contain "Failed", which `isFailure` looks for. */
export enum VQHotUpdateInstanceState {
  Idle = 'Idle',
  CheckUpdateInProgress = 'CheckUpdateInProgress',
  CheckUpdateFailedParseLocalProjectManifestError = 'CheckUpdateFailedParseLocalProjectManifestError',
  CheckUpdateFailedParseRemoteVersionManifestError = 'CheckUpdateFailedParseRemoteVersionManifestError',
  CheckUpdateFailedDownloadRemoteProjectManifestError = 'CheckUpdateFailedDownloadRemoteProjectManifestError',
  CheckUpdateFailedParseRemoteProjectManifestError = 'CheckUpdateFailedParseRemoteProjectManifestError',
  CheckUpdateSucNewVersionFound = 'CheckUpdateSucNewVersionFound',
  CheckUpdateSucAlreadyUpToDate = 'CheckUpdateSucAlreadyUpToDate',
  HotUpdateInProgress = 'HotUpdateInProgress',
  HotUpdateSuc = 'HotUpdateSuc',
  HotUpdateFailed = 'HotUpdateFailed',
}

export const isFailure = (state: string): boolean => state.includes('Failed')

/**
 * Whether a new file has been downloaded. The list of files of an unfinished update (the partial manifest) stores this.
 */
export enum ProjectManifestAssetUpdateState {
  Idle = 0,
  Suc = 1,
}
