import type { RootState } from '../../store/storeTypes.ts';
import { type ElementProps, getElementId } from '../selectors/elementTraversalSelector.ts';

export function getElementLocalData(state: RootState, props: ElementProps) {
  const elementId = getElementId(state, props);
  return elementId ? state.get('local').get('elements').get(elementId) : undefined;
}
