export const VQHotUpdateName = 'vq-hot-update'
export const VQHotUpdateVersion = '5.1.0'

export enum VQHotUpdateInstanceEnum {
  /** The app's own files: they take effect when it starts the next time. */
  BuildIn = 'build-in',
}

/** Every failure has "Failed" in its name. */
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

/** What a partial manifest says of a file that is new. */
export enum ProjectManifestAssetUpdateState {
  Idle = 0,
  Suc = 1,
}
