import { component, picture, uiPackage } from '../../kit'

export default uiPackage('hallBase', {
  /** The rabbit that sits before the hall's moon. */
  RoleComp: component(120, 120, { children: picture('kit/art/rabbit.svg', { w: 120, h: 120 }) }),
})
