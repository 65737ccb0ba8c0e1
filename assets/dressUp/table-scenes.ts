/*
 * Draws table scenes from one row of settings each: a motif and five colours. `drawTableScene`
 * makes the full screen from the kit's table, while `drawTableSample` draws a small SVG of its
 * own. The two share only the row, so a change to the shape or shading of one doesn't reach the
 * other.
 */
import type { PrefabDef } from '../../src/platform/engine/prefab'
import { component, screen, tableTop } from '../kit'
import { at, type Motif, outline, silhouette, svg } from './motifs'

/**
 * The order matters, because five of the six are plain strings and a swap of two colours passes
 * the type check.
 */
type Look = [motif: Motif, light: string, middle: string, dark: string, rail: string, ink: string]

/**
 * The keys must equal the item names in the dress-up table, up to any full-width bracket.
 */
export const tableScenes: Record<string, Look> = {
  碧海晴空: ['wave', '#3FA0B4', '#1A5F75', '#0A2E3E', '#E9DDC0', '#D6F3F5'],
  江南烟雨: ['bamboo', '#7D9A90', '#45625E', '#1E3233', '#2A3B3C', '#EAF3E6'],
  阳光海滩: ['palm', '#2FA79A', '#14655F', '#08302F', '#D9A658', '#FFE9AE'],
  秋日私语: ['maple', '#B5672F', '#743612', '#351505', '#2A120A', '#FFD9A0'],
  雪夜围炉: ['snow', '#6878A0', '#36446B', '#161E38', '#7A2A1E', '#F3F7FF'],
  峥嵘岁月: ['peaks', '#A83A2A', '#6B1B14', '#2C0807', '#1A0C0A', '#F3C05C'],
  花好月圆: ['blossom', '#A04F74', '#632645', '#290C1D', '#E0B060', '#FFDCE4'],
  荷塘月色: ['lotus', '#2C7A58', '#12462F', '#061F16', '#10201C', '#F4E4BD'],
  星空露台: ['star', '#4A4494', '#26225C', '#0E0C2A', '#BDCBC8', '#CDD5FF'],
  茶馆: ['ruyi', '#86684A', '#523A26', '#23160C', '#3A1F12', '#FFE9AE'],
  庭院: ['pine', '#6F8546', '#3F5226', '#19240E', '#7D9192', '#EEF3D0'],
  春山: ['orchid', '#58A060', '#2B6538', '#0F2E18', '#F3A394', '#F0FBDC'],
  夏荷: ['koi', '#2E8A94', '#14525C', '#07262C', '#C4291F', '#FFDACD'],
  秋江: ['crane', '#A3843A', '#665016', '#2C2106', '#27607E', '#FFF3CE'],
  冬雪: ['rabbit', '#7F98A8', '#4A6070', '#1E2C36', '#F7FAF4', '#FFFFFF'],
}

/**
 * `outline` strips the motif's own fills and strokes, so it takes the ink from the group around
 * it. The scale of 7 makes a motif of about 40 pixels some 280 wide, and it also widens the
 * stroke, from .22 to about 1.5.
 */
const ornament = (motif: Motif, ink: string) =>
  svg(
    466,
    466,
    `<g fill='none' stroke='${ink}'><circle cx='233' cy='233' r='232' stroke-width='1.5' stroke-opacity='.26'/><circle cx='233' cy='233' r='221.5' stroke-opacity='.2'/></g>` +
      `<g fill='${ink}' fill-opacity='.07' stroke='${ink}' stroke-opacity='.34' stroke-width='.22' stroke-linejoin='round'>${at(233, 245, 7, outline(motif))}</g>`,
  )

/** A table scene as large as the screen, with the scene's felt, edge and ornament. */
export const drawTableScene = ([motif, light, middle, dark, rail, ink]: Look): PrefabDef =>
  component(screen.w, screen.h, {
    children: tableTop({
      felt: `radial-gradient(ellipse at 50% 30%,${light},${middle} 55%,${dark})`,
      rail,
      ornament: ornament(motif, ink),
    }),
  })

/**
 * The table's outline runs past the picture at the left, right and bottom, and the clip cuts it
 * there, so the rail shows only as an arch. `silhouette` paints the motif wholly in ink, at about
 * 44 pixels, which fits the circle of 64 around it.
 */
export const drawTableSample = ([motif, light, middle, dark, rail, ink]: Look): string =>
  svg(
    128,
    96,
    `<radialGradient id='f' cy='.3' r='.8'><stop stop-color='${light}'/><stop offset='.6' stop-color='${middle}'/><stop offset='1' stop-color='${dark}'/></radialGradient>` +
      "<clipPath id='c'><rect width='128' height='96' rx='12'/></clipPath><g clip-path='url(#c)'><rect width='128' height='96' fill='#071B20'/>" +
      `<path d='M-18 99V64C-18 26 18 7 64 7s82 19 82 57v35z' fill='url(#f)' stroke='${rail}' stroke-width='5'/></g>` +
      `<circle cx='64' cy='53' r='32' fill='${ink}' fill-opacity='.1' stroke='${ink}' stroke-opacity='.5' stroke-width='1.5'/>` +
      `<g opacity='.62'>${at(64, 53, 1.1, silhouette(motif, ink))}</g>`,
  )
