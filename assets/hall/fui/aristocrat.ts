import { component, drawing, loader, part, uiPackage } from '../../kit'
import { vipScreens } from '../vip-screens'

export const levels = Array.from({ length: 16 }, (_, level) => String(level))

export const badgeUrl = (level: number | string) => `ui://aristocrat/vip_${level}` as const

/** The badge of a VIP level. The controller "level" chooses it. */
const badge = (name: string, size: number) =>
  loader(name, {
    w: size,
    h: size,
    url: badgeUrl(0),
    on: { level: Object.fromEntries(levels.map((level) => [level, { url: badgeUrl(level) }])) },
  })

export default uiPackage('aristocrat', {
  ...Object.fromEntries(levels.map((level) => [`vip_${level}`, drawing(`hall/art/vip/vip-${level}.svg`, 64, 64)])),
  // The same badges, with their names as the configuration of the member cards spells them.
  ...Object.fromEntries(
    [1, 2, 4, 7].map((level) => [`VIP_${level}`, drawing(`hall/art/vip/vip-${level}.svg`, 64, 64)]),
  ),

  AristocratBtn: component(44, 44, {
    controllers: { level: levels },
    children: [
      badge('badge', 44),
      part('aristocrat_level', component(44, 44, { as: 'button', button: { label: '贵族' } })),
    ],
  }),
  AristocratLevelComp: component(44, 44, { controllers: { level: levels }, children: badge('badge', 44) }),
  ...vipScreens,
})
