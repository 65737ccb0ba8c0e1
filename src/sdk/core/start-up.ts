import { reportError } from '../../platform/base/errors'
import { storage } from '../../platform/engine/storage'
import { ToviUser } from '../account/tovi-user'
import { ToviBridge } from '../bridge/tovi-bridge'
import { setDeviceId } from '../http/quillo'
import type { Reply } from '../http/transport'
import { sendEvent } from './fan-out'
import { sdk } from './ports'
import { COMPLIANCE_AGREED, ErrorCode } from './sdk-defs'
import type { Fail, Fields } from './sdk-types'

/** An error whose message may be shown to the player. */
class StartUpError extends Error {}

/**
 * Runs between loading the configuration and starting the plug-ins: asks for consent, loads the saved accounts and gets
 * a device id.
 */
export async function startUp(accounts: Promise<void>, callbacks: { success(): void; fail: Fail }): Promise<void> {
  const detail = { tovi_module_config_detail: moduleDetail() }
  try {
    if (!storage.get(COMPLIANCE_AGREED)) await consent()
    await accounts
    await ensureDeviceId()
  } catch (error) {
    reportError(error, 'SDK start')
    const reason = error instanceof StartUpError ? error.message : '初始化流程异常'
    sendEvent('tovi_initialization_end', {
      ...detail,
      tovi_get_config_is_success: false,
      tovi_get_config_fail_reason: reason,
    })
    callbacks.fail(ErrorCode.INIT_ERROR, reason)
    return
  }
  sendEvent('tovi_initialization_end', { ...detail, tovi_get_config_is_success: true })
  callbacks.success()
}

const moduleDetail = (): Fields[] =>
  (sdk.core.config.tovi?.plugins ?? []).flatMap(({ name, modules = [], params = {} }) =>
    modules.map((module) => ({
      tovi_module_name: `${name}.${module}`,
      tovi_module_param: JSON.stringify(params),
    })),
  )

/**
 * Waits until the player agrees to the terms. The screen stores his consent. If he refuses, the screen lets him think
 * again or end the app.
 */
async function consent(): Promise<void> {
  const permissions = sdk.core.config.tovi?.config?.permissions
  const screen = await sdk.compliance.mountToRoot(false, { permissions }).catch((error) => {
    throw new StartUpError('加载合规界面失败', { cause: error })
  })
  await new Promise<void>((agreed) => screen.addComplianceAgreedListener(agreed))
}

/** Gets a device id from the server unless there is one. A failure is only logged, because the app runs without it. */
async function ensureDeviceId(): Promise<void> {
  const user = ToviUser.instance
  if (user.deviceId) {
    setDeviceId(user.deviceId)
    return
  }
  try {
    const body = await ToviBridge.getDeviceInfo()
    if (!body) {
      console.warn('获取设备信息失败，跳过设备码获取')
      return
    }
    const reply = await new Promise<Reply>((answer) => sdk.api.getDeviceId({ body }, answer))
    if (reply.code !== 200) {
      console.warn(`获取设备码失败，code: ${reply.code}`, reply.msg)
      return
    }
    user.deviceId = (reply.data as { device_id?: string } | null)?.device_id
    setDeviceId(user.deviceId ?? '')
    if (user.deviceId) ToviBridge.saveDeviceId(user.deviceId)
  } catch (error) {
    console.warn('获取设备信息异常', error)
  }
}
