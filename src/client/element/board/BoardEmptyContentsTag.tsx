import { useState } from 'react';
import { shallowEqual } from 'react-redux';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId, getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { DRAG_PREVIEW_ID } from '../../utils/dnd/draggingConstants.ts';
import { ContainerElementChildCount } from '../containerElement/ContainerElementChildCount.tsx';
import { makeContainerElementChildrenTypesSelector } from '../containerElement/containerElementSelector.ts';
import { getDuplicateLoading } from '../duplicate/elementDuplicateSelector.ts';
import { getBoardBarrier, getCanShowCount } from './boardTileSelector.ts';
import { RestoreBoardButton } from './RestoreBoardButton.tsx';

const BARRIER_TEXTS = { password: 'Protected', denied: 'Access denied', deleted: 'Deleted', trashed: 'In the trash' };

/** Says what the board holds, or why that cannot be told. */
export function BoardEmptyContentsTag({ element }: { element: ImQVElement }) {
  const elementId = getElementId(element);
  const [getChildrenTypes] = useState(makeContainerElementChildrenTypesSelector);
  const { barrier, ...count } = useAppSelector(
    (state) => ({
      // A board that is still being dragged out of the toolbar lies nowhere, so nobody has rights on it.
      barrier: elementId === DRAG_PREVIEW_ID ? undefined : getBoardBarrier(state, { element }),
      childrenTypes: getChildrenTypes(state, { element }),
      show: getCanShowCount(state, { element }),
      isBoardDuplicating: Boolean(getDuplicateLoading(state, { elementId })),
    }),
    shallowEqual,
  );

  if (barrier) {
    return (
      <div className="BoardEmptyContentsTag ElementContentsTag">
        {BARRIER_TEXTS[barrier]}
        {barrier === 'trashed' && <RestoreBoardButton boardId={getLinkedElementId(element) ?? ''} />}
      </div>
    );
  }
  return <ContainerElementChildCount {...count} show={count.show || count.isBoardDuplicating} isBoard />;
}
