import { useClock } from '../base/clock'
import { HandClock } from '../base/hand-clock'
import { seeded, useRandom } from '../base/random'
import { type AssetSource, assetRecord, useAssets } from '../engine/assets'
import { type FileStore, files, type StoredFile } from '../engine/files'
import { stage } from '../engine/stage'
import { memorySecureStore, memoryStore, useSecureStore, useStorage } from '../engine/storage'
import { useTransfer } from '../engine/transfer'
import { useHttp } from '../io/http'
import { useSockets } from '../io/socket'
import { type NativeBridge, useNativeBridge } from './bridge'
import { type HostFacts, host } from './host'
import { MemoryNetwork } from './memory-network'
import { connectRuntime } from './runtime'

/** What a device keeps between two runs of the app. */
export class MemoryDevice {
  readonly texts = new Map<string, string>()
  readonly files = new Map<string, StoredFile>()
  readonly secrets = memorySecureStore()
}

export interface MemoryHostOptions {
  clock?: HandClock
  /** The same seed gives the same random numbers, so that a run can be repeated. */
  seed?: number
  network?: MemoryNetwork
  /** The device of an earlier run, if the app is to find the data that the earlier run has stored. */
  device?: MemoryDevice
  assets?: AssetSource | Record<string, unknown>
  facts?: Partial<HostFacts>
  native?: NativeBridge
}

export interface MemoryHost {
  clock: HandClock
  network: MemoryNetwork
  device: MemoryDevice
  /** 'restart' after the app has asked to be started again, 'ended' after it has asked to be closed. */
  state: 'running' | 'restart' | 'ended'
}

/**
 * Lets the app run with a network, files and stores in memory. Time passes only when the caller turns the `clock`, and
 * the random numbers come from a seed.
 */
export async function installMemoryHost(options: MemoryHostOptions = {}): Promise<MemoryHost> {
  const { clock = new HandClock(), network = new MemoryNetwork(), device = new MemoryDevice(), assets = {} } = options
  const memory: MemoryHost = { clock, network, device, state: 'running' }
  useClock(clock)
  useRandom(seeded(options.seed ?? 1))
  connectRuntime()
  useAssets(isSource(assets) ? assets : assetRecord(assets))
  useStorage(memoryStore(device.texts))
  useSecureStore(device.secrets)
  useSockets(network.open)
  useHttp(network.http)
  useTransfer(network.transfer)
  useNativeBridge(options.native ?? null)
  host.facts = { ...host.facts, ...options.facts }
  stage.useHost({
    restart: () => {
      memory.state = 'restart'
    },
    end: () => {
      memory.state = 'ended'
    },
  })
  await files.open(memoryFiles(device.files))
  return memory
}

const isSource = (assets: object): assets is AssetSource => typeof (assets as AssetSource).read === 'function'

const memoryFiles = (kept: Map<string, StoredFile>): FileStore => ({
  load: async () => [...kept],
  put: async (path, file) => void kept.set(path, { bytes: file.bytes.slice(), sum: file.sum }),
  remove: async (path) => void kept.delete(path),
})
