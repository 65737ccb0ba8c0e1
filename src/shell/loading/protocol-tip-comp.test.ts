/*
 * Checks that the document window splits a long text into fields and adds them in steps.
 */
import { expect, test, vi } from 'vitest'
import '../../framework'
import { ServiceCenter } from '../../framework/core/service-center'
import { ResService } from '../../framework/services/res-service'
import { bundledAssets } from '../../platform/host/bundled-assets'
import { installMemoryHost } from '../../platform/host/memory'
import type { UiList } from '../../platform/ui/list'
import { ProtocolTipComp } from './protocol-tip-comp'

const { clock } = await installMemoryHost({ assets: bundledAssets })
vi.spyOn(console, 'info').mockImplementation(() => {})

test('a long document is built piece by piece', async () => {
  const service = new ResService()
  ServiceCenter.instance.register(service)
  // 95 lines make ten fields of up to ten lines. The two empty lines, 10 and 11, begin the second
  // field.
  const lines = Array.from({ length: 95 }, (_, i) => (i === 10 || i === 11 ? '' : `第${i}行`))
  vi.spyOn(service, 'load').mockResolvedValue({ name: '', text: lines.join('\r\n') } as never)

  const win = await ProtocolTipComp.mountToRoot(false, { isModal: true })
  await win.setProtocolType('useragreement')
  const content = win.getChild<UiList>('content')!
  // The first three fields are added at once, the rest in later steps of up to three.
  expect(content.numItems).toBe(3)
  await clock.run(100)
  expect(content.numItems).toBe(10)
  const [first, second] = [0, 1].map((index) => content.getChildAt(index)!)
  // Each of the two line feeds at the beginning adds 24.
  expect(second!.height - first!.height).toBe(48)
  expect(content.getChildAt(9)?.text).toBe('第90行\n第91行\n第92行\n第93行\n第94行')
})
