import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { type AddressInfo, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'

type Settings = Record<string, string | number>

async function freePorts() {
  const probes = [0, 1, 2].map(() => createServer().listen(0, '127.0.0.1'))
  await Promise.all(probes.map((probe) => once(probe, 'listening')))
  const [http, lobby, room] = probes.map((probe) => (probe.address() as AddressInfo).port)
  await Promise.all(probes.map((probe) => once(probe.close(), 'close')))
  return { HTTP_PORT: http!, LOBBY_PORT: lobby!, ROOM_PORT: room! }
}

/** The real back end in a process of its own, with free ports and its own data folder. */
export class BackendProcess {
  readonly folder = mkdtempSync(join(tmpdir(), 'backend-'))
  private child: ChildProcess | null = null
  private ended: Promise<unknown[]> = Promise.resolve([])
  private said = ''

  private constructor(
    readonly ports: Awaited<ReturnType<typeof freePorts>>,
    private readonly settings: Settings,
  ) {}

  static async create(settings: Settings = {}): Promise<BackendProcess> {
    return new BackendProcess(await freePorts(), settings)
  }

  /** Runs the process until it ends, and resolves with its exit code. */
  async run(): Promise<unknown> {
    const settings = Object.entries({ ...this.ports, DATA_DIR: this.folder, ...this.settings })
    const env = { ...process.env, ...Object.fromEntries(settings.map(([name, value]) => [name, String(value)])) }
    const child = spawn(process.execPath, ['--import', 'tsx', join(import.meta.dirname, 'main.ts')], { env })
    this.child = child
    this.said = ''
    for (const stream of [child.stdout, child.stderr])
      stream.setEncoding('utf8').on('data', (text) => {
        this.said += text
      })
    this.ended = once(child, 'close')
    return (await this.ended)[0]
  }

  async start(): Promise<void> {
    void this.run()
    await this.hears(/礼品卡/)
  }

  /** Waits until the output of the process matches `words`, and returns the match. */
  async hears(words: RegExp): Promise<RegExpExecArray> {
    for (let waited = 0; waited < 30_000; waited += 50) {
      const found = words.exec(this.said)
      if (found) return found
      await setTimeout(50)
    }
    throw new Error(`the back end doesn't say ${words}: ${this.said}`)
  }

  /** Ends the process at once, as a crash would. */
  async kill(): Promise<void> {
    this.child?.kill('SIGKILL')
    await this.ended
  }

  async remove(): Promise<void> {
    await this.kill()
    rmSync(this.folder, { recursive: true, force: true })
  }
}
