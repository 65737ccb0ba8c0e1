import { files } from '../../platform/engine/files'
import { storage } from '../../platform/engine/storage'
import { TOVI } from '../../sdk/core/service'
import { AppConfigMgr } from '../common/app-config-mgr'
import { RemoteUpdateMgr } from './remote-update-mgr'

/** Under this key the device remembers whose archive was unpacked last. */
export const EXTRACTED_VERSION_KEY = 'ExtractedAppVersion'

const ARCHIVE = 'appContent/appcontent.zip'

/** The content that came with the app; once for each version of it. */
async function unpackArchive(): Promise<void> {
  const version = AppConfigMgr.instance.getAppVersion()
  if (storage.get(EXTRACTED_VERSION_KEY) === version || !files.exists(ARCHIVE)) return
  const service = TOVI.Service.instance()
  const isUnpacked = await new Promise<boolean>((done) => {
    service.addUnzipAssetCallback(done)
    service.unzipAsset(ARCHIVE, files.writablePath)
  })
  if (isUnpacked) storage.set(EXTRACTED_VERSION_KEY, version)
}

/** With the failed file's name, if it was one, and the percentage that was reached. */
type OnError = (message: string, assetId: string, percent: number) => void

/** Brings the operator's content up to date. Whatever fails, it ends, and the app goes on with what is there. */
export async function updateContent(onCheck: () => void, onError: OnError): Promise<void> {
  await unpackArchive()
  const updater = new RemoteUpdateMgr('project_contents_v2', `${files.writablePath}appcontent`)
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
