/*
 * Turns texts into card elements, finds a place for each, and creates them all with one action.
 * Placement comes first, as it decides both where the notes go and whether they are selected
 * afterwards.
 */
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import type { StoredText } from '#common/elements/writtenTexts.ts';
import { createElements } from '../../element/actions/elementCreateActions.ts';
import { getNewElementId } from '../../element/actions/elementIdActions.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getCurrentUserRootBoardId } from '../../user/currentUserSelector.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { getPasteLocations } from '../../workspace/clipboard/pastePlacement.ts';

/** Makes a new note of each text: in the middle of the view, or in the home inbox if the board takes none. */
export const keepLostTexts =
  (texts: readonly StoredText[], isBoardFull = false): AppThunk =>
  (dispatch, getState) => {
    const notes = texts.map((textContent) => ({ elementType: ElementType.CARD_TYPE, content: { textContent } }));
    // Places are matched to notes by index, so their order must be that of the texts. With two
    // texts and a full board the list is empty, `places[0]` and `places[1]` are undefined, and
    // both notes go home.
    const places = isBoardFull ? [] : dispatch(getPasteLocations({ elements: notes }));
    const home = buildListLocation({ listId: getCurrentUserRootBoardId(getState()) ?? '' });
    const elements = notes.map((note, order) => ({
      ...note,
      id: dispatch(getNewElementId()),
      location: places[order] ?? home,
    }));
    // Shared by creation and selection, so that both belong to one transaction.
    const transactionId = getGestureTransactionId(getState());
    dispatch(createElements({ elements, transactionId }));
    // Notes that went home are not on the board in view, so there is nothing to select.
    if (places.length > 0) dispatch(selectOnlyElements({ ids: elements.map(({ id }) => id), transactionId }));
  };
