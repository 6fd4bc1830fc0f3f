import { getClosestDomElement } from './domTraversalUtils.ts';

export const getTextSelectionFocusElement = () => getClosestDomElement(window.getSelection()?.focusNode);

export const isDomSelectionFocusInside = (element: Element | null | undefined) =>
  element?.contains(getTextSelectionFocusElement()) ?? false;
