import { component, currencies, drawing, uiPackage } from '../../kit'

export default uiPackage('gCommon', {
  // As large as what a host lays over the corner of the screen.
  MenuSafeComp: component(0, 0),
  img_hpbean: drawing(currencies.bean, 48, 48),
})
