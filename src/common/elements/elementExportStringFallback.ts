/*
 * Builds the message that stands in for an element's export, naming its type and id.
 */
import type { MaybeElement } from './elementModel.ts';
import { getElementId, getElementType } from './utils/elementPropertyUtils.ts';

export const elementExportStringFallback = ({ element }: { element: MaybeElement }) =>
  `Could not export element (element type: ${getElementType(element)}, id: ${getElementId(element)})`;
