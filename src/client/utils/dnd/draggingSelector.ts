import type { RootState } from '../../store/storeTypes.ts';

type ElementProps = { elementId?: string };

const getDragging = (state: RootState) => state.get('app').get('dragging');

export const isDraggingSelector = (state: RootState) => getDragging(state).get('isDragging');
export const getDraggedIds = (state: RootState) => getDragging(state).get('draggedIds');

export const getDroppedElementIdsSelector = (state: RootState) =>
  getDragging(state).get('dropState')?.droppedElementIds;

export const getDropState = (state: RootState, { elementId }: ElementProps) =>
  elementId && getDroppedElementIdsSelector(state)?.includes(elementId) ? getDragging(state).get('dropState') : null;

export const isAttachModeSelector = (state: RootState) => getDragging(state).get('attachMode');
export const attachModeTypeSelector = (state: RootState) => getDragging(state).get('attachModeType');
export const attachModeHoveredStackSelector = (state: RootState) => getDragging(state).get('attachModeHoveredStack');
export const attachModeHoveredElementIdSelector = (state: RootState) =>
  getDragging(state).get('attachModeHoveredElementId');

const getReplaceModeHoveredElementId = (state: RootState) => getDragging(state).get('replaceModeHoveredElementId');
export const getIsReplaceModeActive = (state: RootState) => Boolean(getReplaceModeHoveredElementId(state));
export const getIsReplaceModeHovered = (state: RootState, { elementId }: ElementProps) =>
  elementId === getReplaceModeHoveredElementId(state);
