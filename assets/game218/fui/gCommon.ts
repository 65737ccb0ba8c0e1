import { component, currencies, drawing, uiPackage } from '../../kit'

export default uiPackage('gCommon', {
  // The place of the menu that a host lays over a corner of the screen. Its size is 0, because here no host does.
  MenuSafeComp: component(0, 0),
  img_hpbean: drawing(currencies.bean, 48, 48),
})
