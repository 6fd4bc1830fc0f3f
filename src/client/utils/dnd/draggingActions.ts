import type { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { DRAG_END, DRAG_START, REPLACE_MODE_END, REPLACE_MODE_START } from './draggingConstants.ts';

export type DropState = { droppedElementIds: string[] };

type DragStartArgs = { ids?: string[]; source?: ElementCreationSource; finishEditing?: boolean };

export const dragStart = ({ ids, source, finishEditing = true }: DragStartArgs = {}) =>
  ({ type: DRAG_START, ids, source, finishEditing }) as const;

/** Without a drop state, nothing has landed. */
export const dragEnd = (dropState?: DropState) => ({ type: DRAG_END, dropState }) as const;

export const startReplaceMode = (elementId: string) => ({ type: REPLACE_MODE_START, elementId }) as const;
export const endReplaceMode = () => ({ type: REPLACE_MODE_END }) as const;

export type DragStartAction = ReturnType<typeof dragStart>;
export type DragEndAction = ReturnType<typeof dragEnd>;
export type DraggingAction =
  DragStartAction | DragEndAction | ReturnType<typeof startReplaceMode | typeof endReplaceMode>;
