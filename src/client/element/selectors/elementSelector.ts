import type { ImQVElement, ImQVElementMap } from '#common/elements/elementModel.ts';
import type { RootState } from '../../store/storeTypes.ts';

export const getElements = (state: RootState): ImQVElementMap => state.get('elements');

export const getElement = (elements: ImQVElementMap, id: string | null | undefined): ImQVElement | undefined =>
  id ? elements.get(id) : undefined;

export const getElementByIdSelector = (state: RootState, { elementId }: { elementId?: string | null }) =>
  getElement(getElements(state), elementId);
