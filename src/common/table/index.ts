import { sum } from 'es-toolkit';
import { createObjectConstructor } from '../elements/elementConstructor.ts';
import { defineElementType } from '../elements/elementRegistry.ts';
import { ElementType } from '../elements/elementTypes.ts';
import { TABLE_DISPLAY_NAME } from './tableConstants.ts';
import { getInitialTableColWidthsGU, getInitialTableData } from './tableInitialisationUtils.ts';

const objectConstructorFn = createObjectConstructor(ElementType.TABLE_TYPE, () => {
  const colWidthsGU = getInitialTableColWidthsGU();
  return { tableContent: { data: getInitialTableData(), colWidthsGU }, width: sum(colWidthsGU) };
});

export const registerTable = defineElementType({
  elementType: ElementType.TABLE_TYPE,
  objectConstructorFn,
  displayName: TABLE_DISPLAY_NAME,
});
