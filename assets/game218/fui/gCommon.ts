import { component, currencies, drawing, uiPackage } from '../../kit'

export default uiPackage('gCommon', {
  // Covers the corner over which a mini-game host lays its menu. Without such a host its size stays 0.
  MenuSafeComp: component(0, 0),
  img_hpbean: drawing(currencies.bean, 48, 48),
})
