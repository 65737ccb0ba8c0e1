import { hasContent } from '../../framework/services/app-content-loader'
import { askPlayer } from '../../framework/session/ask-player'
import { files } from '../../platform/engine/files'
import { storage } from '../../platform/engine/storage'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../common/app-config-mgr'
import { RemoteUpdateMgr } from './remote-update-mgr'

export const contentUpdater = () => new RemoteUpdateMgr('project_contents_v2', `${files.writablePath}appcontent`)

/** The storage key for the app version whose content archive was unpacked last. */
export const EXTRACTED_VERSION_KEY = 'ExtractedAppVersion'

const ARCHIVE = 'appContent/appcontent.zip'

/**
 * Unpacks the operator's content (files with items, prices and settings) that came with the app, once for each version
 * of the app.
 */
async function unpackArchive(): Promise<void> {
  const version = AppConfigMgr.instance.getAppVersion()
  if (storage.get(EXTRACTED_VERSION_KEY) === version || !files.exists(ARCHIVE)) return
  const service = TOVI.Service.instance()
  const isUnpacked = await new Promise<boolean>((done) => {
    service.addUnzipAssetCallback(done)
    service.unzipAsset(ARCHIVE, files.writablePath)
  })
  if (!isUnpacked) return
  storage.set(EXTRACTED_VERSION_KEY, version)
  // The unpacked manifest names the download address with which the app was packaged. `forgetPlace` makes the next
  // update use the address in the settings.
  contentUpdater().forgetPlace()
}

/**
 * `assetId` names the file that couldn't be downloaded; '' if the failure concerns no single file. `percent` is how
 * much had been downloaded.
 */
type OnError = (message: string, assetId: string, percent: number) => void

/**
 * Downloads the operator's latest content: files with items, prices and settings. If the download fails, the app goes
 * on with the content that is on the device. If the device has no content yet, the player is asked whether to try
 * again.
 */
export async function updateContent(onCheck: () => void, onError: OnError): Promise<void> {
  await unpackArchive()
  do await download(onCheck, onError)
  while (!hasContent() && (await wantsAnotherTry()))
}

const wantsAnotherTry = () =>
  new Promise<boolean>((answer) =>
    askPlayer(
      '商城和活动内容下载失败，请检查网络。\n跳过后本次将无法使用商城和活动。',
      { buttonMod: 2, confirmButtonText: '重试', refuseButtonText: '跳过' },
      answer,
    ),
  )

async function download(onCheck: () => void, onError: OnError): Promise<void> {
  const updater = contentUpdater()
  let share = 0
  const fail = (message: string, assetId = '') => onError(message, assetId, Math.round(share * 100))
  await new Promise<void>((done) => {
    updater.setCallbacks({
      onProgress: ({ progress }) => {
        share = progress
      },
      onError: ({ message, assetId }) => fail(message, assetId),
      onFinished: ({ message }) => {
        if (message === 'timeout') fail(message)
        done()
      },
    })
    onCheck()
    updater.checkUpdate()
  })
}
