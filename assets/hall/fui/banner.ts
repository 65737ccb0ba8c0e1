import { box, breath, component, label, look, picture, type, uiPackage } from '../../kit'

/** The left column's banners, by the names of their activities. */
export default uiPackage('banner', {
  DailySurprise: component(176, 98, {
    children: [
      box({ ...look.banner, w: 176, h: 98 }),
      label('每日\n惊喜', { x: 14, w: 60, h: 98, size: type.value, bold: true, wrap: true }),
      picture('kit/art/heroes/daily-surprise.svg', { name: 'picture', x: 86, y: 8, w: 82, h: 82, pivot: [0.5, 0.5] }),
    ],
    transitions: {
      animation: {
        steps: [breath('picture', 1.08)],
      },
    },
  }),
})
