import { Map, type MapOf, Set } from 'immutable';
import { CURRENT_BOARD_ID_SET } from '../../currentBoard/currentBoardIdConstants.ts';
import type { ClipboardAction, ClipboardSave } from './clipboardActions.ts';
import { ELEMENT_CLIPBOARD_PASTE, ELEMENT_CLIPBOARD_SAVE, ELEMENT_CLIPBOARD_UNDO } from './clipboardConstants.ts';

type Fields = {
  save: Omit<ClipboardSave, 'operation'> | null;
  /** Cut elements are hidden, but unchanged until they are pasted. */
  cutIds: Set<string>;
  /** The next paste lies this many steps, and one more, from the saved place. */
  pasteCount: number;
  /** When something was last saved. */
  timestamp?: number;
  /** Whatever has a later one was done since then. */
  lastTransactionId?: number;
};

type ClipboardState = MapOf<Fields>;

const initialState = Map<Fields>({ save: null, cutIds: Set(), pasteCount: 0 });

export function clipboardReducer(
  state: ClipboardState = initialState,
  action: ClipboardAction | { type: typeof CURRENT_BOARD_ID_SET },
): ClipboardState {
  switch (action.type) {
    case ELEMENT_CLIPBOARD_SAVE: {
      const { saveId, operation, elements, elementsBoundingRect, systemText } = action;
      const { pasteCount, timestamp, lastTransactionId } = action;
      const cutIds = Set(operation === 'cut' ? elements.map(({ id }) => id) : []);
      return Map<Fields>({
        save: { saveId, elements, elementsBoundingRect, systemText },
        cutIds,
        pasteCount,
        timestamp,
        lastTransactionId,
      });
    }
    case ELEMENT_CLIPBOARD_PASTE:
      return state.set('cutIds', Set()).set('pasteCount', action.pasteCount);
    case ELEMENT_CLIPBOARD_UNDO:
      return state.set('cutIds', Set());
    case CURRENT_BOARD_ID_SET:
      return state.set('pasteCount', -1);
    default:
      return state;
  }
}
