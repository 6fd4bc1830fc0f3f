import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { RootState } from '../../store/storeTypes.ts';

export function getElementLocalData(state: RootState, props: { elementId?: string; element?: ElementLike }) {
  const elementId = props.elementId ?? getElementId(props.element);
  return elementId ? state.get('local').get('elements').get(elementId) : undefined;
}
