import { getTextBases } from '#common/documentEditor/merge/textBases.ts';
import type {
  ElementChanges,
  ElementSetTypeAction,
  ElementUpdate,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import { ELEMENT_SET_TYPE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { getContentField, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getHandWork } from '#common/elements/utils/handWork.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { type ChangeOptions, getChangeFlags } from './changeFlags.ts';

type UpdateOptions = ChangeOptions & Pick<ElementUpdateAction, 'updateType' | 'batchUndoActions' | 'batchRedoActions'>;

/** `updateType` stands on the action and on every entry that has none of its own. */
export const updateMultipleElements = ({
  updates,
  updateType,
  batchUndoActions,
  batchRedoActions,
  ...options
}: UpdateOptions & { updates: ElementUpdate[] }): ElementUpdateAction => ({
  type: ELEMENT_UPDATE,
  updates: updates.map((update) => ({ ...(updateType && { updateType }), ...update })),
  ...(updateType && { updateType }),
  ...(batchUndoActions && { batchUndoActions }),
  ...(batchRedoActions && { batchRedoActions }),
  ...getChangeFlags(options),
});

export function updateElement(args: UpdateOptions & ElementUpdate): ElementUpdateAction {
  const { sync, silent, transactionId, updateType, batchUndoActions, batchRedoActions, ...update } = args;
  return updateMultipleElements({ ...args, updates: [update] });
}

type SetTypeArgs = ChangeOptions & {
  id: string;
  elementType: ElementType;
  changes?: ElementChanges;
  undoChanges?: ElementChanges;
};

/** Changes the type. The element keeps its id, its place, its children and all content that `changes` does not name. */
export const setElementType =
  ({ id, elementType, changes = {}, undoChanges, ...options }: SetTypeArgs): AppThunk =>
  (dispatch, getState) => {
    const element = getElementByIdSelector(getState(), { elementId: id });
    if (!element) return;

    dispatch<ElementSetTypeAction>({
      type: ELEMENT_SET_TYPE,
      id,
      elementType,
      changes,
      textBases: getTextBases(changes, (key) => getContentField(element, key)),
      knownWork: getHandWork(element),
      ...(undoChanges && { undoChanges }),
      location: getLocation(element),
      // A new board has nothing to fetch: the children of a column that becomes one are in the store already.
      markAsFetched: isBoard(elementType),
      ...getChangeFlags(options),
    });
  };
