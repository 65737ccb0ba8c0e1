import type { SoundNote } from '../ui/package'
import { synthesise } from './synthesiser'

// Computes sounds in a worker, because music takes longer than a frame. Answers come in the order of the requests.
addEventListener('message', ({ data }: MessageEvent<{ notes: SoundNote[]; length?: number }>) => {
  const samples = synthesise(data.notes, data.length)
  postMessage(samples, { transfer: [samples.buffer] })
})
