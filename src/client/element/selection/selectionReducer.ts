import { Map as ImMap, List, type MapOf } from 'immutable';
import type { deselectAll } from '#common/elements/selectionActions.ts';
import {
  ELEMENTS_DESELECT_ALL,
  ELEMENTS_DESELECTED,
  ELEMENTS_SELECTED,
  SELECTION_ADDITIVE_SET,
  TABLE_ELEMENT_CELL_SELECTIONS_UPDATE,
} from '#common/elements/selectionConstants.ts';
import type { CellSelectionRange } from '#common/table/tableTypes.ts';
import { END_OPERATION, START_OPERATION } from '../../utils/undoRedo/undoRedoConstants.ts';
import type { ElementsDeselectedAction, ElementsSelectedAction, setSelectionAdditive } from './selectionActions.ts';

export type CellSelectionsUpdateAction = {
  type: typeof TABLE_ELEMENT_CELL_SELECTIONS_UPDATE;
  id: string;
  cellSelections: CellSelectionRange[] | undefined;
};

type SelectionAction =
  | ElementsSelectedAction
  | ElementsDeselectedAction
  | ReturnType<typeof deselectAll>
  | ReturnType<typeof setSelectionAdditive>
  | CellSelectionsUpdateAction
  | { type: typeof START_OPERATION | typeof END_OPERATION };

type SelectionState = MapOf<{
  /** The ids in the order in which they were selected. */
  ids: List<string>;
  rangeAnchors: ImMap<string, string>;
  /** Whether a tap adds to the selection. It ends with the selection. */
  isAdditive: boolean;
  /** Whether the others have been told that what is selected here is free. */
  isOffered: boolean;
  /** Set while an undo operation is open, so that a drag keeps its elements on the way into another board. */
  keepSelection: boolean;
  meta: ImMap<'currentCellSelections', CellSelectionRange[] | undefined>;
}>;

const initialState: SelectionState = ImMap({
  ids: List<string>(),
  rangeAnchors: ImMap<string, string>(),
  isAdditive: false,
  isOffered: false,
  keepSelection: false,
  meta: ImMap<'currentCellSelections', CellSelectionRange[] | undefined>(),
});

function handleSelect(state: SelectionState, { ids, rangeAnchors = {} }: ElementsSelectedAction) {
  const held = state.get('ids');
  const all = new Set([...held, ...ids]);
  return state
    .set('ids', all.size === held.size ? held : List(all))
    .set('isOffered', false)
    .update('rangeAnchors', (anchors) => anchors.merge(rangeAnchors));
}

function handleDeselect(state: SelectionState, { ids }: ElementsDeselectedAction) {
  const leaving = new Set(ids);
  const isLeaving = (id: string) => leaving.has(id);
  const staying = state.get('ids').filterNot(isLeaving);
  return state
    .set('ids', staying)
    .update('isAdditive', (isAdditive) => isAdditive && !staying.isEmpty())
    .update('rangeAnchors', (anchors) => anchors.filterNot(isLeaving))
    .set('meta', initialState.get('meta'));
}

function handleCellSelections(state: SelectionState, { id, cellSelections }: CellSelectionsUpdateAction) {
  const ids = state.get('ids');
  if (ids.size !== 1 || ids.first() !== id) return state;
  return state.update('meta', (meta) => meta.set('currentCellSelections', cellSelections));
}

export function selectionReducer(state = initialState, action: SelectionAction): SelectionState {
  switch (action.type) {
    case ELEMENTS_SELECTED:
      return handleSelect(state, action);
    case ELEMENTS_DESELECTED:
      return action.isForOthers ? state.set('isOffered', true) : handleDeselect(state, action);
    case ELEMENTS_DESELECT_ALL:
      return state.get('keepSelection') ? state : initialState;
    case SELECTION_ADDITIVE_SET:
      return state.set('isAdditive', action.isAdditive && !state.get('ids').isEmpty());
    case START_OPERATION:
      return state.set('keepSelection', true);
    case END_OPERATION:
      return state.set('keepSelection', false);
    case TABLE_ELEMENT_CELL_SELECTIONS_UPDATE:
      return handleCellSelections(state, action);
    default:
      return state;
  }
}
